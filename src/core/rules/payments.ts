import { ashcombeStores, atAshcombeStore, isAtStore, isOf, userHas } from '../user/company'
import { currentUser, is, isStoreStaff } from '../user'

// Ways to pay, and the accounts that they take the money from.

/** Sellers of direct stores can pay from a customer's advance receipts. */
export const paysFromReceipts = () => isStoreStaff() && userHas('storeType', 'ZY')

/** A decoration company's advance receipts pay only for its own orders. */
export const areReceiptsPersonal: boolean = true

/** Whether debts of product coupons can be paid from a credit limit. */
export const paysDebtsFromLimit = () => atAshcombeStore()

/** Whether the pre-deposits of store and seller are closed: no payment, no top-up, no refund. */
export const areDepositsClosed = () => isStoreStaff() && atAshcombeStore()

/** Whether the store's pre-deposit can be used at present. */
export function isStoreDepositOpen() {
  const isSuspended =
    // A store in Zhengzhou.
    (is('seller') && isAtStore(71)) || (isStoreStaff() && isOf('guizhou') && !userHas('storeType', 'ZY'))
  return !isSuspended
}

/** Whether deposits pay orders of goods; goods of a contract they always do. */
export const takesDeposits = () => !isOf('chengduDecoration')

/** Whether customers top up the seller's pre-deposit by scanning a code, and can have such money back. */
export const hasTopUpCodes = () =>
  isStoreStaff() &&
  userHas('storeType', 'ZY') &&
  // Guizhou, Shaanxi and Chongqing.
  ['贵州分公司', '陕西分公司', '重庆分公司'].includes(currentUser()?.structureName ?? '')

/** Those who buy for a firm have a price of their own in the Chengdu home-decoration unit. */
export const paysFirmsPrice = () =>
  isOf('chengduDecoration') && is('projectManager') && userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')

/** In that unit nobody else has to do with the money of customers and firms. */
export const isMoneyHidden = () => isOf('chengduDecoration') && !paysFirmsPrice()

/** Orders of goods, arrears, the bill of a franchise store, sample boards, art-paint orders. */
export type PaySheet = 'order' | 'arrears' | 'bill' | 'proofing' | 'artPaint'

/**
 * The ways of paying that the user's company and store leave open on a pay sheet. Which of them suit the role and the
 * order is up to the sheet. `coupons`: the order buys product coupons.
 */
export function payChoices(sheet: PaySheet, { coupons = false } = {}) {
  const isDirect = paysFromReceipts()
  const onlyReceipts = coupons && isStoreStaff() && isOf('ashcombe') && isAtStore(69, 510)
  const closesOnline = isDirect && isAtStore(...ashcombeStores) && sheet !== 'bill' && sheet !== 'artPaint'
  const closesFunds = isDirect && sheet === 'proofing'
  const closesDeposits = closesFunds || (areDepositsClosed() && sheet !== 'artPaint')
  const closesFriend = isDirect && sheet === 'arrears'
  return {
    /** 支付宝、微信 */
    online: !onlyReceipts && !closesOnline,
    /** 好友代付 */
    friend:
      !onlyReceipts &&
      !closesFriend &&
      isOf('chengduDecoration', 'ashcombe', 'quendry', 'norwellDelivery', 'guizhou'),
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
