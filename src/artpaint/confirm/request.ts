import { placeFields } from '@/address/address'
import type { DeliveryInfo } from '@/checkout/submission/delivery-info'
import type { BillingInfo } from '@/checkout/submission/request'
import { sentMoney, sum, withoutBreaks } from '@/core/texts/format'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import { coinsOf, couponEffects, dueOf, offeredCoupons } from './amounts'
import { goodsToOrder } from './goods'
import { payerOf } from './payer'
import { peopleFields, rebateFields } from './people'
import { namesReferrer } from './problems'
import { customerFields } from './settlement'
import { customerIdOf, isNew, type Step } from './step'

// The step as the server gets it. Some of its fields are records, written as JSON texts.

const cashCouponIds = (step: Step) =>
  JSON.stringify(offeredCoupons(step).flatMap(({ id }) => (step.coupons.chosen.includes(id) ? id : [])))

export interface Submission {
  /** Who pays; empty when that is the user, or the firm's credit. */
  method: string
  /** The addresses of the uploaded pictures, joined by commas. */
  vouchers?: string
}

/** The request that creates the payment, and with the first one the order. */
export function creationOf(step: Step, { method, vouchers = '' }: Submission) {
  const fields = {
    ...me(),
    fwPayType: isNew(step) ? 'DEPOSIT_ORDER' : step.extras.orderType,
    salesNumber: step.salesNumber,
    billingInfo: JSON.stringify(billingInfo(step)),
    cashCouponIds: cashCouponIds(step),
    remark: withoutBreaks(step.remark),
    paymentMethod: method,
    ...(namesReferrer(step)
      ? { recommender: step.recommender, recommenderPhone: step.recommenderPhone }
      : { recommender: '', recommenderPhone: '' }),
    transferTime: step.arrivalDate,
    voucherPicture: vouchers,
    ...rebateFields(step),
  }
  return isNew(step)
    ? { path: '/app/order/create', fields: { ...fields, ...newOrder(step) } }
    : { path: '/app/order/go/currentPay', fields: { ...fields, ...laterPayment(step) } }
}

function newOrder(step: Step) {
  const { extras, settlement } = step
  return {
    cityId: store.get('userCity') ?? '',
    customerId: customerIdOf(extras),
    ...peopleFields(step),
    fwOrderNo: '',
    goodsInfo: writeJson(goodsToOrder(step)),
    promotionInfo: writeJson(settlement.promotionInfo ?? []),
    deliveryInfo: JSON.stringify(deliveryInfo(step)),
    auditNo: '',
    ...customerFields(step),
    decoration: extras.decoration || undefined,
    currentPayMoney: step.deposit,
    currentMinPayMoney: sentMoney(dueOf(step).least),
    orderType: 'ART_LACQUER',
  }
}

function laterPayment(step: Step) {
  const { amount, least } = dueOf(step)
  return {
    orderNumber: step.extras.depositOrderNo ?? '',
    currentPayMoney: sentMoney(amount),
    currentMinPayMoney: sentMoney(step.kind === 'first' ? least : amount),
    jxMinPayMoney: dealerLeast(step, step.kind === 'tail' ? '' : '0'),
  }
}

/** What a dealer pays at least, or `unknown`; empty where there is no such rule. */
function dealerLeast(step: Step, unknown: '' | '0') {
  const { dealer } = couponEffects(step)
  return dealer ? (dealer.least ?? unknown) : ''
}

function billingInfo(step: Step): BillingInfo & { surcharge: string } {
  const { orderBillingDetails: bill = {} } = step.settlement
  const typed = isNew(step) ? '0' : ''
  return {
    orderDiscount: isNew(step) ? '0' : String(sum([bill.promotionDiscount])),
    quenCoinQuantity: (step.usesCoins && coinsOf(step)?.quantity) || 0,
    freight: String(sum([bill.freight])),
    // Nobody types what his pre-deposit pays: the pay sheet offers it.
    cusPreDeposit: 0,
    stPreDeposit: typed,
    empCreditMoney: 0,
    storeCreditMoney: 0,
    storeSubvention: step.cashRebate || 0,
    collectionAmount: '',
    // No site is too far.
    surcharge: '0',
  }
}

function deliveryInfo({ site, extras, inspectionDate, constructionDate }: Step): DeliveryInfo {
  const hopes = `期望基检日期${inspectionDate},期望施工日期${constructionDate}`
  return {
    deliveryType: (extras.sysDeliveryType as DeliveryInfo['deliveryType']) ?? 'HOUSE_DELIVERY',
    ...placeFields(site, ''),
    ownerName: site?.ownerName ?? '',
    ownerPhone: site?.ownerPhone ?? '',
    estateInfo: site?.estateInfo ?? '',
    deliveryTime: inspectionDate || constructionDate ? hopes : '服务类商品，无配送日期',
  }
}

/** The request that ends a step without a payment: nothing is due, or the customer gets money back. */
export function refundOf(step: Step, { method }: Submission) {
  const { artLacquerNo = '', depositOrderNo = '', orderType } = step.extras
  const { amount } = dueOf(step)
  const isLeft =
    step.settlement.orderBillingDetails?.isJxSettlement || ['finance', 'boss'].includes(payerOf(step))
  return {
    ...me(),
    fwOrderNo: artLacquerNo,
    orderNumber: depositOrderNo,
    fwPayType: orderType,
    cashCouponIds: cashCouponIds(step),
    remark: withoutBreaks(step.remark),
    payType: (isLeft && method) || 'CASH',
    payMoney: sentMoney(Math.abs(amount)),
    currentMinPayMoney: sentMoney(amount),
    ...rebateFields(step),
    transferTime: '',
    voucherPicture: '',
    paymentMethod: method,
    jxMinPayMoney: dealerLeast(step, '0'),
  }
}
