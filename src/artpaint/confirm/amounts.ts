import { discountOf } from '@/checkout/coupons'
import type { CashCoupon, Coins } from '@/checkout/order-draft'
import { namedIn, numberIn } from '@/core/server/answers'
import type { ArtPaintPayment } from '@/core/trade/constants'
import { minus, sum, type Amount } from '@/core/texts/format'
import { isLater, type Billing, type Step } from './step'

// What a step costs, and what of it is due now. All amounts are in yuan.

/** The coupons that the order could use, each once, those that it uses already first. */
export function offeredCoupons({ settlement }: Step) {
  const { chooseCashCouponList = [], cashCouponList = [] } = settlement
  const all = namedIn([...chooseCashCouponList, ...cashCouponList], 'id')
  return all.filter(({ id }, index) => all.findIndex(coupon => coupon.id === id) === index)
}

export const chosenCoupons = (step: Step, ids = step.coupons.chosen) =>
  ids.flatMap(id => offeredCoupons(step).find(coupon => coupon.id === id) ?? [])

/** A coupon that pays for what small areas are brought up by. It takes nothing off. */
const isTopUpCoupon = ({ typeValue }: CashCoupon) => typeValue === 'BUCHA'
const worth = (coupons: CashCoupon[]) => sum(coupons.map(({ denomination }) => denomination))

/**
 * What the coupons take off, and what they change beside it: the server has counted it, or brought it along. `dealer` is
 * there where a dealer pays prices of his own; the server may not say how much that is at least.
 */
export function couponEffects(step: Step) {
  const { kind, settlement, coupons } = step
  const { orderBillingDetails: bill = {}, chooseCashCouponList: used = [] } = settlement
  const { counted } = coupons
  const dealerOf = (least: Amount) =>
    'jxMinPayMoney' in settlement ? { least: String(least ?? '') || undefined } : undefined
  if (!counted) {
    const discount = used.length
      ? worth(used.filter(coupon => !isTopUpCoupon(coupon)))
      : sum([bill.cashCouponDiscount])
    const { buchaMoney, firstOrderPayTotalMoney: leastTotal, jxMinPayMoney } = settlement
    return { discount, topUp: sum([buchaMoney]), leastTotal, dealer: dealerOf(jxMinPayMoney) }
  }
  const topUp = sum([counted.buchaMoney])
  const change = minus(topUp, worth(used.filter(isTopUpCoupon)))
  const own = kind === 'first' ? counted : {}
  return {
    discount: discountOf(counted.couponDiscount, chosenCoupons(step), sum([bill.freight])),
    topUp,
    leastTotal: numberIn(own.firstOrderPayTotalMoney) ?? settlement.firstOrderPayTotalMoney,
    dealer: dealerOf(numberIn(own.jxMinPayMoney) ?? sum([settlement.jxMinPayMoney, change]).toFixed(2)),
  }
}

/** The customer's loyalty coins, and what they can take off. */
export function coinsOf({ settlement, coupons }: Step): Coins | undefined {
  const { quencoinQuantity: quantity, quencoinCashDiscount: rebate } = settlement.orderBillingDetails ?? {}
  const coins = rebate ? { quantity, rebate } : settlement.quenCoin
  return coins && { ...coins, rebate: coupons.counted?.quencoin?.rebate ?? coins.rebate }
}

/** What was paid so far, for one kind of payment. */
export const paidFor = (step: Step, kind: ArtPaintPayment) =>
  sum(
    (step.settlement.artLacquerOrderInfoDOList ?? []).map(paid =>
      paid.fwPayType === kind ? paid.orderMoney : 0,
    ),
  )

/** The deposit of an intent order, when it gets its effects. */
export const intentDeposits = ({ extras: { orderInfo } }: Step) =>
  (orderInfo?.fwOrderPayInfoVOList ?? []).flatMap(({ fwPayType, orderMoney }) =>
    fwPayType === 'DEPOSIT_ORDER' && orderMoney ? orderMoney : [],
  )

/** The goods of an order that exists, with the working steps added and left out. */
export const goodsTotal = ({ totalGoodsPrice, addProcedure, subtractProcedure }: Billing) =>
  minus(sum([totalGoodsPrice, addProcedure]), subtractProcedure)

export interface Due {
  /** What the order comes to, as far as this step is about it. */
  subtotal: number
  /** To be paid now. Below 0 the customer gets it back. */
  amount: number
  /** How much can be paid: any amount between them, or one that is fixed. Without `most` there is no upper bound. */
  least: number
  most?: number
  isOpen?: boolean
  /** So much was paid before that the rest is settled with the tail. */
  waitsForTail?: boolean
}

export const dueOf = (step: Step): Due =>
  step.kind === 'first' ? firstDue(step) : step.kind === 'tail' ? tailDue(step) : depositDue(step)

function depositDue(step: Step): Due {
  const { totalOrderAmount, depositOrderLeast, depositOrderMost } = step.settlement
  return {
    subtotal: minus(totalOrderAmount, sum(intentDeposits(step))),
    amount: sum([step.deposit]),
    least: sum([depositOrderLeast]) || 600,
    most: sum([depositOrderMost]) || undefined,
    isOpen: true,
  }
}

/** What the order costs in all, before coupons and what was paid. */
function orderTotal(step: Step) {
  const { orderBillingDetails: bill = {} } = step.settlement
  const { surcharge, memberDiscount, promotionDiscount, upstairsFee, freight, totalActualPriceDiscount } =
    bill
  const added: Amount[] = [surcharge, goodsTotal(bill), upstairsFee, freight, couponEffects(step).topUp]
  return minus(sum(added), sum([memberDiscount, promotionDiscount, totalActualPriceDiscount]))
}

/** What of it is still open after these payments. */
function openAmount(step: Step, paid: ArtPaintPayment[]) {
  const { productCouponDiscount } = step.settlement.orderBillingDetails ?? {}
  const coins = step.usesCoins ? coinsOf(step)?.rebate : 0
  const takenOff = [couponEffects(step).discount, productCouponDiscount, coins]
  return minus(orderTotal(step), sum([...takenOff, ...paid.map(kind => paidFor(step, kind))]))
}

/** The first payment may leave a part to the tail. */
function firstDue(step: Step): Due {
  const { discount, leastTotal } = couponEffects(step)
  const subtotal = Math.max(0, minus(orderTotal(step), discount))
  const open = Math.max(0, minus(leastTotal, paidFor(step, 'DEPOSIT_ORDER')))
  const least = subtotal > open ? open : 0
  const most = openAmount(step, ['DEPOSIT_ORDER'])
  if (most < 0) return { subtotal, amount: 0, least, most, waitsForTail: true }
  const isOpen = subtotal > open && most > open
  const whole = isOpen ? step.payment : most
  return { subtotal, amount: minus(whole, step.cashRebate), least, most, isOpen }
}

function tailDue(step: Step): Due {
  const amount = openAmount(step, ['DEPOSIT_ORDER', 'FIRST_ORDER', 'REPLENISHMENT_ORDER'])
  return { subtotal: amount, amount, least: amount, most: amount }
}

/** The customer has paid too much. */
export const paysBack = (step: Step) => step.kind === 'tail' && dueOf(step).amount < 0

/** The amount by which the server counts coupons. */
export const couponBase = (step: Step) =>
  isLater(step) ? sum([goodsTotal(step.settlement.orderBillingDetails ?? {}), couponEffects(step).topUp]) : 0
