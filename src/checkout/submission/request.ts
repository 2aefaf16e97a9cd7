import { sentMoney, withoutBreaks } from '@/core/texts/format'
import { is, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import { buysCoupons, isSelfTake, type OrderDraft } from '../order-draft'
import {
  amountsOf,
  offersCollection,
  offersTaxRate,
  totalsOf,
  usedReceipt,
  usesCoins,
  usesPromotionMoney,
} from '../totals'
import { buyerFields, withNewPrices } from '../use-order'
import { deliveryInfo } from './delivery-info'
import { salesNumberOf } from './problems'

// The order as the server gets it. Some of its fields are records, written as JSON texts.

/** What the order costs beside its goods, and what pays a part of it at once. The amounts are texts, or 0. */
export interface BillingInfo {
  orderDiscount: string
  /** Loyalty coins. */
  quenCoinQuantity: number | string
  freight: string
  /** Of the member who orders. */
  cusPreDeposit: number | string
  /** Of the store, or of the decoration company. */
  stPreDeposit: number | string
  empCreditMoney: number | string
  storeCreditMoney: number | string
  storeSubvention: number | string
  /** What the driver takes from the customer. */
  collectionAmount: number | string
  extraCharge?: string
  advOrderNo?: string
  guobuAmount?: number
}

function billingInfo(draft: OrderDraft): BillingInfo {
  const { order, coins, delivery } = draft
  const receipt = usedReceipt(draft)
  const typed = amountsOf(draft)
  const preDeposit = typed.preDeposit ? String(typed.preDeposit) : ''
  return {
    // The server takes off the delivery's discount by itself.
    orderDiscount: delivery.discount ? sentMoney(order.orderDiscount) : String(order.orderDiscount ?? 0),
    quenCoinQuantity: usesCoins(draft) ? String(coins.quantity) : 0,
    freight: String(totalsOf(draft).freight),
    cusPreDeposit: is('member') ? preDeposit : 0,
    stPreDeposit: is('member') ? 0 : preDeposit,
    empCreditMoney: typed.creditLimit && String(typed.creditLimit),
    storeCreditMoney: typed.creditFund && String(typed.creditFund),
    storeSubvention: typed.rebate && String(typed.rebate),
    collectionAmount: offersCollection(draft) ? String(typed.collection || '') : 0,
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

/** The service manager and who closed the deal share their fields. */
function sellers({ seller, dealSeller }: OrderDraft) {
  const chosen = [seller, dealSeller].flatMap(one => (one?.assistEmpId ? one : []))
  return Object.fromEntries(sellerFields.map(field => [field, chosen.map(one => one[field] ?? '').join()]))
}

/** Who brought the customer. */
function designer({ designer }: OrderDraft) {
  const { designerId, designerName, designerPhone, designerStoreId = '' } = designer ?? {}
  const isKnown = designerId && designerName && designerPhone
  return isKnown ? { designerId, designerName, designerPhone, designerStoreId } : {}
}

const promotionMoney = (draft: OrderDraft) =>
  usesPromotionMoney(draft)
    ? { ...totalsOf(draft).promotion, promotionId: draft.depositPromotion || undefined }
    : {}

/** The cash coupons that pay the order. */
export const cashCouponIds = ({ order, coupons }: OrderDraft) =>
  JSON.stringify((order.cashCouponList ?? []).flatMap(({ id }) => (coupons.chosen.includes(id) ? id : [])))

/** The tax that the order names, where it does. */
export const taxFields = (draft: OrderDraft) =>
  offersTaxRate(draft) && { taxRate: draft.amounts.taxRate, taxAmount: sentMoney(totalsOf(draft).tax) }

export interface Creation {
  /** The addresses of the uploaded pictures, joined by commas. */
  vouchers: string
  /** What is paid now, when product coupons are bought for a deposit. */
  deposit?: string
}

/** The request that creates the order. */
export function creationOf(draft: OrderDraft, { vouchers, deposit }: Creation) {
  const { order, goods, coupons, delivery, process, subsidy, remark } = draft
  const fields = {
    cityId: store.get('userCity') ?? '',
    ...me(),
    ...buyerFields(draft),
    goodsInfo: writeJson(withNewPrices(goods.justGoods, draft)),
    productCouponInfo: writeJson(goods.productCouponList),
    promotionInfo: writeJson(order.promotionInfo ?? []),
    deliveryInfo: JSON.stringify(deliveryInfo(draft)),
    billingInfo: JSON.stringify(billingInfo(draft)),
    cashCouponIds: cashCouponIds(draft),
    warrantCodes: coupons.warrantCode || undefined,
    auditNo: store.get('auditNo') ?? '',
    salesNumber: salesNumberOf(draft),
    freightChangeList: writeJson(delivery.freight),
    priRepmentOrdNo: delivery.replenished?.ordNo,
    decoration: [process, subsidy === '参加' ? '国补' : ''].filter(Boolean).join() || undefined,
  }
  if (isSelfTake(draft))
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
  if (!buysCoupons(draft)) return { path: '/app/order/create', fields: { ...whole, ...sellers(draft) } }
  const productCouponSubjectType = draft.extras.isSellerBuyCoupon ?? 'CUSTOMER_PRODUCT_COUPON'
  return {
    path: '/app/order/create/BuyCouponOrder',
    fields: { ...whole, productCouponSubjectType, currentPayMoney: deposit },
  }
}
