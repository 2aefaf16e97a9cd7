import { numberIn, withLists } from '@/core/server/answers'
import type { CompanyCode } from '@/core/user/codes'
import { knownMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { readPayable } from '@/payment/payable'
import type { ExtrasOf } from '@/platform/views'
import { askedUser, type DetailExtras } from '../facts'
import type { OrderedLine } from '../goods-lines'
import type { ContractLine, ForAnother, ListedOrder, Order } from '../order'

export interface OrderDetailExtras extends DetailExtras {
  /** From the lists that staff pay for their customers. */
  zhuangshi?: ForAnother
  /** The order's delivery can be followed, and no more. */
  noButton?: boolean | number | string
  cusName?: string
  /** The number of the contract that covers the goods, and the one under which it is filed. */
  contractNumber?: string
  caseNumber?: string
}

/** What an order costs and how it was paid, as one of its parties sees it. */
export type Bill = { isPayUp?: boolean } & Partial<Record<BillAmount, Amount>>

export type BillAmount =
  // What it costs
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
  /** Below 0 for what was paid back. */
  amount?: Amount
  payTime?: number
}

/** What art paint costs beside its goods. */
export interface Surcharge {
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
  extends Order, Pick<ListedOrder, 'shippingAddress' | 'estateInfo' | 'contractNo' | 'artLacquerNo'> {
  createTime?: number | string
  /** Until when it can be paid, in milliseconds; the lists tell the time that is left. */
  effectiveEndTime?: number
  /** By which the goods are handed over at the store. */
  pickUpCode?: string
  /** Of the paper sales note. */
  salesNumber?: string
  remark?: string
  /** How the walls are worked, and "国补" for an order with a state subsidy: a list with commas. */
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
  customerBillingDetailResponse?: Bill
  managerBillingDetailResponse?: Bill
  sellerBillingDetailResponse?: Bill
  billingPaymentDetails?: PaymentLine[]
  taxAmount?: Amount
  taxRate?: Amount
  buyCashCouponMoney?: Amount
  extraCharge?: Amount
  freightChange?: FreightChange & { freight?: Amount }
  freightChanges?: FreightChange[]
  orderSurchargeInfoVOList?: Surcharge[]
  isUseStorePre?: boolean
  isUseEmpCredit?: boolean

  goodsList?: OrderedLine[]
  productStar?: number
  logisticsStar?: number
  serviceStars?: number

  // What it hangs together with
  repmentOrderList?: Replenishment[]
  contractNumber?: string
  contractType?: string
  contractOrderDetailList?: ContractLine[]
  /** How the area of an art-paint order was counted. */
  trialTotalInfoMap?: ArtPaintTrial['trialTotalInfoMap']
  totalPrice?: Amount
  totalBaseInspectAcreage?: Amount
}

/** What the popup with the sums of an art-paint order takes. */
type ArtPaintTrial = NonNullable<ExtrasOf<'page/artPaint/artPaintOrderTrialInfo'>['trialInfo']>

/** As it comes: the server calls its number otherwise than the lists do. */
export type SentDetail = Omit<OrderDetail, 'orderNo'>

export async function findOrder(extras: OrderDetailExtras): Promise<OrderDetail | undefined> {
  const fields = { identityType: me().identityType, orderNumber: extras.orderNo }
  const user = askedUser(extras)
  const order = await (extras.zhuangshi
    ? post<SentDetail | undefined>('/app/order/payForAnother/detail', { userId: user, ...fields })
    : post<SentDetail | undefined>('/app/order/detail', { userID: user, ...fields }))
  if (!order) return undefined
  const { customer, effectiveEndTime } = order
  return {
    ...withLists(readPayable(order), ['freightChanges']),
    orderNo: extras.orderNo,
    customerId: customer?.customerId,
    amountPayable: numberIn(order.amountPayable) ?? billOf(order).amountPayable,
    endTime: effectiveEndTime && Math.max(0, effectiveEndTime - Date.now()),
  }
}

/** An order has one bill, that of whoever bought; an empty text can stand for the others. */
export const billOf = (order: SentDetail): Bill =>
  order.customerBillingDetailResponse ||
  order.managerBillingDetailResponse ||
  order.sellerBillingDetailResponse ||
  {}

export const timeText = (time?: number | string) => knownMoment(time, 'isHMS')
