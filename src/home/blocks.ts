import {
  hasAdvanceReceiptScanCode,
  userCountsMembersAsRetail,
  isMemberRegistrationClosed,
  isFranchiseStaff,
  hasRetailOrHomeSalesPost,
  isWestvaleUser,
  isOperationsStaff,
  hasServiceRecords,
  areAuxiliariesSold,
  userHas,
} from '@/core/user/company'
import type { MenuEntry } from '@/core/app/entries'
import { hasUnreadMessages } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import { isVisitor } from '@/core/user/sign-in'
import { currentUser, is, isStoreStaff } from '@/core/user'
import { store } from '@/platform/store'
import { photoOrderTile, requisitionTiles, roleTiles } from './tiles'

/** Returns what the home page shows to the user, block by block. Blocks that are empty or false are left out. */
export const homeBlocksForUser = () => ({
  header: headerEntries(),
  floating: floatingEntries(),
  location: isShown.location && isVisitor(),
  releaseNotes: isShown.releaseNotes && (is('member') || mayReadAllReleaseNotes()),
  serviceAccount: isShown.serviceAccount ? [serviceAccount] : [],
  products: isWestvaleUser() ? [] : products(),
  ranks: isShown.ranks && isStoreStaff() && !isWestvaleUser(),
  offers: offers(),
  workshop: isShown.colourWorkshop ? workshop : [],
  recommends: areGoodsRecommended(),
  prospects: hasProspects() ? prospects : [],
  craftsmen: isShown.craftsmen && !isWestvaleUser() ? craftsmen : [],
  tiles: roleTiles(),
  requisitions: maySeeRequisitions() ? requisitionTiles : [],
  /** Whether the user sees an article of the business school. These articles are only for the company's own staff. */
  learns: isStoreStaff() && !isFranchiseStaff() && !isWestvaleUser(),
})

/** Other users only see what is new in this version. */
export const mayReadAllReleaseNotes = () => is('seller') && !isFranchiseStaff()

/** Returns the icons beside the search field. */
function headerEntries() {
  const isOfSmallFirm = is('projectManager', 'worker') && userHas('fitCompayType', 'CASH')
  const entries: MenuEntry[] = []
  if (!isVisitor() && (is('seller', 'member') || isOfSmallFirm))
    entries.push({ title: '消息', icon: 'chat-o', dot: hasUnreadMessages.value })
  if (is('seller') && !hasRetailOrHomeSalesPost())
    entries.push(
      isMemberRegistrationClosed()
        ? { title: '编辑会员', icon: 'edit', to: '注册会员' }
        : { title: '注册会员', icon: 'add-o' },
    )
  if (isOfSmallFirm) entries.push({ title: '邀请下单人', icon: 'friends-o' })
  if (is('seller', 'projectManager', 'worker', 'member'))
    entries.push({ title: '客服热线', icon: 'service-o' })
  return entries
}

/** Returns the buttons that float above the home page. Only store staff have them. */
function floatingEntries() {
  if (!isStoreStaff()) return []
  const entries: MenuEntry[] = [{ title: '拜访与打卡', icon: 'guide-o' }]
  if (hasServiceRecords()) entries.push({ title: '服务记录', icon: 'notes-o', to: '会员服务记录' })
  if (hasAdvanceReceiptScanCode()) entries.push({ title: '我的预收款', icon: 'qr' })
  return entries
}

const products = (): MenuEntry[] => [
  { title: '涂料' },
  { title: '效果' },
  { title: '找平' },
  { title: '辅料', closed: areAuxiliariesSold() ? undefined : '此地区无上架辅料商品！' },
]

const serviceAccount: MenuEntry = { title: 'Quendry一站式家装服务号', icon: 'wechat' }
const workshop: MenuEntry[] = [{ title: '配色坊', icon: 'brush-o' }]
const craftsmen: MenuEntry[] = [{ title: '匠人社区', icon: 'medal-o' }]

const specialGoods = { title: '专供商品', icon: 'gem-o' } as const

/** Special supply has its own prices for each rank of customers. */
export interface Rank {
  rankName: string
  rankCode: string
}
const diamondRank: Rank = { rankName: '成都/重庆/西安钻石会员', rankCode: 'ZZZZZ' }

export const rankGoodsEntry = ({ rankName, rankCode }: Rank): MenuEntry => ({
  ...specialGoods,
  hints: [rankName],
  to: { view: 'page/guide/rankList', extrasobj: { rankCode } },
})

/** Returns one or two large tiles with the offers for the user's rank or company. */
function offers(): MenuEntry[] {
  const hasRank = userHas('isRank', 'yes')
  if (isWestvaleUser()) {
    const westvale: MenuEntry = { title: 'Westvale', icon: 'brush-o', to: '效果' }
    if (isStoreStaff()) return [westvale, performanceEntry()]
    return hasRank && is('projectManager') ? [westvale, photoOrderTile] : [westvale]
  }
  if (isStoreStaff()) return [rankGoodsEntry(diamondRank), performanceEntry()]
  if (!hasRank) return []
  if (is('projectManager')) return [specialGoods, photoOrderTile]
  if (is('worker')) return [specialGoods]
  if (!is('member')) return []
  const isRetailMembers = 'isRetailMembers'
  if (userHas(isRetailMembers, 'yes'))
    return [{ ...specialGoods, to: { view: 'page/specialGoods', extrasobj: { isRetailMembers } } }]
  return currentUser()?.rankCode ? [specialGoods] : []
}

export function performanceEntry(): MenuEntry {
  const entry: MenuEntry = { title: '业绩查看', icon: 'chart-trending-o', to: '业绩统计' }
  if (userCountsMembersAsRetail() && userHas('sellerType', 'SELLER', 'SUPERVISOR'))
    return { ...entry, closed: '此功能正在开发中，敬请期待！' }
  const isAdmitted =
    !userHas('postType', 'FUNCTIONAL_POSITION') ||
    userHas('positionType', 'CWJL', 'DDZY', 'XZGL', 'CPJL', 'MDGLJL', 'YYZG', 'YYJL')
  return isAdmitted ? entry : { ...entry, closed: '暂未为您开通此功能,如有需要请联系信息部开通！' }
}

/** The user can switch off these recommendations in the settings. */
const areGoodsRecommended = () =>
  !isWestvaleUser() && !is('projectManager', 'worker') && !store.get('disShowNoticeInfoForYou')

/** The tiles for shops that could become customers of a branch company. */
const prospects: MenuEntry[] = [
  { title: '外部客户', icon: 'shop-o' },
  { title: '外部客户拜访', icon: 'records-o' },
]
const hasProspects = () =>
  isStoreStaff() && (userHas('postType', 'SALES_POST_RETAIL', 'MANAGEMENT_POST') || isOperationsStaff())

const maySeeRequisitions = () =>
  isStoreStaff() &&
  userHas('postType', 'FUNCTIONAL_POSITION') &&
  userHas('positionType', 'DDZY', 'CWJL', 'YYZG', 'YYJL')
