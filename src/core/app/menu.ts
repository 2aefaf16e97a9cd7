/*
 * Decides which tiles of the function menu and which home shortcuts the current user sees. Two
 * tables, one by section and one for the home, pair each title with a picture, the kinds of users
 * who may see it and sometimes a condition. `visibleMenuItems` picks the table, filters it for the
 * user's role and turns the remaining rows into tiles. Home tiles are also traced back by title to
 * the section that lists them. Conditions run on each call, so a list fetched before a change of
 * user or rights is out of date.
 */
import { intentDepositSku } from '../trade/constants'
import type { Destination } from './destinations'
import { knownArtRights } from '../server/feeds'
import { isFinanceUser, leadsFranchiseStore, userHas } from '../rules'
import { settings } from './settings'
import { valueForUserRole, currentUser, type Role } from '../user'

// All entries of the function menu by section, in the order of the screen, with the roles that see them.

/** A tile of the function menu. Its title decides which screen it opens. */
export interface MenuItem {
  title: string
  /**
   * The full address of the picture, which `createItem` builds from the short name in the table.
   */
  img: string
  /** The code of the section that shows the tile. */
  type: string
  /** The code of the section from which a shortcut on the home was taken. */
  oldType?: string
}

/**
 * The groups of readers in the tables below. Several roles can share one group.
 */
type MenuUser = 'seller' | 'member' | 'manager' | 'worker' | 'artCentre'
/**
 * A row has a single condition for all its readers. If a condition should bind just one group,
 * that group needs a row of its own, as with 效果收退款.
 */
type ItemDefinition = [title: Destination, picture: string, readers: MenuUser[], condition?: () => boolean]

/**
 * The type demands an entry for each role, so a new role doesn't compile until its group is
 * chosen. Roles with `undefined` see no rows of either table, and on the home just "更多".
 */
const menuUsers: Record<Role, MenuUser | undefined> = {
  seller: 'seller',
  storeHead: 'seller',
  storeManager: 'seller',
  member: 'member',
  projectManager: 'manager',
  worker: 'worker',
  artCentre: 'artCentre',
  administrator: undefined,
  deliveryMan: undefined,
}

const collectsPoints = () => userHas('attendIntegral', true)
const isOfSmallCompany = () => userHas('fitCompayType', 'CASH')
const buysForCompany = () => userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')
/**
 * False if nobody is signed in, or if the list is missing or empty.
 */
const hasBudgets = () => Boolean(currentUser()?.empStructureList?.length)
const isDispatcher = () => userHas('positionType', 'JFZX_DDY')

/**
 * Both rights must be set. While no rights are known, the entry stays hidden.
 */
const seesDesignOrders = () => Boolean(knownArtRights()?.companyFlag && knownArtRights()?.showJmsData)
const takesIntentOrders = () => Boolean(knownArtRights()?.[intentDepositSku])

/**
 * Finance users are refused first, whatever their post. Of the others, retail sellers and leaders
 * of franchise stores pass at once, while a position code counts only together with a functional
 * post: FUNCTIONAL_POSITION with DDZY passes, with CWJL it doesn't.
 */
const sellsWholesale = () =>
  !isFinanceUser() &&
  (userHas('postType', 'SALES_POST_RETAIL') ||
    leadsFranchiseStore() ||
    (userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'DDZY', 'YYZG', 'YYJL')))

/**
 * The order of keys and rows is the order on the screen. The `satisfies` at the end checks the
 * rows but keeps the exact section names, from which `MenuSection` is derived.
 */
const sections = {
  账户信息: {
    type: 'qdr-account',
    entries: [
      ['我的预存款', 'predeposit', ['seller', 'member', 'manager']],
      ['门店预存款', 'predeposit', ['seller']],
      ['产品券', 'coupon_product', ['seller', 'member', 'manager']],
      ['优惠券', 'coupon_discount', ['seller', 'member', 'manager']],
      ['积分兑换', 'coupon_discount', ['member', 'manager'], collectsPoints],
      ['积分等级', 'coupon_discount', ['member', 'manager'], collectsPoints],
      ['信用额度', 'credits', ['seller']],
      ['欠款审核', 'arrears_audit', ['seller']],
      ['欠款查询', 'arrears_query', ['seller']],
    ],
  },
  订单信息: {
    type: 'qdr-order',
    entries: [
      ['所有订单', 'order_all', ['seller', 'member', 'manager']],
      ['料单申请', 'order_all', ['worker']],
      ['待付款', 'order_waitpay', ['seller', 'member', 'manager']],
      ['待收货', 'order_waitrecevie', ['seller', 'member', 'manager']],
      ['待评价', 'wait_eval', ['seller', 'member', 'manager']],
      ['退货', 'order_refusegoods', ['seller', 'member', 'manager']],
      ['专供代付款', 'order_vip2', ['seller']],
      ['专供已付款', 'order_vip1', ['seller']],
      ['拍照下单', 'order_photo', ['seller', 'member', 'manager', 'worker']],
      ['大宗合同', 'order_big', ['seller', 'member', 'manager']],
      ['账号申请书', 'account_apply', ['seller', 'member', 'manager']],
      ['地址管理', 'address', ['seller', 'member', 'manager', 'worker']],
    ],
  },
  效果单信息: {
    type: 'qdr-art',
    entries: [
      ['效果订单', 'order_art', ['seller', 'manager']],
      ['效果收退款', 'manager_money', ['seller']],
      ['效果收退款', 'manager_money', ['artCentre'], isDispatcher],
      ['效果设计单', 'order_design', ['seller', 'artCentre'], seesDesignOrders],
      ['效果意向单', 'order_intention', ['seller'], takesIntentOrders],
      ['打样申请', 'proofing_apply', ['seller']],
      ['我的工单', 'order_work', ['seller', 'artCentre']],
      ['效果单班表', 'work_schedule', ['seller', 'artCentre']],
      ['技师打卡统计', 'sign_technician', ['seller', 'manager', 'artCentre']],
    ],
  },
  批发单信息: {
    type: 'qdr-jms',
    entries: [
      ['要货单', 'order_get', ['seller'], sellsWholesale],
      ['出货单', 'order_shipping', ['seller'], sellsWholesale],
    ],
  },
  预算与报销: {
    type: 'qdr-budget',
    entries: [['预算费用', 'activity', ['seller'], hasBudgets]],
  },
  个人信息: {
    type: 'qdr-personal',
    entries: [
      ['拜访与打卡', 'sign_seller', ['seller']],
      ['我的名片', 'card', ['seller']],
      ['我的二维码', 'code', ['seller', 'member']],
      ['我的顾客', 'customer', ['seller']],
      ['我的工人', 'customer', ['manager']],
      ['业绩统计', 'achieve', ['seller']],
    ],
  },
  其他信息: {
    type: 'qdr-other',
    entries: [
      ['商品收藏', 'collect', ['seller', 'member', 'manager', 'worker']],
      ['浏览记录', 'record', ['seller', 'member', 'manager', 'worker']],
      ['调色板', 'palette', ['seller', 'member', 'manager', 'worker']],
      ['分享App', 'share', ['seller', 'member', 'manager', 'worker', 'artCentre']],
      ['分享Tintora', 'share', ['seller', 'member', 'manager', 'worker', 'artCentre']],
      ['分享服务号', 'share', ['seller', 'member', 'manager', 'worker', 'artCentre']],
      ['邀请下单人', 'share', ['manager', 'worker'], isOfSmallCompany],
    ],
  },
} satisfies Record<string, { type: string; entries: ItemDefinition[] }>

