/*
 * Builds the blocks of menu entries for the current user's role. A table maps the role to a
 * builder, which combines the user's art-paint rights with checks on the user's posts, store and
 * firm, and puts the result into the entries' `shown`. Nothing is filtered here: hidden entries
 * stay in the blocks, and an entry without `shown` counts as visible, so the caller has to drop
 * those that are false. The builders read the user and the switches when they are called, so a
 * change shows up only in a new call.
 */
import { intentDepositSku } from '@/core/trade/constants'
import type { MenuEntry } from '@/core/app/entries'
import { isGoodsExchangeClosed } from '@/core/app/features'
import { pendingAuditCount, type ArtRights } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import {
  canLeaveArtPaymentsToFinance,
  isFinanceUser,
  isFranchiseStaff,
  isHomeDecorationUser,
  isOperationsStaff,
  hasRetailOrHomeSalesPost,
  hasServiceRecords,
  keepsStoreBooks,
  canManageBuildingSites,
  canFirmsApplyForAccounts,
  userHas,
} from '@/core/rules'
import { isVisitor } from '@/core/user/sign-in'
import { valueForUserRole, currentUser, is, type Role } from '@/core/user'

// The menu of the personal centre: groups of entries. Each entry says which users see it.

export type CentreEntry = MenuEntry & {
  /** False if this user doesn't see the entry. */
  shown?: boolean
  /** The number of records that wait for the user behind this entry. */
  count?: number
  /** A number to show in place of the icon. */
  figure?: number | string
}

/**
 * The user's art-paint rights, as far as the app knows them. `isAnswered` is false until the request has ended.
 * `record` is missing if the request has failed.
 */
export interface KnownArtRights {
  isAnswered: boolean
  /**
   * An empty object is a known record too: `Boolean(record)` is true for a user without a single
   * right. Only a missing record means that the rights are unknown.
   */
  record?: ArtRights
}

/**
 * Returns true for finance staff, who don't see the entries for sales. Returns false until the request for the user's
 * rights has ended.
 */
export const hidesSalesEntries = ({ isAnswered }: KnownArtRights) => isAnswered && isFinanceUser()

/**
 * This and the next two entries are exported for use outside the groups. `managerGroups` also
 * spreads two of them into its own entries.
 */
export const couponsEntry = { title: '产品券', icon: 'coupon-o', to: '我的产品券' } as const
export const pointsEntry = { title: '我的积分', icon: 'points' } as const
export const ownCodeEntry = {
  title: '二维码',
  icon: 'qr',
  to: { view: 'page/guide/myCode', id: 'qrCode' },
} as const
/**
 * Several builders share the entries below. They spread an entry to add `shown` or another target,
 * which leaves the shared object as it is for the other roles.
 */
const level = { title: '我的会员等级', icon: 'medal-o', to: '积分等级' } as const
const exchange = { title: '商品兑换', icon: 'gift-o' } as const
const contracts = { title: '大宗销售合同管理', icon: 'description-o', to: '大宗合同' } as const
const photoOrders = { title: '拍照下单', icon: 'photo-o' } as const
const favourites = { title: '商品收藏', icon: 'star-o' } as const
const palette = { title: '调色板', icon: 'brush-o' } as const
const history = { title: '浏览记录', icon: 'browsing-history-o' } as const
const share = { title: '把Quendry推荐给朋友', icon: 'share-o', to: '分享App' } as const

/**
 * A function, because `isShown.businessCard` has to be read on each call. A constant would keep
 * the value from the time when the module was loaded.
 */
const businessCard = (): CentreEntry => ({ title: '我的名片', icon: 'idcard', shown: isShown.businessCard })

/**
 * None of these has a `shown` of its own, so a builder that lists one without spreading it, such
 * as `art.signIns`, shows it to everyone with that role.
 */
const art = {
  payments: { title: '效果收退款订单', icon: 'refund-o' },
  orders: { title: '效果订单', icon: 'orders-o' },
  proofing: { title: '效果打样单', icon: 'todo-list-o', to: '打样申请' },
  repairs: { title: '效果修补单', icon: 'shield-o' },
  intents: { title: '效果意向单', icon: 'like-o' },
  designs: { title: '效果设计单', icon: 'edit' },
  work: { title: '我的工单', icon: 'records-o' },
  schedule: { title: '效果单班表', icon: 'calendar-o' },
  signIns: { title: '效果单技师打卡统计', icon: 'clock-o', to: '技师打卡统计' },
} as const

/**
 * Has to stand above `groups`, which reads this constant while the module loads. The other
 * builders are function declarations, which can be used before their place in the file.
 */
const workerGroups = (): CentreEntry[][] => [
  [{ title: '料单申请', icon: 'todo-list-o' }, photoOrders],
  [favourites, palette, share, history],
]

/**
 * The `Record` over `Role` makes the type checker ask for a builder when a role is added. Builders
 * that don't need the rights simply take no parameter.
 */
