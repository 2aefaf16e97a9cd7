/** A reason that the user can choose for the new status of a customer's renovation site. */
export interface StatusReason {
  id: number
  desc: string
}

export interface StatusReasons {
  failList?: StatusReason[]
  cancelList?: StatusReason[]
  invalidList?: StatusReason[]
  /** The site's present status and the reason that was recorded for it. */
  currentStatus?: string
  currentDesc?: string
}

const reasonLists: Record<string, 'failList' | 'cancelList' | 'invalidList'> = {
  签约失败: 'failList',
  订单取消: 'cancelList',
  无效单: 'invalidList',
}

export const needsStatusReason = (status: string) => status in reasonLists

export const reasonsForStatus = (status: string, info: StatusReasons) => info[reasonLists[status]!] ?? []

/** A past change of a renovation site's status. */
export interface StatusRecord {
  updateName?: string
  updateTime?: string
  followStatus?: string
  followReason?: string
}

/** The newest change comes first; the oldest one has the number 1. */
export const statusHistoryLines = (records: StatusRecord[]) =>
  records
    .map(({ updateName, updateTime, followStatus, followReason }, index) => {
      const hasReason = needsStatusReason(followStatus ?? '') && followReason && followReason !== 'null'
      const end = hasReason ? `状态，变更原因：${followReason}。` : '状态。'
      const time = updateTime?.slice(0, 19) || '-'
      return `👉${index + 1}.【${updateName || '-'}】于${time}更新为【${followStatus || '-'}】${end}`
    })
    .reverse()

/** Lets the user change the status of a customer's site. Answers `true` after the server has saved the change. */
export interface StatusQuestion {
  doType: 'changeStatus'
  title?: string
  statusList: string[]
  status?: string
  cusId: number | string
  reasonInfo?: StatusReasons
}

export interface HistoryQuestion {
  doType: 'lookStatus'
  title?: string
  statusList?: StatusRecord[]
}
