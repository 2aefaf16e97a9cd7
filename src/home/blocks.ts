import {
  collectsReceipts,
  isOfRetailUnit,
  isRegistrationClosed,
  isFranchiseStaff,
  isRetailOrHomeSales,
  isOfWestvale,
  isOfOperations,
  keepsServiceRecords,
  sellsAuxiliaries,
  userHas,
} from '@/core/user/company'
import type { Entry } from '@/core/app/entries'
import { hasUnread } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import { isVisitors } from '@/core/user/sign-in'
import { currentUser, is, isStoreStaff } from '@/core/user'
import { store } from '@/platform/store'
import { photoOrder, requisitions, roleTiles } from './tiles'

/** What the signed-in user finds on the home page, block by block; an empty block is not shown. */
export const homeBlocks = () => ({
  header: headerEntries(),
  floating: floatingEntries(),
  location: isShown.location && isVisitors({ quiet: true }),
  releaseNotes: isShown.releaseNotes && (is('member') || readsReleases()),
  serviceAccount: isShown.serviceAccount ? [serviceAccount] : [],
  products: isOfWestvale() ? [] : products(),
  ranks: isShown.ranks && isStoreStaff() && !isOfWestvale(),
  offers: offers(),
  workshop: isShown.colourWorkshop ? workshop : [],
  recommends: recommendsGoods(),
  prospects: courtsProspects() ? prospects : [],
  craftsmen: isShown.craftsmen && !isOfWestvale() ? craftsmen : [],
  tiles: roleTiles(),
  requisitions: seesRequisitions() ? requisitions : [],
  /** The business school's articles are for the company's own staff. */
  learns: isStoreStaff() && !isFranchiseStaff() && !isOfWestvale(),
})

/** Customer managers can read on, members only see what this version brings. */
export const readsReleases = () => is('seller') && !isFranchiseStaff()

/** The icons beside the search field. */
function headerEntries() {
  const isOfSmallFirm = is('projectManager', 'worker') && userHas('fitCompayType', 'CASH')
  const entries: Entry[] = []
  if (!isVisitors({ quiet: true }) && (is('seller', 'member') || isOfSmallFirm))
    entries.push({ title: '消息', icon: 'chat-o', dot: hasUnread.value })
  if (is('seller') && !isRetailOrHomeSales())
    entries.push(
      isRegistrationClosed()
        ? { title: '编辑会员', icon: 'edit', to: '注册会员' }
        : { title: '注册会员', icon: 'add-o' },
    )
  if (isOfSmallFirm) entries.push({ title: '邀请下单人', icon: 'friends-o' })
  if (is('seller', 'projectManager', 'worker', 'member'))
    entries.push({ title: '客服热线', icon: 'service-o' })
  return entries
}

/** The buttons that float above the page of store staff. */
function floatingEntries() {
  if (!isStoreStaff()) return []
  const entries: Entry[] = [{ title: '拜访与打卡', icon: 'guide-o' }]
  if (keepsServiceRecords()) entries.push({ title: '服务记录', icon: 'notes-o', to: '会员服务记录' })
  if (collectsReceipts()) entries.push({ title: '我的预收款', icon: 'qr' })
  return entries
}

const products = (): Entry[] => [
  { title: '涂料' },
  { title: '效果' },
  { title: '找平' },
  { title: '辅料', closed: sellsAuxiliaries() ? undefined : '此地区无上架辅料商品！' },
]

const serviceAccount: Entry = { title: 'Quendry一站式家装服务号', icon: 'wechat' }
const workshop: Entry[] = [{ title: '配色坊', icon: 'brush-o' }]
const craftsmen: Entry[] = [{ title: '匠人社区', icon: 'medal-o' }]

const specialGoods = { title: '专供商品', icon: 'gem-o' } as const

/** Whose prices special supply is sold at. */
export interface Rank {
  rankName: string
  rankCode: string
}
const onlyRank: Rank = { rankName: '成都/重庆/西安钻石会员', rankCode: 'ZZZZZ' }

export const rankGoods = ({ rankName, rankCode }: Rank): Entry => ({
  ...specialGoods,
  hints: [rankName],
  to: { view: 'page/guide/rankList', extrasobj: { rankCode } },
})

/** One or two larger pictures: what the user's rank or company offers. */
function offers(): Entry[] {
  const hasRank = userHas('isRank', 'yes')
  if (isOfWestvale()) {
    const westvale: Entry = { title: 'Westvale', icon: 'brush-o', to: '效果' }
    if (isStoreStaff()) return [westvale, performance()]
    return hasRank && is('projectManager') ? [westvale, photoOrder] : [westvale]
  }
  if (isStoreStaff()) return [rankGoods(onlyRank), performance()]
  if (!hasRank) return []
  if (is('projectManager')) return [specialGoods, photoOrder]
  if (is('worker')) return [specialGoods]
  if (!is('member')) return []
  const isRetailMembers = 'isRetailMembers'
  if (userHas(isRetailMembers, 'yes'))
    return [{ ...specialGoods, to: { view: 'page/specialGoods', extrasobj: { isRetailMembers } } }]
  return currentUser()?.rankCode ? [specialGoods] : []
}

export function performance(): Entry {
  const entry: Entry = { title: '业绩查看', icon: 'chart-trending-o', to: '业绩统计' }
  if (isOfRetailUnit() && userHas('sellerType', 'SELLER', 'SUPERVISOR'))
    return { ...entry, closed: '此功能正在开发中，敬请期待！' }
  const isAdmitted =
    !userHas('postType', 'FUNCTIONAL_POSITION') ||
    userHas('positionType', 'CWJL', 'DDZY', 'XZGL', 'CPJL', 'MDGLJL', 'YYZG', 'YYJL')
  return isAdmitted ? entry : { ...entry, closed: '暂未为您开通此功能,如有需要请联系信息部开通！' }
}

/** The user can switch recommendations off in the settings. */
const recommendsGoods = () =>
  !isOfWestvale() && !is('projectManager', 'worker') && !store.get('disShowNoticeInfoForYou')

/** Shop owners whom a branch company would like to have as customers. */
const prospects: Entry[] = [
  { title: '外部客户', icon: 'shop-o' },
  { title: '外部客户拜访', icon: 'records-o' },
]
const courtsProspects = () =>
  isStoreStaff() && (userHas('postType', 'SALES_POST_RETAIL', 'MANAGEMENT_POST') || isOfOperations())

const seesRequisitions = () =>
  isStoreStaff() &&
  userHas('postType', 'FUNCTIONAL_POSITION') &&
  userHas('positionType', 'DDZY', 'CWJL', 'YYZG', 'YYJL')
