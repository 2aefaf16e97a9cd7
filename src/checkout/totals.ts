import { minus, roundTo, sum, times, type Amount } from '@/core/texts/format'
import { isShown } from '@/core/app/hidden'
import {
  areStoreAndSellerDepositsClosed,
  canPayFromStorePreDeposit,
  canPayFromPreDeposits,
  userHas,
} from '@/core/rules'
import { is, isStoreStaff } from '@/core/user'
import { actualCouponDiscount } from './coupons'
import {
  isProductCouponOrder,
  chosenCashCoupons,
  hasCorvaleRules,
  isFranchisePickup,
  mayOrderButNotPay,
  type AmountKey,
  type BalanceKey,
  type FreightLine,
  type CheckoutDraft,
} from './order-draft'

// Calculates the price of an order, and what balances, receipts and promotions pay for it.

export interface OfferedBalance {
  field: BalanceKey
  label: string
  balance: number
  /** The most that this balance may pay of the order. 0 if the user can't type an amount. */
  max: number
  isSuspended?: boolean
}

/** Returns the balances that can pay a part of the order, in the sequence of the bill. */
export function offeredBalances(draft: CheckoutDraft): OfferedBalance[] {
  const { order, extras } = draft
  if (isFranchisePickup(draft) || mayOrderButNotPay()) return []
  const ofSmallFirm =
    (is('seller') && extras.customerType === 'COMPANY') ||
    (is('projectManager') && userHas('fitCompayType', 'CASH'))
  const isClosed =
    !(draft.kind.alwaysTakesDeposits || canPayFromPreDeposits()) ||
    areStoreAndSellerDepositsClosed() ||
    (!is('member') && hasCorvaleRules(draft))
  const balance = (field: BalanceKey, label: string, amount = 0, most = amount): OfferedBalance => ({
    field,
    label,
    balance: amount,
    max: Math.max(0, Math.min(amount, most)),
  })

  const balances: OfferedBalance[] = []
  // A balance is missing if the customer has no such account. The bill then has no row for it.
  if (order.storeCreditMoney !== undefined)
    balances.push(balance('creditFund', '信用金', order.storeCreditMoney))
  if (ofSmallFirm && !isProductCouponOrder(draft))
    balances.push(balance('rebate', '现金返利', order.storeSubvention, order.maxSubvention ?? 0))
  if (order.creditMoney !== undefined && !isProductCouponOrder(draft))
    balances.push(balance('creditLimit', '信用额度', order.creditMoney))
  if (!isClosed) {
    const isSuspended = !is('member') && !canPayFromStorePreDeposit()
    const amount = is('member') ? order.preDeposit : order.storePreDeposit
    balances.push({ ...balance('preDeposit', '预存款', amount, isSuspended ? 0 : amount), isSuspended })
  }
  return balances
}

/** Returns whether the user sees the loyalty coins, even if they take nothing off this order. */
export const offersCoins = (draft: CheckoutDraft) =>
  !isProductCouponOrder(draft) &&
  !isFranchisePickup(draft) &&
  Number(draft.coins.quantity) > 0 &&
  Number(draft.coins.rebate ?? 0) >= 0

/** The highest total fee for auxiliary materials, other freight and mixed colours, in yuan. */
export const highestOtherFee = 200

export const offersOtherFee = (draft: CheckoutDraft) =>
  areStoreAndSellerDepositsClosed() && !isProductCouponOrder(draft)

/**
 * Returns whether staff can have a driver collect money. Drivers only do this when they deliver to the customer's home.
 */
export const canDriverCollectMoney = ({ delivery }: CheckoutDraft) =>
  isStoreStaff() && delivery.way === 'HOUSE_DELIVERY'

export const offersTaxRate = (draft: CheckoutDraft) => isShown.taxRate && !isFranchisePickup(draft)

/**
 * Returns the receipt that pays the order, if any. If the customer collects the goods at a franchise store, the store
 * takes the money itself.
 */
export const payingReceipt = (draft: CheckoutDraft) => (isFranchisePickup(draft) ? undefined : draft.receipt)

/**
 * Returns whether a pre-deposit promotion pays for the order. If the customer collects the goods at a franchise store,
 * the store takes the money itself.
 */
export const usesPreDepositPromotion = (draft: CheckoutDraft) =>
  Boolean(draft.extras.isUseProMoney) && !isFranchisePickup(draft)

/** Returns whether the loyalty coins take anything off. Otherwise the customer keeps them. */
export const canUseCoins = (draft: CheckoutDraft) => offersCoins(draft) && Number(draft.coins.rebate) > 0
export const usesCoins = (draft: CheckoutDraft) => draft.coins.isUsed && canUseCoins(draft)

