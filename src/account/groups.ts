import { isCloseGoodsExchange, xiaoguoDJSKU } from '@/core/constants'
import type { Entry } from '@/core/entries'
import { pendingAudits, type ArtRights } from '@/core/feeds'
import { isShown } from '@/core/hidden'
import { bindItemAction, openAccountApplication, openViewWithItem } from '@/core/menu-opener'
import {
  isFinanceUser,
  isJMSUser,
  isOpenFinancePayAuth,
  isOpenKeepAccounts,
  isRetailAndHome,
  isYYWithUser,
  isZOD,
  userHas,
} from '@/core/rules'
import { isVisitors } from '@/core/sign-in'
import { currentUser, identities, identityType, is, isSeller } from '@/core/user'
import { serviceAccount } from '@/home/blocks'

// The personal centre's menu: groups of rows, each with the users who see it.

/** An entry of the personal centre. */
export interface Row extends Entry {
  /** False: not for this user. */
  shown?: boolean
  /** How much waits there. */
  count?: number
  /** Stands in the place of the icon. */
  figure?: number | string
}

/** The art-paint rights as far as they are known. They stay away when the server can't be asked. */
export interface Rights {
  isAnswered: boolean
  record?: ArtRights
}

/** Finance staff lose what others earn or order with, once the server has answered for their rights. */
export const isFinance = ({ isAnswered }: Rights) => isAnswered && isFinanceUser()

export const coupons = { icon: 'coupon-o', view: 'page/productCoupon/productCouponGoodsList' }
export const points = { title: '我的积分', icon: 'points', view: 'page/personal/integralInfo' }
export const ownCode = { icon: 'qr', view: 'page/guide/myCode', id: 'qrCode' }
const level = { title: '我的会员等级', icon: 'medal-o', view: 'page/personal/integralLevel' }
const exchange = { title: '商品兑换', icon: 'gift-o', view: 'page/personal/goodsExchange' }
const contracts = {
  title: '大宗销售合同管理',
  icon: 'description-o',
  view: 'page/contractmanager/contractmanager',
}
const favourites = { title: '商品收藏', icon: 'star-o' }
const palette = { title: '调色板', icon: 'brush-o' }
const history = { title: '浏览记录', icon: 'browsing-history-o' }
const share = {
  title: '把Quendry推荐给朋友',
  icon: 'share-o',
  run: () => openViewWithItem('分享App'),
}

const businessCard = () => ({ title: '我的名片', icon: 'idcard', shown: isShown.businessCard })

const photoOrders = () => ({
  title: '拍照下单',
  icon: 'photo-o',
  view: `page/personal/${is('member') ? 'pzOrderAddAndList' : 'pzOrderList'}`,
  id: 'pzOrderList',
})

/** The art-paint screens take the user's rights along. */
function artPaint({ record: configArtInfo }: Rights) {
  const entry = (title: string, icon: string, screen: string, parentTitle?: string): Row => ({
    title,
    icon,
    view: `page/artPaint/${screen}`,
    extrasobj: { parentTitle, configArtInfo },
  })
  return {
    payments: entry('效果收退款订单', 'refund-o', 'artPaintManagerFinance', '效果待付款订单'),
    orders: entry('效果订单', 'orders-o', 'artPaintManager', '效果订单'),
    /** Known only with the rights. */
    proofing: {
      title: '效果打样单',
      icon: 'todo-list-o',
      view: 'page/proofing/proofing',
      shown: Boolean(configArtInfo),
    },
    repairs: entry('效果修补单', 'shield-o', 'artPaintRepair', '效果订单-修补单'),
    intents: entry('效果意向单', 'like-o', 'artPaintManagerIntent', '效果意向单'),
    designs: entry('效果设计单', 'edit', 'artPaintOrderList'),
    work: entry('我的工单', 'records-o', 'artPaintManager', '我的工单'),
    schedule: entry('效果单班表', 'calendar-o', 'artPaintWorkSchedule', '效果单班表'),
    signIns: entry('效果单技师打卡统计', 'clock-o', 'artPaintSigninList', '效果单打卡统计'),
  }
}

export function menuGroups(rights: Rights): Row[][] {
  if (isSeller()) return staffGroups(rights)
  if (is('member')) return memberGroups()
  switch (identityType()) {
    case identities.projectManager:
      return managerGroups(rights)
    case identities.worker:
      return [
        [{ title: '料单申请', icon: 'todo-list-o' }, photoOrders()],
        [favourites, palette, share, history],
      ]
    case identities.artCentre:
      return artCentreGroups(rights)
    default:
      return []
  }
}

