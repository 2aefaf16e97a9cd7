import { amountWithoutCommas, withoutBreaks } from '@/core/texts/format'
import { is, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import { isProductCouponOrder, isFranchisePickup, type CheckoutDraft } from '../order-draft'
import {
  typedAmounts,
  canDriverCollectMoney,
  offersTaxRate,
  checkoutTotals,
  payingReceipt,
  usesCoins,
  usesPreDepositPromotion,
} from '../totals'
import { buyerFields, withNewPrices } from '../use-order'
import { orderDeliveryInfo } from './delivery-info'
import { validSalesNumber } from './problems'

// The request that creates an order. Some of its fields are objects, sent as JSON texts.

/** What the order costs besides its goods, and what pays a part of the order at once. Amounts are texts, or 0. */
export interface BillingInfo {
  orderDiscount: string
  /** The number of loyalty coins that the order uses. */
  quenCoinQuantity: number | string
  freight: string
  /** What the balance of the ordering member pays. */
  cusPreDeposit: number | string
  /** What the balance of the store or the decoration company pays. */
  stPreDeposit: number | string
  empCreditMoney: number | string
  storeCreditMoney: number | string
  storeSubvention: number | string
  /** What the driver collects from the customer. */
  collectionAmount: number | string
  extraCharge?: string
  advOrderNo?: string
  guobuAmount?: number
}

function billingInfo(draft: CheckoutDraft): BillingInfo {
  const { order, coins, delivery } = draft
  const receipt = payingReceipt(draft)
  const typed = typedAmounts(draft)
  const preDeposit = typed.preDeposit ? String(typed.preDeposit) : ''
  return {
    // Leaves out the discount for collecting the goods, because the server subtracts this discount by itself.
    orderDiscount: delivery.discount
      ? amountWithoutCommas(order.orderDiscount)
      : String(order.orderDiscount ?? 0),
    quenCoinQuantity: usesCoins(draft) ? String(coins.quantity) : 0,
    freight: String(checkoutTotals(draft).freight),
    cusPreDeposit: is('member') ? preDeposit : 0,
    stPreDeposit: is('member') ? 0 : preDeposit,
    empCreditMoney: typed.creditLimit && String(typed.creditLimit),
    storeCreditMoney: typed.creditFund && String(typed.creditFund),
    storeSubvention: typed.rebate && String(typed.rebate),
    collectionAmount: canDriverCollectMoney(draft) ? String(typed.collection || '') : 0,
    extraCharge: typed.otherFee ? String(typed.otherFee) : undefined,
    ...(receipt && { advOrderNo: receipt.advOrderNo, guobuAmount: receipt.guobuAmount }),
  }
}

const sellerFields = [
  'assistEmpId',
  'assistEmpName',
  'assistEmpPhone',
  'assistStoreId',
  'assistStoreName',
] as const

/** Returns the service manager and the seller who closed the deal. Both share the same fields, joined by commas. */
function sellers({ seller, dealSeller }: CheckoutDraft) {
  const chosen = [seller, dealSeller].flatMap(one => (one?.assistEmpId ? one : []))
  return Object.fromEntries(sellerFields.map(field => [field, chosen.map(one => one[field] ?? '').join()]))
}

/** Returns the member who brought the customer. */
function designer({ designer }: CheckoutDraft) {
  const { designerId, designerName, designerPhone, designerStoreId = '' } = designer ?? {}
  const isKnown = designerId && designerName && designerPhone
  return isKnown ? { designerId, designerName, designerPhone, designerStoreId } : {}
}

const promotionMoney = (draft: CheckoutDraft) =>
  usesPreDepositPromotion(draft)
    ? { ...checkoutTotals(draft).promotion, promotionId: draft.depositPromotion || undefined }
    : {}

export const chosenCouponIdsAsJson = ({ order, coupons }: CheckoutDraft) =>
  JSON.stringify((order.cashCouponList ?? []).flatMap(({ id }) => (coupons.chosen.includes(id) ? id : [])))

export const taxFields = (draft: CheckoutDraft) =>
  offersTaxRate(draft) && {
    taxRate: draft.amounts.taxRate,
    taxAmount: amountWithoutCommas(checkoutTotals(draft).tax),
  }

export interface CreationInput {
  /** The addresses of the uploaded pictures that prove the payment, joined by commas. */
  vouchers: string
  /** The amount to pay now if the customer buys product coupons for a deposit. */
  deposit?: string
}

export function orderCreationRequest(draft: CheckoutDraft, { vouchers, deposit }: CreationInput) {
  const { order, goods, coupons, delivery, process, subsidy, remark } = draft
  const fields = {
    cityId: store.get('userCity') ?? '',
    ...me(),
    ...buyerFields(draft),
    goodsInfo: writeJson(withNewPrices(goods.justGoods, draft)),
    productCouponInfo: writeJson(goods.productCouponList),
    promotionInfo: writeJson(order.promotionInfo ?? []),
    deliveryInfo: JSON.stringify(orderDeliveryInfo(draft)),
    billingInfo: JSON.stringify(billingInfo(draft)),
    cashCouponIds: chosenCouponIdsAsJson(draft),
    warrantCodes: coupons.warrantCode || undefined,
    auditNo: store.get('auditNo') ?? '',
    salesNumber: validSalesNumber(draft),
    freightChangeList: writeJson(delivery.freight),
    priRepmentOrdNo: delivery.replenished?.ordNo,
    decoration: [process, subsidy === '参加' ? '国补' : ''].filter(Boolean).join() || undefined,
  }
  if (isFranchisePickup(draft))
    return {
      path: '/app/order/create/JMSelfTake',
      fields: { ...fields, ...sellers(draft), remark, voucherPicture: vouchers || undefined },
    }
  const whole = {
    ...fields,
    ...designer(draft),
    ...promotionMoney(draft),
    remark: withoutBreaks(remark),
    voucherPicture: vouchers,
    ...taxFields(draft),
  }
  if (!isProductCouponOrder(draft))
    return { path: '/app/order/create', fields: { ...whole, ...sellers(draft) } }
  const productCouponSubjectType = draft.extras.isSellerBuyCoupon ?? 'CUSTOMER_PRODUCT_COUPON'
  return {
    path: '/app/order/create/BuyCouponOrder',
    fields: { ...whole, productCouponSubjectType, currentPayMoney: deposit },
  }
}