/**
 * Each title must also be in one of the sections above, or its tile gets no `oldType`. A title may
 * appear twice if no user can match both rows: 我的预存款 is here once for sellers and once for
 * managers who buy for a company.
 */
const defaultShortcuts: ItemDefinition[] = [
  ['效果订单', 'order_art', ['seller']],
  ['效果收退款', 'manager_money', ['seller']],
  ['效果单班表', 'work_schedule', ['seller']],
  ['我的顾客', 'customer', ['seller']],
  ['我的工人', 'customer', ['manager']],
  ['我的预存款', 'predeposit', ['seller']],
  ['产品券', 'coupon_product', ['seller', 'member', 'manager']],
  ['商品收藏', 'collect', ['member', 'manager', 'worker']],
  ['待收货', 'order_waitrecevie', ['seller', 'member', 'manager']],
  ['欠款查询', 'arrears_query', ['seller']],
  ['积分兑换', 'predeposit', ['member', 'manager'], collectsPoints],
  ['积分等级', 'address', ['member', 'manager'], collectsPoints],
  ['我的预存款', 'predeposit', ['manager'], buysForCompany],
  ['拍照下单', 'order_photo', ['worker']],
  ['地址管理', 'address', ['seller', 'manager', 'worker']],
  ['邀请下单人', 'share', ['worker'], isOfSmallCompany],
]

export type MenuSection = keyof typeof sections
/**
 * `Object.keys` returns plain strings, hence the cast. It keeps the order in which the sections
 * are written.
 */
export const menuSections = Object.keys(sections) as MenuSection[]

/**
 * The picture `code`, for example, becomes `/app/appIcon/qdr_icon_code.png` below the storage
 * address. This constant must stay above `moreItem`, which calls it while the module loads.
 */
const createItem = (type: string, title: string, picture: string): MenuItem => ({
  title,
  img: `${settings.storageUrl}/app/appIcon/qdr_icon_${picture}.png`,
  type,
})

/** The last of the shortcuts on the home. It opens the screen on which the user chooses them. */
export const moreItem: MenuItem = { ...createItem('qdr-home', '更多', 'more'), oldType: '' }

/** "首页应用" stands for the shortcuts on the home. */
export function visibleMenuItems(section: MenuSection | '首页应用'): MenuItem[] {
  // Tiles of an ordinary section carry its code in `type` and have no `oldType`.
  if (section !== '首页应用') return itemsForUser(sections[section].entries, sections[section].type)
  const shown = itemsForUser(defaultShortcuts, 'qdr-home')
  // On the home, `type` is `qdr-home` for all tiles, so `oldType` keeps the link to the section:
  // 我的顾客 gets `qdr-personal`. "更多" is added after the filter and therefore doesn't depend on the
  // role.
  return [...shown.map(shortcut => ({ ...shortcut, oldType: sectionCode(shortcut.title) })), moreItem]
}

/**
 * Keeps the order of the rows. The group is tested before the condition, so a condition isn't run
 * for users whom the row excludes anyway. Without a group, the result is empty.
 */
function itemsForUser(entries: ItemDefinition[], type: string) {
  const reader = valueForUserRole(menuUsers)
  return entries
    .filter(([, , seenBy, condition]) => reader && seenBy.includes(reader) && (!condition || condition()))
    .map(([title, picture]) => createItem(type, title, picture))
}

/**
 * Finds the first section with this title, whether or not the user may see the row there. The
 * result is `undefined` if no section lists it.
 */
const sectionCode = (title: string) =>
  Object.values(sections).find(({ entries }) => entries.some(([known]) => known === title))?.type
