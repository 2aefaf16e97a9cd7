import { hasUnread, profile } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import { isRegistrationClosed, isRetailOrHomeSales } from '@/core/rules'
import { isVisitors, signInVisitor } from '@/core/user/sign-in'
import { currentUser, hasInShop, is, isStoreStaff } from '@/core/user'
import { orderCounts, ownPoints, waitingOrders } from './figures'
import { coupons, isFinance, menuGroups, ownCode, points, type Rights, type Row } from './groups'

/** What the signed-in user finds in the personal centre, block by block; an empty block is not shown. */
export const centreBlocks = (rights: Rights) => ({
  icons: visible(icons(rights)),
  orders: seesOrders(rights) ? orders() : [],
  account: is('member') && !isVisitors({ quiet: true }) ? visible(account()) : [],
  groups: [...menuGroups(rights), [videos()]].map(visible).filter(rows => rows.length),
  floating: isStoreStaff() ? floating : [],
})

const floating: Row[] = [{ title: '拜访与打卡', icon: 'guide-o' }]

const videos = (): Row => ({ title: '我的视频', icon: 'video-o', shown: isShown.videos })

export const visible = (rows: Row[]) => rows.filter(({ shown }) => shown !== false)

const icons = (rights: Rights): Row[] => [
  {
    ...ownCode,
    shown: isStoreStaff() && !isRegistrationClosed() && !isRetailOrHomeSales() && !isFinance(rights),
  },
  {
    title: '消息',
    icon: 'chat-o',
    dot: hasUnread.value,
    shown: hasInShop('messages') && !isVisitors({ quiet: true }),
  },
  { title: '设置', icon: 'setting-o', to: isVisitors({ quiet: true }) ? signInVisitor : '设置' },
]

const seesOrders = (rights: Rights) =>
  (isStoreStaff() && !isFinance(rights)) ||
  is('projectManager') ||
  (is('member') && !isVisitors({ quiet: true }))

/** The first one heads the others. */
const orders = (): Row[] => [{ title: '所有订单' }, ...waitingOrders(orderCounts.data.value)]

/** A member's money, coupons and points; the first one heads the others. */
function account(): Row[] {
  const { cashCouponQty, productCouponQty, balance, lb } = profile.data.value ?? {}
  const known = (figure?: number) => (profile.data.value ? figure || 0 : '-')
  return [
    { title: '我的账户' },
    { title: '优惠券', figure: known(cashCouponQty) },
    { ...coupons, figure: known(productCouponQty) },
    { title: '账户余额', figure: balance ? `¥${balance}` : known(), to: '我的账户' },
    { ...points, figure: ownPoints(), shown: currentUser()?.attendIntegral ?? true },
    { title: '我的Quencoin', figure: known(lb), shown: isShown.coins },
  ]
}
