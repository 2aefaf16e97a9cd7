import type { OrderPlace } from '@/address/address'
import { shortenedMoment } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { yuan, type Amount } from '@/core/texts/format'
import { is, me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import type { Listing } from '@/ui/record-list'
import { artOrderStatusText } from '../lines'
import { artListing, artRequest, nothingFound, searched } from '../order-list'
import { dispatches, sightOf, type RepairSummary } from '../order'
import { siteLine } from '../people'
import { partInArtPaint } from '../roles'
import { repairState } from '../states'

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

  const listing: Listing<ListedRepair> = {
    ...artListing,
    kind: 'repair',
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
    search: { placeholder: searched, look: 'inSight' },
    request: ({ tab, keywords }) =>
      artRequest('/app/artLacquer/repair/page/condition', {
        ...me(),
        companyFlag: '',
        statusDesc: tab,
        type,
        keywords: keywords || undefined,
      }),
    key: ({ repairOrderNo }) => repairOrderNo,
    card: repairCard,
    ...nothingFound('没有找到相关修补订单哦！', opener),
    failed: '没有获取到修补单哦!',
  }
  const canAdd = partInArtPaint() !== 'looks' && !dispatches(opener) && !isTechnician
  return { listing, canAdd }
}

function repairCard(repair: ListedRepair): Card {
  const { fwOrderNo, createTime, totalPrice } = repair
  const site = siteLine(repair)
  const isRecord = typeof createTime === 'object'
  return {
    title: repair.repairOrderNo,
    status: { text: artOrderStatusText(repair.status), state: repairState(repair.status) },
    facts: [
      { label: '服务单号', value: fwOrderNo || '-' },
      {
        label: '申请时间',
        value: shortenedMoment(isRecord ? 'isHM' : 'isYMD', createTime) || '-',
        badge: Number(totalPrice) ? yuan(totalPrice) : '¥0',
      },
      { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
    ],
  }
}
