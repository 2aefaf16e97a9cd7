import { minus, roundTo, sum, times, type Amount } from '@/core/texts/format'
import { isShown } from '@/core/app/hidden'
import { areDepositsClosed, isStoreDepositOpen, takesDeposits, userHas } from '@/core/rules'
import { is, isStoreStaff } from '@/core/user'
import { discountOf } from './coupons'
import {
  buysCoupons,
  chosenCoupons,
  isCorvaleStore,
  isSelfTake,
  onlySubmits,
  type AmountField,
  type BalanceField,
  type FreightLine,
  type OrderDraft,
} from './order-draft'

// What an order costs, and what pays for it.

export interface Balance {
  field: BalanceField
  label: string
  balance: number
  /** The most of it that may pay this order; 0 when nothing can be typed. */
  max: number
  /** It can't be used for the time being. */
  isSuspended?: boolean
}

/** The balances that can pay a part of the order, in the order of the bill. */
export function balancesOf(draft: OrderDraft): Balance[] {
  const { order, extras } = draft
  if (isSelfTake(draft) || onlySubmits()) return []
  const ofSmallFirm =
    (is('seller') && extras.customerType === 'COMPANY') ||
    (is('projectManager') && userHas('fitCompayType', 'CASH'))
  const isClosed =
    !(draft.kind.alwaysTakesDeposits || takesDeposits()) ||
    areDepositsClosed() ||
    (!is('member') && isCorvaleStore(draft))
  const balance = (field: BalanceField, label: string, amount = 0, most = amount): Balance => ({
    field,
    label,
    balance: amount,
    max: Math.max(0, Math.min(amount, most)),
  })

  const balances: Balance[] = []
  // Who has no such account gets no row for it.
  if (order.storeCreditMoney !== undefined)
    balances.push(balance('creditFund', '信用金', order.storeCreditMoney))
  if (ofSmallFirm && !buysCoupons(draft))
    balances.push(balance('rebate', '现金返利', order.storeSubvention, order.maxSubvention ?? 0))
  if (order.creditMoney !== undefined && !buysCoupons(draft))
    balances.push(balance('creditLimit', '信用额度', order.creditMoney))
  if (!isClosed) {
    const isSuspended = !is('member') && !isStoreDepositOpen()
    const amount = is('member') ? order.preDeposit : order.storePreDeposit
    balances.push({ ...balance('preDeposit', '预存款', amount, isSuspended ? 0 : amount), isSuspended })
  }
  return balances
}

/** Whether the user sees his coins, also those that take nothing off this order. */
export const offersCoins = (draft: OrderDraft) =>
  !buysCoupons(draft) &&
  !isSelfTake(draft) &&
  Number(draft.coins.quantity) > 0 &&
  Number(draft.coins.rebate ?? 0) >= 0

/** For auxiliary materials, other freight and mixed colours. */
export const highestFee = 200

export const offersOtherFee = (draft: OrderDraft) => areDepositsClosed() && !buysCoupons(draft)

/** Store staff have the driver collect money, where he brings the goods home. */
export const offersCollection = ({ delivery }: OrderDraft) =>
  isStoreStaff() && delivery.way === 'HOUSE_DELIVERY'

export const offersTaxRate = (draft: OrderDraft) => isShown.taxRate && !isSelfTake(draft)

// A franchise store takes the money for what is collected there: nothing paid in before counts.

export const usedReceipt = (draft: OrderDraft) => (isSelfTake(draft) ? undefined : draft.receipt)

export const usesPromotionMoney = (draft: OrderDraft) =>
  Boolean(draft.extras.isUseProMoney) && !isSelfTake(draft)

/** Coins that take nothing off stay with their owner. */
export const canUseCoins = (draft: OrderDraft) => offersCoins(draft) && Number(draft.coins.rebate) > 0
export const usesCoins = (draft: OrderDraft) => draft.coins.isUsed && canUseCoins(draft)

/** The amounts that the user has typed. What the screen does not show any more counts nothing. */
export function amountsOf(draft: OrderDraft): Record<AmountField, number> {
  const usable = balancesOf(draft).flatMap(({ field, max }) => (max > 0 ? field : []))
  const typed = (field: AmountField, isShown: boolean) => (isShown ? Number(draft.amounts[field]) || 0 : 0)
  const used = (field: BalanceField) => typed(field, usable.includes(field))
  return {
    creditFund: used('creditFund'),
    rebate: used('rebate'),
    creditLimit: used('creditLimit'),
    preDeposit: used('preDeposit'),
    collection: typed('collection', offersCollection(draft)),
    otherFee: typed('otherFee', offersOtherFee(draft)),
    taxRate: typed('taxRate', offersTaxRate(draft)),
  }
}

/** What was given away or paid before, for those who see it. */
export const seesCouponDiscount = (draft: OrderDraft) =>
  !buysCoupons(draft) && (is('seller', 'member') || userHas('fitCompayType', 'CASH'))

/** What a pre-deposit promotion pays: no more than the order costs, and what was given to the customer last. */
function promotionOf(draft: OrderDraft, cost: number) {
  if (!usesPromotionMoney(draft)) return { cusUnCashPreDeposit: 0, cusDonationPreDeposit: 0 }
  const { cusUnCashPreDeposit: paidIn = 0, cusDonationPreDeposit: given = 0 } = draft.order
  const own = Math.min(paidIn, cost)
  return { cusUnCashPreDeposit: own, cusDonationPreDeposit: Math.min(given, minus(cost, own)) }
}

/** The whole bill. */
export function totalsOf(draft: OrderDraft) {
  const { order, delivery, coupons, coins, kind } = draft
  const { otherFee, taxRate, creditFund, rebate, creditLimit, preDeposit } = amountsOf(draft)

  const freight = buysCoupons(draft) ? (order.freight ?? 0) : freightOf(delivery.freight)
  const bill = {
    goods: order.totalPrice ?? 0,
    memberDiscount: order.memberDiscount ?? 0,
    orderDiscount: sum([order.orderDiscount, delivery.discount]),
    freight,
    couponDiscount: discountOf(coupons.discount, chosenCoupons(draft), freight),
    couponDeposit: coupons.deposit,
    productCouponDiscount: seesCouponDiscount(draft) ? (order.proCouponDiscount ?? 0) : 0,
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
  /** Typed by the user. */
  const balances = sum([creditFund, rebate, creditLimit, preDeposit])
  const promotion = promotionOf(draft, Math.max(0, subtotal))
  const promotionMoney = Math.max(0, sum(Object.values(promotion)))
  const beforeReceipt = minus(subtotal, sum([balances, promotionMoney]))
  const receipt = sum([usedReceipt(draft)?.payAmount])
  const left = minus(beforeReceipt, receipt)
  const tax = roundTo(times(Math.max(0, minus(left, bill.freight)), times(taxRate, 0.01)))
  return {
    ...bill,
    /** What the order costs. */
    subtotal: Math.max(0, subtotal),
    /** What the customer gets back. */
    refund: kind.bringsRefund ? Math.max(0, -subtotal) : 0,
    fromContract,
    balances,
    promotion,
    promotionMoney,
    /** The order takes no more of a receipt than it costs. */
    fromReceipt: Math.max(0, Math.min(receipt, beforeReceipt)),
    tax,
    /** What is left to pay; below 0 when the user adds more to the contract's money than it leaves. */
    payable: minus(Math.max(0, sum([left, tax])), fromContract),
  }
}

export const freightOf = (lines: FreightLine[]) => sum(lines.map(({ changeAmount }) => changeAmount))