function staffGroups(rights: Rights): Row[][] {
  const art = artPaint(rights)
  const { record } = rights
  const isCustomerManager = is('seller')
  const handlesGoods = !isFinance(rights)
  const serves = handlesGoods && !isRetailAndHome()
  const lends = handlesGoods && !isJMSUser() && !isZOD()
  const leadsStore = userHas('sellerType', 'SUPERVISOR', 'MANAGER')
  const sellsHimself = leadsStore || userHas('sellerType', 'SELLER')
  const isWholesaler = userHas('postType', 'SALES_POST_RETAIL')
  const requisitions =
    handlesGoods &&
    (isWholesaler ||
      (isJMSUser() && leadsStore) ||
      (userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'DDZY', 'CWJL', 'YYZG', 'YYJL')))
  const repairs =
    Object.entries(record ?? {}).some(([right, isGiven]) => right.startsWith('dispatch_') && isGiven) ||
    userHas('postType', 'SALES_POST_HOME') ||
    (userHas('postType', 'SALES_POST_STORE', 'SALES_POST_RETAIL') && sellsHimself)

  return [
    [{ title: '客户拜访记录', icon: 'guide-o', view: 'page/guide/visitMyCustomerList' }, businessCard()],
    [
      {
        ...art.payments,
        shown:
          rights.isAnswered &&
          isCustomerManager &&
          isOpenFinancePayAuth() &&
          !userHas('positionType', 'CPJL'),
      },
      { ...art.orders, shown: handlesGoods },
      art.proofing,
      { ...art.repairs, shown: Boolean(record) && handlesGoods && repairs },
      {
        ...art.intents,
        shown:
          Boolean(record?.[xiaoguoDJSKU]) && !userHas('postType', 'FUNCTIONAL_POSITION', 'DELIVERY_CENTER'),
      },
      { ...art.designs, shown: Boolean(record?.companyFlag && record.showJmsData) },
      { ...art.work, shown: isShown.workOrders && handlesGoods },
      { ...art.schedule, shown: isCustomerManager && handlesGoods },
      art.signIns,
    ],
    [
      { ...contracts, shown: handlesGoods && !isJMSUser() },
      {
        title: '门店出货记账',
        icon: 'balance-list-o',
        view: 'page/personal/myOrderList',
        extrasobj: { type: 'jmsKeepAccounts', configArtInfo: record },
        shown: isOpenKeepAccounts(),
      },
      { title: '要货单', icon: 'orders-o', shown: requisitions },
      {
        title: '退货单',
        icon: 'revoke',
        view: 'page/myJMSOrder/myJMSReturnOrderList',
        extrasobj: { name: '退货单' },
        shown: isShown.returnOrders && requisitions,
      },
      { title: '出货单', icon: 'send-gift-o', shown: requisitions },
      {
        title: '专供客户代付款清单',
        icon: 'pending-payment',
        view: 'page/personal/myOrderList',
        extrasobj: { type: 'dai' },
        shown: serves,
      },
      {
        title: '专供客户已付款清单',
        icon: 'paid',
        view: 'page/personal/myOrderList',
        extrasobj: { type: 'yi' },
        shown: serves,
      },
    ],
    [
      {
        title: '装饰公司帐号申请书',
        icon: 'contact-o',
        run: openAccountApplication,
        shown: handlesGoods && !userHas('cityId', 2),
      },
      {
        title: '工地管理',
        icon: 'wap-home-o',
        view: 'page/guide/siteManageList',
        shown: userHas('number', 'NVL001'),
      },
      {
        title: '日会流程表',
        icon: 'bar-chart-o',
        view: 'page/dailyStatistics/sellerLog',
        shown: isShown.dailyMeeting && handlesGoods,
      },
      {
        title: '会员服务记录',
        icon: 'notes-o',
        run: () => bindItemAction('serviceLog'),
        shown: userHas('number', 'ZZC001'),
      },
    ],
    [
      {
        title: '预算费用',
        icon: 'chart-trending-o',
        shown: isCustomerManager && handlesGoods && Boolean(currentUser()?.empStructureList?.length),
      },
      { title: '信用额度', icon: 'credit-pay', shown: lends && serves },
      {
        title: '信用额度管理',
        icon: 'manager-o',
        view: 'page/guide/creditLimitJMS',
        shown: isShown.creditLimits,
      },
      {
        title: '门店预存款',
        icon: 'shop-o',
        shown: handlesGoods && (leadsStore || isWholesaler || isYYWithUser()),
      },
      { title: '我的预存款', icon: 'balance-o', shown: serves && sellsHimself },
      { title: '欠款查询', icon: 'search', shown: lends },
      { title: '欠款审核', icon: 'passed', shown: lends },
    ],
    [
      { title: '工序包', icon: 'cluster-o', view: 'page/gxb', shown: isShown.processPackages },
      { ...photoOrders(), shown: serves },
      favourites,
      share,
      palette,
      history,
    ],
  ]
}