const groups: Record<Role, (rights: KnownArtRights) => CentreEntry[][]> = {
  seller: staffGroups,
  storeHead: staffGroups,
  storeManager: staffGroups,
  member: memberGroups,
  projectManager: managerGroups,
  worker: workerGroups,
  artCentre: artCentreGroups,
  // These two roles have no groups at all. They are listed because the table has to cover every
  // role.
  administrator: () => [],
  deliveryMan: () => [],
}

/**
 * Gives an empty list if there is no builder for the user, so callers can always loop over the
 * result.
 */
export const menuGroupsForUserRole = (rights: KnownArtRights) => valueForUserRole(groups)?.(rights) ?? []

/**
 * Serves three roles, so differences between a seller and the heads of a store have to come from
 * the conditions below. The flags are worked out first because many entries combine the same ones.
 */
function staffGroups(rights: KnownArtRights): CentreEntry[][] {
  const { record } = rights
  const isCustomerManager = is('seller')
  // Also true for finance staff while their rights are awaited. They see the sales entries at
  // first and lose them once the request has ended, even if it failed.
  const handlesGoods = !hidesSalesEntries(rights)
  const serves = handlesGoods && !hasRetailOrHomeSalesPost()
  const lends = handlesGoods && !isFranchiseStaff() && !isHomeDecorationUser()
  const leadsStore = userHas('sellerType', 'SUPERVISOR', 'MANAGER')
  // Leaders count as sellers too: SUPERVISOR makes both flags true, SELLER only this one, and
  // FINANCE_MANAGER neither.
  const sellsHimself = leadsStore || userHas('sellerType', 'SELLER')
  const isWholesaler = userHas('postType', 'SALES_POST_RETAIL')
  // Any one of the three grounds is enough, but `handlesGoods` is needed with each. A finance
  // manager with the position CWJL meets the third, and so sees 要货单 only until the rights are
  // answered.
  const requisitions =
    handlesGoods &&
    (isWholesaler ||
      (isFranchiseStaff() && leadsStore) ||
      (userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'DDZY', 'CWJL', 'YYZG', 'YYJL')))
  // One granted right whose name starts with `dispatch_` is enough: `{ dispatch_MV: true }`
  // counts, `{ dispatch_MV: false }` doesn't. `Object.entries` throws on undefined, hence the
  // empty object for a missing record. The entry itself also asks for a record and for
  // `handlesGoods`, so finance staff who dispatch still don't see it.
  const repairs =
    Object.entries(record ?? {}).some(([right, isGiven]) => right.startsWith('dispatch_') && isGiven) ||
    userHas('postType', 'SALES_POST_HOME') ||
    (userHas('postType', 'SALES_POST_STORE', 'SALES_POST_RETAIL') && sellsHimself)

  return [
    [{ title: '客户拜访记录', icon: 'guide-o' }, businessCard()],
    [
      {
        ...art.payments,
        shown:
          rights.isAnswered &&
          isCustomerManager &&
          canLeaveArtPaymentsToFinance() &&
          !userHas('positionType', 'CPJL'),
      },
      { ...art.orders, shown: handlesGoods },
      { ...art.proofing, shown: Boolean(record) },
      { ...art.repairs, shown: Boolean(record) && handlesGoods && repairs },
      {
        ...art.intents,
        shown:
          Boolean(record?.[intentDepositSku]) &&
          !userHas('postType', 'FUNCTIONAL_POSITION', 'DELIVERY_CENTER'),
      },
      { ...art.designs, shown: Boolean(record?.companyFlag && record.showJmsData) },
      { ...art.work, shown: isShown.workOrders && handlesGoods },
      { ...art.schedule, shown: isCustomerManager && handlesGoods },
      art.signIns,
    ],
    [
      { ...contracts, shown: handlesGoods && !isFranchiseStaff() },
      { title: '门店出货记账', icon: 'balance-list-o', shown: keepsStoreBooks() },
      { title: '要货单', icon: 'orders-o', shown: requisitions },
      { title: '退货单', icon: 'revoke', shown: isShown.returnOrders && requisitions },
      { title: '出货单', icon: 'send-gift-o', shown: requisitions },
      { title: '专供客户代付款清单', icon: 'pending-payment', to: '专供代付款', shown: serves },
      { title: '专供客户已付款清单', icon: 'paid', to: '专供已付款', shown: serves },
    ],
    [
      {
        title: '装饰公司帐号申请书',
        icon: 'contact-o',
        to: '账号申请书',
        shown: handlesGoods && canFirmsApplyForAccounts(),
      },
      { title: '工地管理', icon: 'wap-home-o', shown: canManageBuildingSites() },
      { title: '日会流程表', icon: 'bar-chart-o', shown: isShown.dailyMeeting && handlesGoods },
      { title: '会员服务记录', icon: 'notes-o', shown: hasServiceRecords() },
    ],
    [
      {
        title: '预算费用',
        icon: 'chart-trending-o',
        shown: isCustomerManager && handlesGoods && Boolean(currentUser()?.empStructureList?.length),
      },
      { title: '信用额度', icon: 'credit-pay', shown: lends && serves },
      { title: '信用额度管理', icon: 'manager-o', shown: isShown.creditLimits },
      {
        title: '门店预存款',
        icon: 'shop-o',
        shown: handlesGoods && (leadsStore || isWholesaler || isOperationsStaff()),
      },
      { title: '我的预存款', icon: 'balance-o', shown: serves && sellsHimself },
      { title: '欠款查询', icon: 'search', shown: lends },
      { title: '欠款审核', icon: 'passed', shown: lends },
    ],
    [
      { title: '工序包', icon: 'cluster-o', shown: isShown.processPackages },
      { ...photoOrders, shown: serves },
      favourites,
      share,
      palette,
      history,
    ],
  ]
}

