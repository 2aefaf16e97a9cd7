import { parseNumber, withLists } from '@/core/server/answers'
import type { CompanyCode } from '@/core/user/codes'
import { formatKnownMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { withParsedPaymentFields } from '@/payment/payable'
import type { ExtrasOf } from '@/platform/views'
import { orderOwnerId, type OrderOrReturnExtras } from '../facts'
import type { OrderedLine } from '../goods-lines'
import type { ContractGoodsPrice, CustomerPaymentList, OrderSummary, CustomerOrder } from '../order'

export interface OrderDetailExtras extends OrderOrReturnExtras {
  /** Set if staff opened the order from a list of orders that they pay for customers. */
  zhuangshi?: CustomerPaymentList
  /** The user can only follow the order's delivery. */
  noButton?: boolean | number | string
  cusName?: string
  contractNumber?: string
  /** The number under which the contract is registered (备案号). */
  caseNumber?: string
}

export type OrderBill = { isPayUp?: boolean } & Partial<Record<BillField, Amount>>

export type BillField =
  // Price
  | 'totalPrice'
  | 'totalActualPriceDiscount'
  | 'addProcedure'
  | 'subtractProcedure'
  | 'freight'
  | 'memberDiscount'
  | 'contractPrice'
  | 'promotionDiscount'
  | 'productCouponDiscount'
  | 'couponDiscount'
  | 'buchaMoney'
  | 'upstairsFee'
  | 'orderAmountSubtotal'
  | 'amountPayable'
  | 'collectionAmount'
  // Credit
  | 'empCreditMoney'
  | 'creditMoney'
  | 'storeCreditMoney'
  | 'totalCreditMoney'
  // Payments
  | 'preDeposit'
  | 'promotionMoney'
  | 'cusUnCashPreDeposit'
  | 'cusDonationPreDeposit'
  | 'stPreDeposit'
  | 'sellerStoreDeposit'
  | 'sellerPrepay'
  | 'subvention'
  | 'posMoney'
  | 'cashMoney'
  | 'storeOtherMoney'
  | 'storeCash'
  | 'storePosMoney'
  | 'offlinePayMoney'
  | 'payForAnotherMoney'
  | 'deliveryCash'
  | 'deliveryPos'
  | 'deliveryAlipay'
  | 'deliveryWechat'
  | 'alipayMoney'
  | 'wechatpayMoney'
  | 'unionpayMoney'
  | 'totalPay'

export interface PaymentLine {
  payType: string
  payTypeDesc?: string
  /** Negative if the customer got money back. */
  amount?: Amount
  payTime?: number
}

/** An additional charge of an art-paint order, such as scaffolding. */
export interface OrderSurcharge {
  surchargeType: string
  companyFlag?: string
  unitPrice?: Amount
  unit?: string
  qty?: Amount
  totalPrice?: Amount
}

export interface FreightChange {
  changeType?: string
  changeAmount?: Amount
}

export interface Replenishment {
  repmentOrdNo: string
  createTime?: number | string
  status?: string
  deliveryType?: string
}

export interface OrderDetail
  extends
    CustomerOrder,
    Pick<OrderSummary, 'shippingAddress' | 'estateInfo' | 'contractNo' | 'artLacquerNo'> {
  createTime?: number | string
  /**
   * The time until which the order can be paid, in milliseconds since 1970. The lists have the remaining time
   * instead.
   */
  effectiveEndTime?: number
  pickUpCode?: string
  /** The number of the paper sales note (销货单号). */
  salesNumber?: string
  remark?: string
  /** The technique for the walls, and "国补" if the order has a state subsidy. Separated by commas. */
  decoration?: string
  deliveryTime?: string

  // People
  customer?: { customerId?: number | string; customerName?: string; customerPhone?: string }
  receiver?: string
  receiverPhone?: string
  ownerPhone?: string

  /** The company and city of the order's store. */
  number?: CompanyCode
  cityName?: string

  // Money
  customerBillingDetailResponse?: OrderBill
  managerBillingDetailResponse?: OrderBill
  sellerBillingDetailResponse?: OrderBill
  billingPaymentDetails?: PaymentLine[]
  taxAmount?: Amount
  taxRate?: Amount
  buyCashCouponMoney?: Amount
  extraCharge?: Amount
  freightChange?: FreightChange & { freight?: Amount }
  freightChanges?: FreightChange[]
  orderSurchargeInfoVOList?: OrderSurcharge[]
  isUseStorePre?: boolean
  isUseEmpCredit?: boolean

  goodsList?: OrderedLine[]
  productStar?: number
  logisticsStar?: number
  serviceStars?: number

  // Related records
  repmentOrderList?: Replenishment[]
  contractNumber?: string
  contractType?: string
  contractOrderDetailList?: ContractGoodsPrice[]
  /** The areas and amounts of an art-paint order, by line of art paint. */
  trialTotalInfoMap?: ArtPaintTrial['trialTotalInfoMap']
  totalPrice?: Amount
  totalBaseInspectAcreage?: Amount
}

/** The extra of the popup that explains the amounts of an art-paint order. */
type ArtPaintTrial = NonNullable<ExtrasOf<'page/artPaint/artPaintOrderTrialInfo'>['trialInfo']>

/** The order as the server sends it. `findOrderDetail` adds `orderNo`, which the lists already have. */
export type OrderDetailAnswer = Omit<OrderDetail, 'orderNo'>

export async function findOrderDetail(extras: OrderDetailExtras): Promise<OrderDetail | undefined> {
  const fields = { identityType: me().identityType, orderNumber: extras.orderNo }
  const user = orderOwnerId(extras)
  const order = await (extras.zhuangshi
    ? post<OrderDetailAnswer | undefined>('/app/order/payForAnother/detail', { userId: user, ...fields })
    : post<OrderDetailAnswer | undefined>('/app/order/detail', { userID: user, ...fields }))
  if (!order) return undefined
  const { customer, effectiveEndTime } = order
  return {
    ...withLists(withParsedPaymentFields(order), ['freightChanges']),
    orderNo: extras.orderNo,
    customerId: customer?.customerId,
    amountPayable: parseNumber(order.amountPayable) ?? orderBill(order).amountPayable,
    endTime: effectiveEndTime && Math.max(0, effectiveEndTime - Date.now()),
  }
}

/** Returns the buyer's bill. The server sends it in one of three fields. The other two can contain an empty text. */
export const orderBill = (order: OrderDetailAnswer): OrderBill =>
  order.customerBillingDetailResponse ||
  order.managerBillingDetailResponse ||
  order.sellerBillingDetailResponse ||
  {}

export const orderTimeText = (time?: number | string) => formatKnownMoment(time, 'isHMS')
