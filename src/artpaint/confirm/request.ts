import { deliveryAddressFields } from '@/address/address'
import type { DeliveryInfo } from '@/checkout/submission/delivery-info'
import type { BillingInfo } from '@/checkout/submission/request'
import { amountWithoutCommas, sum, withoutBreaks } from '@/core/texts/format'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import { usableCoins, couponDependentAmounts, dueAmounts, offeredCoupons } from './amounts'
import { goodsForNewOrder } from './goods'
import { stepPayer } from './payer'
import { designerAndSellerFields, designerRebateFields } from './people'
import { hasReferrerFields } from './problems'
import { customerTypeFields } from './settlement'
import { customerIdOf, isNewOrder, type PaymentStep } from './step'

// The requests that submit a payment of an art-paint order. Some of their fields are JSON texts.

const cashCouponIds = (step: PaymentStep) =>
  JSON.stringify(offeredCoupons(step).flatMap(({ id }) => (step.coupons.chosen.includes(id) ? id : [])))

export interface Submission {
  /** The code of who pays. Empty if the user or the decoration firm's credit pays. */
  method: string
  /** The addresses of the uploaded pictures, joined by commas. */
  vouchers?: string
}

/** For a new order, this request creates the order, too. */
export function paymentRequest(step: PaymentStep, { method, vouchers = '' }: Submission) {
  const fields = {
    ...me(),
    fwPayType: isNewOrder(step) ? 'DEPOSIT_ORDER' : step.extras.orderType,
    salesNumber: step.salesNumber,
    billingInfo: JSON.stringify(billingInfo(step)),
    cashCouponIds: cashCouponIds(step),
    remark: withoutBreaks(step.remark),
    paymentMethod: method,
    ...(hasReferrerFields(step)
      ? { recommender: step.recommender, recommenderPhone: step.recommenderPhone }
      : { recommender: '', recommenderPhone: '' }),
    transferTime: step.arrivalDate,
    voucherPicture: vouchers,
    ...designerRebateFields(step),
  }
  return isNewOrder(step)
    ? { path: '/app/order/create', fields: { ...fields, ...newOrder(step) } }
    : { path: '/app/order/go/currentPay', fields: { ...fields, ...laterPayment(step) } }
}

function newOrder(step: PaymentStep) {
  const { extras, settlement } = step
  return {
    cityId: store.get('userCity') ?? '',
    customerId: customerIdOf(extras),
    ...designerAndSellerFields(step),
    fwOrderNo: '',
    goodsInfo: writeJson(goodsForNewOrder(step)),
    promotionInfo: writeJson(settlement.promotionInfo ?? []),
    deliveryInfo: JSON.stringify(deliveryInfo(step)),
    auditNo: '',
    ...customerTypeFields(step),
    decoration: extras.decoration || undefined,
    currentPayMoney: step.deposit,
    currentMinPayMoney: amountWithoutCommas(dueAmounts(step).least),
    orderType: 'ART_LACQUER',
  }
}

function laterPayment(step: PaymentStep) {
  const { amount, least } = dueAmounts(step)
  return {
    orderNumber: step.extras.depositOrderNo ?? '',
    currentPayMoney: amountWithoutCommas(amount),
    currentMinPayMoney: amountWithoutCommas(step.kind === 'first' ? least : amount),
    jxMinPayMoney: dealerMinimum(step, step.kind === 'tail' ? '' : '0'),
  }
}

/**
 * Returns the minimum that a franchise store must pay, or `unknown` if the server hasn't named it. Empty for
 * other stores.
 */
function dealerMinimum(step: PaymentStep, unknown: '' | '0') {
  const { dealer } = couponDependentAmounts(step)
  return dealer ? (dealer.least ?? unknown) : ''
}

function billingInfo(step: PaymentStep): BillingInfo & { surcharge: string } {
  const { orderBillingDetails: bill = {} } = step.settlement
  const typed = isNewOrder(step) ? '0' : ''
  return {
    orderDiscount: isNewOrder(step) ? '0' : String(sum([bill.promotionDiscount])),
    quenCoinQuantity: (step.usesCoins && usableCoins(step)?.quantity) || 0,
    freight: String(sum([bill.freight])),
    // The sheet for payment asks later how much the customer's balance pays.
    cusPreDeposit: 0,
    stPreDeposit: typed,
    empCreditMoney: 0,
    storeCreditMoney: 0,
    storeSubvention: step.cashRebate || 0,
    collectionAmount: '',
    // Art-paint orders have no surcharge for distant sites.
    surcharge: '0',
  }
}

function deliveryInfo({ site, extras, inspectionDate, constructionDate }: PaymentStep): DeliveryInfo {
  const hopes = `期望基检日期${inspectionDate},期望施工日期${constructionDate}`
  return {
    deliveryType: (extras.sysDeliveryType as DeliveryInfo['deliveryType']) ?? 'HOUSE_DELIVERY',
    ...deliveryAddressFields(site, ''),
    ownerName: site?.ownerName ?? '',
    ownerPhone: site?.ownerPhone ?? '',
    estateInfo: site?.estateInfo ?? '',
    deliveryTime: inspectionDate || constructionDate ? hopes : '服务类商品，无配送日期',
  }
}

/**
 * Returns the fields of the request that ends a payment without money: nothing is due, or the customer gets
 * money back.
 */
export function zeroOrRefundFields(step: PaymentStep, { method }: Submission) {
  const { artLacquerNo = '', depositOrderNo = '', orderType } = step.extras
  const { amount } = dueAmounts(step)
  const isLeft =
    step.settlement.orderBillingDetails?.isJxSettlement || ['finance', 'boss'].includes(stepPayer(step))
  return {
    ...me(),
    fwOrderNo: artLacquerNo,
    orderNumber: depositOrderNo,
    fwPayType: orderType,
    cashCouponIds: cashCouponIds(step),
    remark: withoutBreaks(step.remark),
    payType: (isLeft && method) || 'CASH',
    payMoney: amountWithoutCommas(Math.abs(amount)),
    currentMinPayMoney: amountWithoutCommas(amount),
    ...designerRebateFields(step),
    transferTime: '',
    voucherPicture: '',
    paymentMethod: method,
    jxMinPayMoney: dealerMinimum(step, '0'),
  }
}
