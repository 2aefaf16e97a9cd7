import { actualCouponDiscount } from '@/checkout/coupons'
import type { CashCoupon, Coins } from '@/checkout/order-draft'
import { recordsWithId, parseNumber } from '@/core/server/answers'
import type { ArtPaintPayment } from '@/core/trade/constants'
import { minus, sum, type Amount } from '@/core/texts/format'
import { isLaterPayment, type Billing, type PaymentStep } from './step'

// Calculates what one payment of an art-paint order costs. All amounts are in yuan.

/** Returns the coupons that the order already uses, then the others that it could use. Each coupon appears once. */
export function offeredCoupons({ settlement }: PaymentStep) {
  const { chooseCashCouponList = [], cashCouponList = [] } = settlement
  const all = recordsWithId([...chooseCashCouponList, ...cashCouponList], 'id')
  return all.filter(({ id }, index) => all.findIndex(coupon => coupon.id === id) === index)
}

export const couponsWithIds = (step: PaymentStep, ids = step.coupons.chosen) =>
  ids.flatMap(id => offeredCoupons(step).find(coupon => coupon.id === id) ?? [])

/** Returns whether the coupon only pays for top-ups (补差) of small walls. It takes nothing off the price. */
const isTopUpCoupon = ({ typeValue }: CashCoupon) => typeValue === 'BUCHA'
const totalDenomination = (coupons: CashCoupon[]) => sum(coupons.map(({ denomination }) => denomination))

/**
 * Returns what the server has calculated for the chosen coupons: the discount, the top-up for small walls (补差) and the
 * minimum payments.
 * Only franchise stores have `dealer`. `dealer.least` is the minimum that the store must pay. It is missing if the
 * server doesn't name it.
 */
export function couponDependentAmounts(step: PaymentStep) {
  const { kind, settlement, coupons } = step
  const { orderBillingDetails: bill = {}, chooseCashCouponList: used = [] } = settlement
  const { counted } = coupons
  const dealerOf = (least: Amount) =>
    'jxMinPayMoney' in settlement ? { least: String(least ?? '') || undefined } : undefined
  if (!counted) {
    const discount = used.length
      ? totalDenomination(used.filter(coupon => !isTopUpCoupon(coupon)))
      : sum([bill.cashCouponDiscount])
    const { buchaMoney, firstOrderPayTotalMoney: leastTotal, jxMinPayMoney } = settlement
    return { discount, topUp: sum([buchaMoney]), leastTotal, dealer: dealerOf(jxMinPayMoney) }
  }
  const topUp = sum([counted.buchaMoney])
  const change = minus(topUp, totalDenomination(used.filter(isTopUpCoupon)))
  const own = kind === 'first' ? counted : {}
  return {
    discount: actualCouponDiscount(counted.couponDiscount, couponsWithIds(step), sum([bill.freight])),
    topUp,
    leastTotal: parseNumber(own.firstOrderPayTotalMoney) ?? settlement.firstOrderPayTotalMoney,
    dealer: dealerOf(parseNumber(own.jxMinPayMoney) ?? sum([settlement.jxMinPayMoney, change]).toFixed(2)),
  }
}

/** Returns the customer's loyalty coins, and how much they can take off. */
export function usableCoins({ settlement, coupons }: PaymentStep): Coins | undefined {
  const { quencoinQuantity: quantity, quencoinCashDiscount: rebate } = settlement.orderBillingDetails ?? {}
  const coins = rebate ? { quantity, rebate } : settlement.quenCoin
  return coins && { ...coins, rebate: coupons.counted?.quencoin?.rebate ?? coins.rebate }
}

export const paidAmount = (step: PaymentStep, kind: ArtPaintPayment) =>
  sum(
    (step.settlement.artLacquerOrderInfoDOList ?? []).map(paid =>
      paid.fwPayType === kind ? paid.orderMoney : 0,
    ),
  )

/** Returns the deposits that the customer has already paid for an intent order. Empty for all other orders. */
export const intentDeposits = ({ extras: { orderInfo } }: PaymentStep) =>
  (orderInfo?.fwOrderPayInfoVOList ?? []).flatMap(({ fwPayType, orderMoney }) =>
    fwPayType === 'DEPOSIT_ORDER' && orderMoney ? orderMoney : [],
  )

