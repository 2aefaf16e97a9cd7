/*
 * Decides which blocks and rows the personal centre shows to the signed-in user. Rows are built
 * from the user's role, the loaded figures and the rights for art paint, and those marked as not
 * shown are then filtered out. The orders and the floating entry skip this filter, because the
 * role decides about each of these blocks as a whole.
 */
import { hasUnreadMessages, profile } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import { isMemberRegistrationClosed, hasRetailOrHomeSalesPost } from '@/core/rules'
import { isVisitor, openOptionalLogin } from '@/core/user/sign-in'
import { currentUser, hasShopPart, is, isStoreStaff } from '@/core/user'
import { orderCounts, ownPointsText, orderCountEntries } from './figures'
import {
  couponsEntry,
  hidesSalesEntries,
  menuGroupsForUserRole,
  ownCodeEntry,
  pointsEntry,
  type KnownArtRights,
  type CentreEntry,
} from './groups'

/** Returns the entries that the signed-in user sees, by block. An empty block isn't shown. */
export const personalCentreBlocks = (rights: KnownArtRights) => ({
  icons: visibleEntries(icons(rights)),
  orders: seesOrders(rights) ? orders() : [],
  account: is('member') && !isVisitor() ? visibleEntries(account()) : [],
  groups: [...menuGroupsForUserRole(rights), [videos()]].map(visibleEntries).filter(rows => rows.length),
  floating: isStoreStaff() ? floating : [],
})

const floating: CentreEntry[] = [{ title: '拜访与打卡', icon: 'guide-o' }]

/**
 * A function, so that the switch is read at each call. The row forms a group of its own, which
 * disappears with it.
 */
const videos = (): CentreEntry => ({ title: '我的视频', icon: 'video-o', shown: isShown.videos })

/**
 * Only false hides a row; one that doesn't set the field stays.
 */
export const visibleEntries = (rows: CentreEntry[]) => rows.filter(({ shown }) => shown !== false)

const icons = (rights: KnownArtRights): CentreEntry[] => [
  {
    ...ownCodeEntry,
    shown:
      isStoreStaff() &&
      !isMemberRegistrationClosed() &&
      !hasRetailOrHomeSalesPost() &&
      !hidesSalesEntries(rights),
  },
  {
    title: '消息',
    icon: 'chat-o',
    dot: hasUnreadMessages.value,
    shown: hasShopPart('messages') && !isVisitor(),
  },
  { title: '设置', icon: 'setting-o', to: isVisitor() ? openOptionalLogin : '设置' },
]

/**
 * Visitors can count as members, so they are excluded by name here.
 */
const seesOrders = (rights: KnownArtRights) =>
  (isStoreStaff() && !hidesSalesEntries(rights)) || is('projectManager') || (is('member') && !isVisitor())

/** The first entry is the heading of the others. */
const orders = (): CentreEntry[] => [{ title: '所有订单' }, ...orderCountEntries(orderCounts.data.value)]

/** The first entry is the heading of the others. */
function account(): CentreEntry[] {
  const { cashCouponQty, productCouponQty, balance, lb } = profile.data.value ?? {}
  // Shows a dash until the profile has arrived, and 0 for a figure that it lacks. Called without a
  // figure, it gives the text for an empty balance.
  const known = (figure?: number) => (profile.data.value ? figure || 0 : '-')
  return [
    { title: '我的账户' },
    { title: '优惠券', figure: known(cashCouponQty) },
    { ...couponsEntry, figure: known(productCouponQty) },
    { title: '账户余额', figure: balance ? `¥${balance}` : known(), to: '我的账户' },
    { ...pointsEntry, figure: ownPointsText(), shown: currentUser()?.attendIntegral ?? true },
    { title: '我的Quencoin', figure: known(lb), shown: isShown.coins },
  ]
}