function memberGroups(): Row[][] {
  const hasAccount = !isVisitors({ quiet: true })
  return [
    [
      { ...level, shown: currentUser()?.attendIntegral ?? hasAccount },
      { ...contracts, shown: hasAccount && !isJMSUser() },
      { ...exchange, shown: !isCloseGoodsExchange && userHas('storeType', 'ZY') },
      {
        title: '签到记录',
        icon: 'calendar-o',
        view: 'page/personal/signInDay',
        shown: isShown.coins && hasAccount,
      },
    ],
    [
      favourites,
      { ...photoOrders(), shown: hasAccount },
      palette,
      { ...ownCode, title: '我的二维码', shown: isShown.ownCode && hasAccount },
      history,
    ],
    [share],
  ]
}

function managerGroups(rights: Rights): Row[][] {
  const art = artPaint(rights)
  const isOfSmallFirm = !userHas('fitCompayType', 'MONTHLY')
  const collectsPoints = currentUser()?.attendIntegral ?? isOfSmallFirm
  const seesCredit = isOfSmallFirm || buysForFirm()
  return [
    [
      art.orders,
      { ...art.work, shown: isShown.workOrders },
      art.signIns,
      { ...contracts, shown: isOfSmallFirm && !isJMSUser() },
    ],
    [
      { ...coupons, title: '我的产品券' },
      { title: '我的优惠券', icon: 'discount-o', view: 'page/personal/myCoupon', shown: isOfSmallFirm },
      {
        ...exchange,
        shown: !isCloseGoodsExchange && isOfSmallFirm && userHas('salesConsultStoreType', 'ZY'),
      },
      { ...points, shown: collectsPoints },
      { ...level, shown: collectsPoints },
      { title: '我的账户', icon: 'balance-o', view: 'page/wallet', shown: buysForFirm() },
      {
        title: '信用金记录',
        icon: 'cash-back-record-o',
        view: 'page/manager/backMoney',
        shown: seesCredit,
      },
      {
        title: '本期账单及还款',
        icon: 'bill-o',
        view: 'page/manager/billList',
        shown: isShown.bills && seesCredit,
      },
      {
        title: '查看历史账单',
        icon: 'balance-list-o',
        view: 'page/manager/billHistory',
        shown: isShown.bills && seesCredit,
      },
    ],
    [
      favourites,
      {
        title: '料单审核',
        icon: 'todo-list-o',
        count: pendingAudits.value,
        view: 'page/manager/listCheck',
        extrasobj: { waitCheck: pendingAudits.value || '' },
      },
      { title: '工人', icon: 'friends-o', view: 'page/manager/workerList' },
      photoOrders(),
    ],
    [palette, history, share],
  ]
}

const buysForFirm = () => userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')

function artCentreGroups(rights: Rights): Row[][] {
  const art = artPaint(rights)
  const { record } = rights
  const isDispatcher = userHas('positionType', 'JFZX_DDY')
  const isDirector = userHas('positionType', 'JFZX_ZJ')
  const isSupervisor = userHas('positionType', 'XMJL')
  const followsOrders = Boolean(record?.companyFlag && (record.showJmsData || record.showAppData))
  return [
    [
      businessCard(),
      { ...art.payments, shown: Boolean(record) && isDispatcher },
      { ...art.orders, shown: !record || isDispatcher || followsOrders },
      art.proofing,
      {
        ...art.repairs,
        shown: isDispatcher || (Boolean(record) && (followsOrders || !(isDirector || isSupervisor))),
      },
      { ...art.work, shown: !isDirector && !isDispatcher },
      art.schedule,
      art.signIns,
    ],
    [serviceAccount, share],
  ]
}
