import { ashcombeStores, isAtAshcombeStore, isAtStore, userBelongsTo, userHas } from '../user/company'
import { currentUser, is, isStoreStaff } from '../user'

// The ways to pay, and the accounts from which the money comes.

export const canPayFromAdvanceReceipts = () => isStoreStaff() && userHas('storeType', 'ZY')

/** Whether the advance receipts of a decoration company pay only for its own orders. */
export const areAdvanceReceiptsForOwnOrders: boolean = true

/** Tells whether debts, such as those for product coupons, can be paid from a credit limit. */
export const canPayDebtsOnCredit = () => isAtAshcombeStore()

/** Tells whether the pre-deposits of the store and the seller are closed, for payments, top-ups and refunds. */
export const areStoreAndSellerDepositsClosed = () => isStoreStaff() && isAtAshcombeStore()

export function canPayFromStorePreDeposit() {
  const isSuspended =
    // A store in Zhengzhou.
    (is('seller') && isAtStore(71)) ||
    (isStoreStaff() && userBelongsTo('guizhou') && !userHas('storeType', 'ZY'))
  return !isSuspended
}

/** Tells whether pre-deposits can pay for orders of goods. Goods of a contract can always be paid from them. */
export const canPayFromPreDeposits = () => !userBelongsTo('chengduDecoration')

/** Tells whether customers can top up the seller's pre-deposit by scanning a code, and get this money back. */
export const hasPreDepositTopUpCodes = () =>
  isStoreStaff() &&
  userHas('storeType', 'ZY') &&
  // Guizhou, Shaanxi and Chongqing.
  ['贵州分公司', '陕西分公司', '重庆分公司'].includes(currentUser()?.structureName ?? '')

/**
 * Tells whether the user can have a price of their own, because they buy for a decoration company in the Chengdu
 * home-decoration unit.
 */
export const canHaveOwnPrice = () =>
  userBelongsTo('chengduDecoration') &&
  is('projectManager') &&
  userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')

/**
 * Tells whether the money of customers and decoration companies is hidden. In the Chengdu home-decoration unit, only
 * those who buy for a company see it.
 */
export const isCustomerMoneyHidden = () => userBelongsTo('chengduDecoration') && !canHaveOwnPrice()

/** The screens on which users pay. "bill" is the bill of a franchise store, "proofing" is for sample boards. */
export type PaySheet = 'order' | 'arrears' | 'bill' | 'proofing' | 'artPaint'

/**
 * Returns which ways to pay the user's company and store allow on a screen. The screen itself leaves out those that
 * don't suit the user's role and the order. `coupons`: the order buys product coupons.
 */
export function allowedPayWays(sheet: PaySheet, { coupons = false } = {}) {
  const isDirect = canPayFromAdvanceReceipts()
  const onlyReceipts = coupons && isStoreStaff() && userBelongsTo('ashcombe') && isAtStore(69, 510)
  const closesOnline = isDirect && isAtStore(...ashcombeStores) && sheet !== 'bill' && sheet !== 'artPaint'
  const closesFunds = isDirect && sheet === 'proofing'
  const closesDeposits = closesFunds || (areStoreAndSellerDepositsClosed() && sheet !== 'artPaint')
  const closesFriend = isDirect && sheet === 'arrears'
  return {
    /** 支付宝、微信 */
    online: !onlyReceipts && !closesOnline,
    /** 好友代付 */
    friend:
      !onlyReceipts &&
      !closesFriend &&
      userBelongsTo('chengduDecoration', 'ashcombe', 'quendry', 'norwellDelivery', 'guizhou'),
    /** 预收款 */
    advanceReceipts: isDirect,
    /** 信用金 */
    creditFund: !onlyReceipts && !closesFunds,
    /** 门店预存款 */
    storeDeposit: !onlyReceipts && !closesDeposits && (sheet === 'proofing' || canPayFromStorePreDeposit()),
    /** 客户经理预存款 */
    sellerDeposit: !onlyReceipts && !closesDeposits,
    /** 客户预存款 */
    customerDeposit: !onlyReceipts,
  }
}
