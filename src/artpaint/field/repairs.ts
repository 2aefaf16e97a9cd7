import type { OrderPlace } from '@/address/address'
import { shortenedMoment } from '@/core/dates'
import type { ArtRights } from '@/core/feeds'
import { yuan, type Amount } from '@/core/format'
import { is, me } from '@/core/user'
import { facts } from '@/ui/facts'
import { artOrderStatusText } from '../lines'
import type { CardHead } from '../order-card'
import { commonTexts, type OrderListing } from '../order-list'
import { dispatches, sightOf, type RepairSummary } from '../order'
import { siteLine } from '../people'

// Repairs of finished walls, in a list.

export interface ListedRepair extends Pick<RepairSummary, 'repairOrderNo' | 'createTime'>, OrderPlace {
  /** The art-paint order whose walls are repaired. */
  fwOrderNo?: string
  status?: string
  totalPrice?: Amount
}

/** What this user finds, and whether he can ask for a repair himself. */
export function repairListing(configArtInfo?: ArtRights) {
  const opener = { configArtInfo }
  const { companyFlag, showJmsData, showAppData } = configArtInfo ?? {}
  const seesAll = Boolean(companyFlag && (showJmsData || showAppData))
  const isTechnician = is('artCentre') && Boolean(configArtInfo) && !seesAll
  const type = sightOf(opener, is('artCentre') && seesAll ? 3 : 1)

  const listing: OrderListing<ListedRepair> = {
    title: '效果修补单',
    tabs: isTechnician
      ? { REPAIRING: '修补中', '-1': '全部' }
      : {
          SUBMIT: '已提交',
          REPAIRING: '修补中',
          COMPLETED: '收尾款',
          FINISHED: '已完成',
          CANCELED: '已取消',
          '-1': '全部',
        },
    path: '/app/artLacquer/repair/page/condition',
    fields: ({ status, keywords }) => ({
      ...me(),
      companyFlag: '',
      statusDesc: status,
      type,
      keywords: keywords || undefined,
    }),
    key: ({ repairOrderNo }) => repairOrderNo,
    ...commonTexts(opener),
    search: 'inSight',
    empty: '没有找到相关修补订单哦！',
    failed: '没有修补单信息哦!',
  }
  const canAdd = !is('projectManager', 'worker', 'member') && !dispatches(opener) && !isTechnician
  return { listing, canAdd }
}

export const repairHead = ({ repairOrderNo, status }: ListedRepair): CardHead => ({
  title: repairOrderNo,
  state: artOrderStatusText(status),
})

export function repairFacts(repair: ListedRepair) {
  const { fwOrderNo, createTime, totalPrice } = repair
  const site = siteLine(repair)
  const isRecord = typeof createTime === 'object'
  return facts([
    { label: '服务单号', value: fwOrderNo || '-' },
    {
      label: '申请时间',
      value: shortenedMoment(isRecord ? 'isHM' : 'isYMD', createTime) || '-',
      badge: Number(totalPrice) ? yuan(totalPrice) : '¥0',
    },
    { label: '地址', value: site || '-', copy: Boolean(site) },
  ])
}
