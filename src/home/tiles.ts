/*
 * Builds the list of tiles that the home page shows to the signed-in user. `roleTiles` picks a
 * builder from a table by role, and the staff roles branch once more by post and kind of firm. The
 * builders combine shared tile constants with a few tiles made on the spot. They ask for the
 * user's rights when they run, not when the module loads. A tile may carry a `closed` text, which
 * tells this user why it can't be opened while it keeps its place in the list.
 */
import {
  maySellersHandOutGoods,
  isFranchiseStaff,
  canManageBuildingSites,
  maySendCouponRedemptionCodes,
  isWestvaleUser,
  isHomeDecorationUser,
  userHas,
} from '@/core/user/company'
import { openDestination, type Destination } from '@/core/app/destinations'
import type { MenuEntry } from '@/core/app/entries'
import { isGoodsExchangeClosed } from '@/core/app/features'
import { artRights } from '@/core/server/feeds'
import { valueForUserRole, is, type Role } from '@/core/user'
import { useAction } from '@/core/server/work'
import { notAvailableText } from '@/platform/views'

/**
 * Several lists share these constants. A list that needs another title or a `closed` text spreads
 * the tile into a new object, so the other roles keep the plain one.
 */
const coupons = { title: '产品券', icon: 'coupon-o', to: '我的产品券' } as const
const favourites = { title: '我的收藏', icon: 'star-o', to: '商品收藏' } as const
const exchange = { title: '商品兑换', icon: 'gift-o' } as const
const toReceive = {
  title: '待收货',
  icon: 'logistics',
  to: { view: 'page/personal/myOrderList', extrasobj: { type: 2, fromPage: 'index' } },
} as const
const toPay = {
  title: '待付款',
  icon: 'bill-o',
  to: { view: 'page/personal/myOrderList', extrasobj: { type: 1 } },
} as const
const notCollected = { title: '未提货', icon: 'bag-o', to: '产品券' } as const
const account = { title: '我的账户', icon: 'balance-o' } as const
const addresses = { title: '地址管理', icon: 'location-o' } as const
export const photoOrderTile = {
  title: '拍照下单',
  icon: 'photo-o',
  to: { view: 'page/order/pzOrder' },
} as const
const packages = { title: '工序包', icon: 'cluster-o' } as const
const sites = { title: '工地管理', icon: 'wap-home-o' } as const
const credit = { title: '信用额度', icon: 'credit-pay' } as const
const debts: MenuEntry[] = [
  { title: '欠款查询', icon: 'search' },
  { title: '欠款审核', icon: 'passed' },
]
export const requisitionTiles: MenuEntry[] = [
  { title: '要货单', icon: 'orders-o' },
  { title: '出货单', icon: 'send-gift-o' },
]

const points = (): MenuEntry => ({
  title: '积分兑换',
  icon: 'point-gift-o',
  closed: userHas('attendIntegral', false) ? '你的积分功能暂未启用！' : undefined,
})

/**
 * Returns a function that loads the user's rights for art paint and then opens a screen, which needs the newest rights.
 */
function artPaintOpener(to: Destination, fallback: string) {
  // The screen opens only after `load` has given a truthy result; with a falsy one the action ends
  // and opens nothing.
  const open = async () => void ((await artRights.load()) && openDestination(to))
  return useAction(open, { fallback }).run
}
const artOrders = {
  title: '效果订单',
  icon: 'brush-o',
  to: artPaintOpener('效果订单', '效果信息获取失败，请重试！'),
}
const schedule = {
  title: '班表',
  icon: 'calendar-o',
  to: artPaintOpener('效果单班表', '账号配置信息异常，请稍后再试或联系值班人员查看账号信息！'),
}

const customers = (closed?: string): MenuEntry => ({
  title: '我的顾客',
  icon: 'friends-o',
  hints: ['注册会员 • 补充会员信息', ...(maySendCouponRedemptionCodes() ? ['发核销码短信'] : [])],
  closed,
})

const isAtSmallFirm = () => userHas('fitCompayType', 'CASH')
const comingSoonText = '此功能暂未开通，敬请期待！'