/** Returns the price of an order's goods. Added working steps (加工序) are included, omitted ones (减工序) deducted. */
export const goodsTotal = ({ totalGoodsPrice, addProcedure, subtractProcedure }: Billing) =>
  minus(sum([totalGoodsPrice, addProcedure]), subtractProcedure)

export interface DueAmounts {
  /** The amount shown as 订单金额小计: the price of the order, or what is still unpaid at the last payment. */
  subtotal: number
  /** The amount to pay now. Negative if the customer gets money back. */
  amount: number
  /** The minimum, if the user chooses the amount. */
  least: number
  /** The maximum. Missing if there is none. */
  most?: number
  canChooseAmount?: boolean
  /** The customer has already paid more than the order costs. The last payment settles the difference. */
  waitsForTail?: boolean
}

export const dueAmounts = (step: PaymentStep): DueAmounts =>
  step.kind === 'first'
    ? dueFirstPayment(step)
    : step.kind === 'tail'
      ? dueLastPayment(step)
      : dueDeposit(step)

function dueDeposit(step: PaymentStep): DueAmounts {
  const { totalOrderAmount, depositOrderLeast, depositOrderMost } = step.settlement
  return {
    subtotal: minus(totalOrderAmount, sum(intentDeposits(step))),
    amount: sum([step.deposit]),
    least: sum([depositOrderLeast]) || 600,
    most: sum([depositOrderMost]) || undefined,
    canChooseAmount: true,
  }
}

/** Returns the price of the whole order, before coupons and earlier payments are deducted. */
function orderTotal(step: PaymentStep) {
  const { orderBillingDetails: bill = {} } = step.settlement
  const { surcharge, memberDiscount, promotionDiscount, upstairsFee, freight, totalActualPriceDiscount } =
    bill
  const added: Amount[] = [
    surcharge,
    goodsTotal(bill),
    upstairsFee,
    freight,
    couponDependentAmounts(step).topUp,
  ]
  return minus(sum(added), sum([memberDiscount, promotionDiscount, totalActualPriceDiscount]))
}

/** Returns what is still unpaid after all discounts and after the payments of these kinds. */
function unpaidAmount(step: PaymentStep, paid: ArtPaintPayment[]) {
  const { productCouponDiscount } = step.settlement.orderBillingDetails ?? {}
  const coins = step.usesCoins ? usableCoins(step)?.rebate : 0
  const takenOff = [couponDependentAmounts(step).discount, productCouponDiscount, coins]
  return minus(orderTotal(step), sum([...takenOff, ...paid.map(kind => paidAmount(step, kind))]))
}

/** Returns what is due at the first payment. The user may leave a part of the price to the last payment. */
function dueFirstPayment(step: PaymentStep): DueAmounts {
  const { discount, leastTotal } = couponDependentAmounts(step)
  const subtotal = Math.max(0, minus(orderTotal(step), discount))
  const open = Math.max(0, minus(leastTotal, paidAmount(step, 'DEPOSIT_ORDER')))
  const least = subtotal > open ? open : 0
  const most = unpaidAmount(step, ['DEPOSIT_ORDER'])
  if (most < 0) return { subtotal, amount: 0, least, most, waitsForTail: true }
  const canChooseAmount = subtotal > open && most > open
  const whole = canChooseAmount ? step.payment : most
  return { subtotal, amount: minus(whole, step.cashRebate), least, most, canChooseAmount }
}

function dueLastPayment(step: PaymentStep): DueAmounts {
  const amount = unpaidAmount(step, ['DEPOSIT_ORDER', 'FIRST_ORDER', 'REPLENISHMENT_ORDER'])
  return { subtotal: amount, amount, least: amount, most: amount }
}

/** Only the last payment gives money back. */
export const isRefundDue = (step: PaymentStep) => step.kind === 'tail' && dueAmounts(step).amount < 0

/** Returns the amount from which the server calculates coupon discounts. It is 0 for a new order. */
export const couponBaseAmount = (step: PaymentStep) =>
  isLaterPayment(step)
    ? sum([goodsTotal(step.settlement.orderBillingDetails ?? {}), couponDependentAmounts(step).topUp])
    : 0