function memberGroups(): CentreEntry[][] {
  // Visitors get this menu too. This flag hides from them what needs an account, while favourites,
  // the palette, the history and sharing stay.
  const hasAccount = !isVisitor()
  return [
    [
      { ...level, shown: currentUser()?.attendIntegral ?? hasAccount },
      { ...contracts, shown: hasAccount && !isFranchiseStaff() },
      { ...exchange, shown: !isGoodsExchangeClosed && userHas('storeType', 'ZY') },
      { title: '签到记录', icon: 'calendar-o', shown: isShown.coins && hasAccount },
    ],
    [
      favourites,
      {
        ...photoOrders,
        to: { view: 'page/personal/pzOrderAddAndList', id: 'pzOrderList' },
        shown: hasAccount,
      },
      palette,
      { ...ownCodeEntry, title: '我的二维码', shown: isShown.ownCode && hasAccount },
      history,
    ],
    [share],
  ]
}

/**
 * The firm's way of paying decides most of this menu. Any `fitCompayType` other than MONTHLY, such
 * as CASH, counts as a small firm.
 */
function managerGroups(): CentreEntry[][] {
  const isOfSmallFirm = !userHas('fitCompayType', 'MONTHLY')
  // The user's own setting wins, even when it is false. Only if it is missing does the firm
  // decide: true for CASH, false for MONTHLY.
  const collectsPoints = currentUser()?.attendIntegral ?? isOfSmallFirm
  // In a firm that pays monthly, only those who buy for it see the credit. In a small firm
  // everyone does.
  const seesCredit = isOfSmallFirm || buysForFirm()
  return [
    [
      art.orders,
      { ...art.work, shown: isShown.workOrders },
      art.signIns,
      { ...contracts, shown: isOfSmallFirm && !isFranchiseStaff() },
    ],
    [
      { ...couponsEntry, title: '我的产品券' },
      { title: '我的优惠券', icon: 'discount-o', to: '优惠券', shown: isOfSmallFirm },
      {
        ...exchange,
        shown: !isGoodsExchangeClosed && isOfSmallFirm && userHas('salesConsultStoreType', 'ZY'),
      },
      { ...pointsEntry, shown: collectsPoints },
      { ...level, shown: collectsPoints },
      { title: '我的账户', icon: 'balance-o', shown: buysForFirm() },
      { title: '信用金记录', icon: 'cash-back-record-o', shown: seesCredit },
      { title: '本期账单及还款', icon: 'bill-o', shown: isShown.bills && seesCredit },
      { title: '查看历史账单', icon: 'balance-list-o', shown: isShown.bills && seesCredit },
    ],
    [
      favourites,
      { title: '料单审核', icon: 'todo-list-o', count: pendingAuditCount.value },
      { title: '工人', icon: 'friends-o', to: '我的工人' },
      photoOrders,
    ],
    [palette, history, share],
  ]
}

/**
 * A constant may stand below `managerGroups` here, because it is read only when that function
 * runs, after the module has loaded.
 */
const buysForFirm = () => userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')

/**
 * Looks only at the record, not at `isAnswered`, so the menu is the same while the rights are
 * awaited and after a failed request.
 */
function artCentreGroups({ record }: KnownArtRights): CentreEntry[][] {
  const isDispatcher = userHas('positionType', 'JFZX_DDY')
  const isDirector = userHas('positionType', 'JFZX_ZJ')
  const isSupervisor = userHas('positionType', 'XMJL')
  // `companyFlag` alone isn't enough: one of the two data flags has to be set as well. `Boolean`
  // turns a text such as 'MV' into a plain true or false.
  const followsOrders = Boolean(record?.companyFlag && (record.showJmsData || record.showAppData))
  // Without a record, 效果订单 is shown to everybody here, and 效果修补单 only to a dispatcher. For a
  // director with an empty record, `followsOrders` is false, so orders, repairs and 我的工单 are
  // hidden, while 效果打样单, the schedule and the sign-ins remain.
  return [
    [
      businessCard(),
      { ...art.payments, shown: Boolean(record) && isDispatcher },
      { ...art.orders, shown: !record || isDispatcher || followsOrders },
      { ...art.proofing, shown: Boolean(record) },
      {
        ...art.repairs,
        shown: isDispatcher || (Boolean(record) && (followsOrders || !(isDirector || isSupervisor))),
      },
      { ...art.work, shown: !isDirector && !isDispatcher },
      art.schedule,
      art.signIns,
    ],
    [{ title: 'Quendry一站式家装服务号', icon: 'wechat' }, share],
  ]
}
