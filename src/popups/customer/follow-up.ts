/** A renovation site's status that the back-end wants a reason for, with the reasons to choose from. */
export interface Reason {
  id: number
  desc: string
}

export interface ReasonInfo {
  failList?: Reason[]
  cancelList?: Reason[]
  invalidList?: Reason[]
  /** The site's status now, and the reason recorded with it. */
  currentStatus?: string
  currentDesc?: string
}

const reasonLists: Record<string, 'failList' | 'cancelList' | 'invalidList'> = {
  签约失败: 'failList',
  订单取消: 'cancelList',
  无效单: 'invalidList',
}

export const needsReason = (status: string) => status in reasonLists

export const reasonsFor = (status: string, info: ReasonInfo) => info[reasonLists[status]!] ?? []

/** One change of a site's status. */
export interface StatusRecord {
  updateName?: string
  updateTime?: string
  followStatus?: string
  followReason?: string
}

/** The changes in words, the newest first; they are numbered from the oldest. */
export const historyLines = (records: StatusRecord[]) =>
  records
    .map(({ updateName, updateTime, followStatus, followReason }, index) => {
      const hasReason = needsReason(followStatus ?? '') && followReason && followReason !== 'null'
      const end = hasReason ? `状态，变更原因：${followReason}。` : '状态。'
      const time = updateTime?.slice(0, 19) || '-'
      return `👉${index + 1}.【${updateName || '-'}】于${time}更新为【${followStatus || '-'}】${end}`
    })
    .reverse()

/** Changes a site's status, and answers true once the server has done so. */
export interface StatusQuestion {
  doType: 'changeStatus'
  title?: string
  statusList: string[]
  status?: string
  cusId: number | string
  reasonInfo?: ReasonInfo
}

export interface HistoryQuestion {
  doType: 'lookStatus'
  title?: string
  statusList?: StatusRecord[]
}
