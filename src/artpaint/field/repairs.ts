/*
 * Describes the list of repairs to the record list that shows it: tabs, search, request, cards and
 * the texts for an empty or failed list. `repairListing` first derives from the rights and the
 * signed-in user what may be seen, and the tabs, the kind of orders and `canAdd` follow from that.
 * The request keeps this kind, so the listing must be built anew when the user or the rights
 * change. `repairCard` turns each record into the texts of its card.
 */
import type { OrderPlace } from '@/address/address'
import { formatServerMoment } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { yuan, type Amount } from '@/core/texts/format'
import { is, me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import type { Listing } from '@/ui/record-list'
import { artOrderStatusText } from '../lines'
import { artListDefaults, artListRequest, emptyListTexts, orderSearchHint } from '../order-list'
import { mayDispatch, visibleOrderScope, type RepairSummary } from '../order'
import { siteAddressLine } from '../people'
import { artPaintRole } from '../roles'
import { repairStateForUser } from '../states'

// The list of repairs of finished walls.

export interface ListedRepair extends Pick<RepairSummary, 'repairOrderNo' | 'createTime'>, OrderPlace {
  /** The number of the art-paint order whose walls are repaired. */
  fwOrderNo?: string
  status?: string
  totalPrice?: Amount
}

/** Returns the list of repairs that this user sees, and whether the user may order a repair. */
export function repairListing(configArtInfo?: ArtRights) {
  const opener = { configArtInfo }
  const { companyFlag, showJmsData, showAppData } = configArtInfo ?? {}
  // A flag alone is not enough: `{ showJmsData: true }` without `companyFlag` gives false.
  const seesAll = Boolean(companyFlag && (showJmsData || showAppData))
  // An empty rights object counts as given; only missing rights make this false.
  const isTechnician = is('artCentre') && Boolean(configArtInfo) && !seesAll
  const type = visibleOrderScope(opener, is('artCentre') && seesAll ? 3 : 1)

  // The defaults come first so that the entries below override them. The key "-1" is no array
  // index, so "全部" keeps its place as the last tab.
  const listing: Listing<ListedRepair> = {
    ...artListDefaults,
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
    search: { placeholder: orderSearchHint, look: 'inSight' },
    // `companyFlag` follows `me()` and thus replaces a field of that name. Empty keywords become
    // undefined.
    request: ({ tab, keywords }) =>
      artListRequest('/app/artLacquer/repair/page/condition', {
        ...me(),
        companyFlag: '',
        statusDesc: tab,
        type,
        keywords: keywords || undefined,
      }),
    key: ({ repairOrderNo }) => repairOrderNo,
    card: repairCard,
    ...emptyListTexts('没有找到相关修补订单哦！', opener),
    failed: '没有获取到修补单哦!',
  }
  const canAdd = artPaintRole() !== 'looks' && !mayDispatch(opener) && !isTechnician
  return { listing, canAdd }
}

function repairCard(repair: ListedRepair): Card {
  const { fwOrderNo, createTime, totalPrice } = repair
  const site = siteAddressLine(repair)
  // `typeof null` is "object", too, so a null time also takes the format "isHM".
  const isRecord = typeof createTime === 'object'
  return {
    title: repair.repairOrderNo,
    status: { text: artOrderStatusText(repair.status), state: repairStateForUser(repair.status) },
    facts: [
      { label: '服务单号', value: fwOrderNo || '-' },
      {
        label: '申请时间',
        value: formatServerMoment(isRecord ? 'isHM' : 'isYMD', createTime) || '-',
        badge: Number(totalPrice) ? yuan(totalPrice) : '¥0',
      },
      { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
    ],
  }
}