/** Returns the amounts that the user has typed. A hidden field counts as 0. */
export function typedAmounts(draft: CheckoutDraft): Record<AmountKey, number> {
  const usable = offeredBalances(draft).flatMap(({ field, max }) => (max > 0 ? field : []))
  const typed = (field: AmountKey, isShown: boolean) => (isShown ? Number(draft.amounts[field]) || 0 : 0)
  const used = (field: BalanceKey) => typed(field, usable.includes(field))
  return {
    creditFund: used('creditFund'),
    rebate: used('rebate'),
    creditLimit: used('creditLimit'),
    preDeposit: used('preDeposit'),
    collection: typed('collection', canDriverCollectMoney(draft)),
    otherFee: typed('otherFee', offersOtherFee(draft)),
    taxRate: typed('taxRate', offersTaxRate(draft)),
  }
}

export const showsProductCouponDiscount = (draft: CheckoutDraft) =>
  !isProductCouponOrder(draft) && (is('seller', 'member') || userHas('fitCompayType', 'CASH'))

/**
 * Returns what a pre-deposit promotion pays, at most the price of the order. The customer's own money pays
 * first, then the money added by the company.
 */
function promotionPayment(draft: CheckoutDraft, cost: number) {
  if (!usesPreDepositPromotion(draft)) return { cusUnCashPreDeposit: 0, cusDonationPreDeposit: 0 }
  const { cusUnCashPreDeposit: paidIn = 0, cusDonationPreDeposit: given = 0 } = draft.order
  const own = Math.min(paidIn, cost)
  return { cusUnCashPreDeposit: own, cusDonationPreDeposit: Math.min(given, minus(cost, own)) }
}

/** Returns the whole bill: the price of the order, what pays for it, and the amount still to pay. */
export function checkoutTotals(draft: CheckoutDraft) {
  const { order, delivery, coupons, coins, kind } = draft
  const { otherFee, taxRate, creditFund, rebate, creditLimit, preDeposit } = typedAmounts(draft)

  const freight = isProductCouponOrder(draft) ? (order.freight ?? 0) : freightTotal(delivery.freight)
  const bill = {
    goods: order.totalPrice ?? 0,
    memberDiscount: order.memberDiscount ?? 0,
    orderDiscount: sum([order.orderDiscount, delivery.discount]),
    freight,
    couponDiscount: actualCouponDiscount(coupons.discount, chosenCashCoupons(draft), freight),
    couponDeposit: coupons.deposit,
    productCouponDiscount: showsProductCouponDiscount(draft) ? (order.proCouponDiscount ?? 0) : 0,
    coins: usesCoins(draft) ? (coins.rebate ?? 0) : 0,
    otherFee,
    upstairsFee: kind.chargesUpstairs ? (order.upstairsFee ?? 0) : 0,
  }
  const off: Amount[] = [
    bill.memberDiscount,
    bill.orderDiscount,
    bill.couponDiscount,
    bill.couponDeposit,
    bill.productCouponDiscount,
    bill.coins,
  ]
  const subtotal = minus(sum([bill.goods, bill.freight, otherFee, bill.upstairsFee]), sum(off))

  const fromContract = kind.usesContractMoney ? Math.max(0, Math.min(order.contractPrice ?? 0, subtotal)) : 0
  const balances = sum([creditFund, rebate, creditLimit, preDeposit])
  const promotion = promotionPayment(draft, Math.max(0, subtotal))
  const promotionMoney = Math.max(0, sum(Object.values(promotion)))
  const beforeReceipt = minus(subtotal, sum([balances, promotionMoney]))
  const receipt = sum([payingReceipt(draft)?.payAmount])
  const left = minus(beforeReceipt, receipt)
  const tax = roundTo(times(Math.max(0, minus(left, bill.freight)), times(taxRate, 0.01)))
  return {
    ...bill,
    /** The price of the order before any payment. */
    subtotal: Math.max(0, subtotal),
    refund: kind.bringsRefund ? Math.max(0, -subtotal) : 0,
    fromContract,
    balances,
    promotion,
    promotionMoney,
    /** What the receipt pays: at most what the order still costs. */
    fromReceipt: Math.max(0, Math.min(receipt, beforeReceipt)),
    tax,
    /** The amount still to pay. Negative if typed balances and the contract's money together exceed the price. */
    payable: minus(Math.max(0, sum([left, tax])), fromContract),
  }
}

export const freightTotal = (lines: FreightLine[]) => sum(lines.map(({ changeAmount }) => changeAmount))