const memberTiles = (): MenuEntry[] => [
  coupons,
  !isGoodsExchangeClosed && userHas('storeType', 'ZY') ? exchange : favourites,
  toReceive,
  points(),
  account,
  addresses,
]

/**
 * 商品兑换 needs an open exchange, a small firm and the store type `ZY` together; if one is missing,
 * 我的收藏 takes its place.
 */
const managerTiles = (): MenuEntry[] => [
  { title: '料单审核', icon: 'todo-list-o' },
  { title: '我的工人', icon: 'friends-o' },
  coupons,
  !isGoodsExchangeClosed && isAtSmallFirm() && userHas('salesConsultStoreType', 'ZY') ? exchange : favourites,
  toReceive,
  isAtSmallFirm() ? points() : { title: '浏览记录', icon: 'browsing-history-o' },
  {
    ...account,
    title: '预存款',
    to: '我的账户',
    closed: userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR') ? undefined : '您暂无权限进入此功能！',
  },
  addresses,
]

const workerTiles = (): MenuEntry[] => [
  { title: '料单申请', icon: 'todo-list-o' },
  favourites,
  ...(isWestvaleUser() ? [] : [photoOrderTile, packages]),
  { ...toReceive, closed: notAvailableText },
  addresses,
]

const administratorTiles = (): MenuEntry[] => [
  { title: '快捷下单', icon: 'edit', closed: '此功能暂未开放，敬请期待!' },
  packages,
  coupons,
  favourites,
  { ...toReceive, title: '物流' },
  points(),
  account,
  addresses,
]

/**
 * Whoever can manage building sites gets 工地管理 in fourth place, and 待收货 then replaces 信用额度 further
 * down. The check for franchise staff comes first there, so they get 我的收藏 instead. Home decoration
 * users have 6 tiles, the others 5 + 1 + 2 = 8.
 */
function storeTiles(): MenuEntry[] {
  const isCustomerManager = is('seller')
  return [
    customers(isCustomerManager ? undefined : '此功能暂未开放，敬请期待!'),
    {
      ...(isWestvaleUser() ? artOrders : photoOrderTile),
      closed: isCustomerManager ? undefined : notAvailableText,
    },
    addresses,
    canManageBuildingSites() ? sites : toReceive,
    notCollected,
    ...(isHomeDecorationUser()
      ? [schedule]
      : [isFranchiseStaff() ? favourites : canManageBuildingSites() ? toReceive : credit, ...debts]),
  ]
}

/**
 * A head outside `FX` stores sees 2 + 2 + 2 + 2 = 8 tiles. In an `FX` store, a seller who is no
 * head and may not hand out goods sees just the first 2.
 */
function franchiseTiles(): MenuEntry[] {
  const isHead = userHas('sellerType', 'SUPERVISOR', 'MANAGER')
  return [
    customers(),
    addresses,
    ...(userHas('storeType', 'FX') ? [] : [photoOrderTile, toPay]),
    ...(isHead || maySellersHandOutGoods() ? [toReceive, notCollected] : []),
    ...(isHead ? requisitionTiles : []),
  ]
}

const channelTiles = (): MenuEntry[] => [
  customers(comingSoonText),
  { title: '新增要货', icon: 'add-o', closed: comingSoonText },
  ...requisitionTiles,
]

/**
 * The retail post is checked first, so it leads to the channel tiles even for franchise staff.
 */
function staffTiles() {
  if (userHas('postType', 'SALES_POST_RETAIL')) return channelTiles()
  return isFranchiseStaff() && userHas('postType', 'SALES_POST_STORE') ? franchiseTiles() : storeTiles()
}

/** The tiles on the home page for each role, in their order. */
const tiles: Record<Role, () => MenuEntry[]> = {
  seller: staffTiles,
  storeHead: staffTiles,
  storeManager: staffTiles,
  member: memberTiles,
  projectManager: managerTiles,
  worker: workerTiles,
  administrator: administratorTiles,
  // These roles start on a work screen, not on the home.
  deliveryMan: () => [],
  artCentre: () => [],
}

/**
 * The builder runs anew on each call, so changed rights show in the next list. Without a builder
 * for the user the list is empty.
 */
export const roleTiles = () => valueForUserRole(tiles)?.() ?? []
