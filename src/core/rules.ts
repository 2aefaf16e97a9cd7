import { confirm } from '@/platform/dialogs'
import {
  ashcombeStores,
  atAshcombeStore,
  isFranchiseStaff,
  isOfHomeDecoration,
  isOfWestvale,
  keepsStoreBooks,
  leadsFranchiseStore,
  userHas,
} from './company'
import { currentUser, is, isSeller } from './user'

export * from './company'

// What the signed-in user may see and do. The company opens its features branch by branch and store by store, so most
// rules name company codes and store ids. Without a signed-in user every rule answers no.

// Customers

/** Bosses of franchise stores who see the orders and members of the whole store. */
export const seesWholeStore = () => isSeller() && leadsFranchiseStore() && userHas('number', 'NWC001')

/** A customer without an account of his own confirms changes by SMS code. */
export const confirmsByCode = (customer?: { acctId?: number | string }) =>
  Boolean(customer && !customer.acctId)

/** Whether store staff need a customer's code to use his coupons. */
export function needsWarrantCode() {
  if (!isSeller()) return false
  if (userHas('number', 'PCC001')) return !userHas('storeId', 69, 510)
  return userHas('number', 'ASC001') || (userHas('number', 'QDRC01') && userHas('storeId', 14198))
}

/** Points are open to everybody who has signed in. */
export const hasPoints = () => currentUser() !== undefined

// Orders

export const offersStoreDelivery = () => isSeller() && atAshcombeStore(510)

/** Whether the seller may change the price of paint. */
export const mayChangePaintPrice = () =>
  isSeller() && (userHas('number', 'WVSYB001', 'NWC001') || atAshcombeStore(69))

/** Whether the seller may change the price of levelling goods and auxiliary materials. */
export const mayChangeOtherPrices = () => isSeller() && atAshcombeStore() && !userHas('storeId', 14499)

/** Whether a store must have the goods before an order can be collected or delivered there. */
export const checksStoreStock = () =>
  userHas('storeType', 'ZY') || (isFranchiseStaff() && keepsStoreBooks() && !userHas('number', 'PCC001'))

export const takesSubsidies = () => userHas('storeId', ...ashcombeStores)

/** "yes": choose first; "no": submit without; dismissed: neither, the user stays where he is. */
export const askWhetherToChoose = (caption: string) =>
  confirm(`您还没有选择【${caption}】，是否继续提交？`, { yes: '去选择', no: '继续提交' })

// Art-paint orders

/** Whether the boss of a franchise store pays its art-paint orders. */
export function bossPayRights() {
  const isFranchise = isFranchiseStaff()
  return {
    isOpenAuth: isFranchise && userHas('number', 'PCC001', 'ZZC001', 'SCJCGYW', 'GZC001', 'ZUR001'),
    isBossPay: isFranchise && userHas('number', 'PCC001', 'ZZC001', 'SCJCGYW'),
    isBoss: isFranchise && userHas('sellerType', 'SUPERVISOR'),
  }
}

/** Whether payments of art-paint orders can be left to finance. */
export const canLeaveToFinance = () =>
  userHas('number', 'ASC001', 'ZZC001', 'ZUR001', 'GZC001', 'CQC001') ||
  isOfWestvale() ||
  isOfHomeDecoration() ||
  bossPayRights().isOpenAuth

/** Dispatchers who may pay as an order's creator does. */
export const isPayingDispatcher = () => userHas('positionType', 'JFZX_DDY') && userHas('number', 'ZZC001')

/** Whether an order names a service manager. */
export const needsServiceManager = () => isOfWestvale(1) || userHas('number', 'ZZC001')

export const paysFromFirmsCredit = (customerType?: string) =>
  userHas('number', 'ZZC001') && (customerType === 'COMPANY-DZ' || customerType === 'DZ')

// Payment

/** Sellers of direct stores can pay from a customer's advance receipts. */
export const paysFromReceipts = () => isSeller() && userHas('storeType', 'ZY')

/** A decoration company's advance receipts pay only for its own orders. */
export const areReceiptsPersonal: boolean = true

/** Whether debts of product coupons can be paid from a credit limit. */
export const paysDebtsFromLimit = () => atAshcombeStore()

/** Whether the pre-deposits of store and seller are closed: no payment, no top-up, no refund. */
export const areDepositsClosed = () => isSeller() && atAshcombeStore()

/** Whether the store's pre-deposit can be used at present. */
export function isStoreDepositOpen() {
  const isSuspended =
    (is('seller') && userHas('storeId', 71)) ||
    (isSeller() && userHas('number', 'GZC001') && !userHas('storeType', 'ZY'))
  return !isSuspended
}

/** Orders of goods, arrears, the bill of a franchise store, sample boards, art-paint orders. */
export type PaySheet = 'order' | 'arrears' | 'bill' | 'proofing' | 'artPaint'

/**
 * The ways of paying that the user's company and store leave open on a pay sheet. Which of them suit the role and the
 * order is up to the sheet. `coupons`: the order buys product coupons.
 */
export function payChoices(sheet: PaySheet, { coupons = false } = {}) {
  const isDirect = paysFromReceipts()
  const onlyReceipts = coupons && isSeller() && userHas('number', 'ASC001') && userHas('storeId', 69, 510)
  const closesOnline =
    isDirect && userHas('storeId', ...ashcombeStores) && sheet !== 'bill' && sheet !== 'artPaint'
  const closesFunds = isDirect && sheet === 'proofing'
  const closesDeposits = closesFunds || (areDepositsClosed() && sheet !== 'artPaint')
  const closesFriend = isDirect && sheet === 'arrears'
  return {
    /** 支付宝、微信 */
    online: !onlyReceipts && !closesOnline,
    /** 好友代付 */
    friend:
      !onlyReceipts && !closesFriend && userHas('number', 'ZOD001', 'ASC001', 'QDRC01', 'NWPSC001', 'GZC001'),
    /** 预收款 */
    advanceReceipts: isDirect,
    /** 信用金 */
    creditFund: !onlyReceipts && !closesFunds,
    /** 门店预存款 */
    storeDeposit: !onlyReceipts && !closesDeposits && (sheet === 'proofing' || isStoreDepositOpen()),
    /** 客户经理预存款 */
    sellerDeposit: !onlyReceipts && !closesDeposits,
    /** 客户预存款 */
    customerDeposit: !onlyReceipts,
  }
}

// Performance

/** The performance screen's button to its assessment version. */
export const showsAssessment: boolean = false
