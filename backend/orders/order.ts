import type { PastPayment } from '../../src/artpaint/finance/payment'
import type { EnteredLine, FreightLine } from '../../src/checkout/order-draft'
import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { OrderStatus } from '../../src/core/trade/order-status'
import type { OrderDetail } from '../../src/orders/detail/order-detail'
import type { Payment } from '../wallet/balances'
import type { Session } from '../world'

// An order as the stand-in keeps it.

export type PricedLine = EnteredLine & {
  purchasePrice: number
  /** Shipped under the order's contract, at its price. */
  isAgreed?: boolean
}

export type PaymentKind = NonNullable<PastPayment['fwPayType']>

/** What an order in the lists pays for. */
export interface ArtPayment {
  fwOrderNo: string
  kind: PaymentKind
  /** Finance or the boss of the store pays it, whenever that is. */
  leftTo?: 'FINANCE' | 'ONLINE'
  /** What has to be paid of it at least. */
  least?: number
  /** What the customer manager says of the money: when it arrived, with pictures joined by commas. */
  transferTime?: string
  voucherPicture?: string
}

export interface Costs {
  freight: FreightLine[]
  promotionDiscount?: number
  couponDiscount?: number
  extraCharge?: number
  taxRate?: number
  taxAmount?: number
  /** What the driver shall collect. */
  collectionAmount?: number
  /** For carrying the goods up. It is paid to the driver beside the price. */
  upstairsFee?: number
}

/** What a driver has noted at the customer's door. */
interface Handover {
  driver: Session
  /** Milliseconds. */
  time: number
  /** What he was to collect, what he got, and how. */
  due: number
  received: number
  paymentMethod: string
  remark?: string
  photos?: string[]
}

/** The driver got less than was due. What is missing is owed once the store agrees. */
export interface Shortfall {
  id: number
  state: 'PENDING' | 'PASSED' | 'REJECTED'
  missing: number
}

/** The customer didn't take the goods. */
export interface Refusal {
  driver: Session
  /** Milliseconds. */
  time: number
  reason: string
}

/** A payment of what was owed. */
export interface Repayment {
  id: number
  number: string
  payType: string
  amount: number
  /** Milliseconds. */
  time: number
}

export interface Order {
  orderNumber: string
  status: OrderStatus
  isEvaluated?: boolean
  stars?: Pick<OrderDetail, 'productStar' | 'logisticsStar' | 'serviceStars'>
  /** Milliseconds. */
  placedAt: number
  /** Milliseconds. Orders from before the start left after some hours. */
  shippedAt?: number
  creator: Session
  /** The customer for whom store staff have placed it. */
  customer?: Session
  /** Each with an id of its own, by which it is returned. */
  lines: (PricedLine & { lineId: number; isEvaluation?: boolean })[]
  delivery: DeliveryInfo
  /** Product coupons are bought. */
  buysCoupons?: boolean
  remark?: string
  /** How the walls are worked, and whether the state pays a part. */
  decoration?: string
  /** Of the paper sales note. */
  salesNumber?: string
  /** What the bill names beside the goods. */
  costs: Costs
  /** What the order costs, and what is left to pay. */
  total: number
  amountPayable: number
  payments: Payment[]
  /** When all of them went back, in milliseconds. */
  paidBackAt?: number
  handover?: Handover
  shortfall?: Shortfall
  refusal?: Refusal
  /** What the driver has written on his way. */
  news?: { time: number; text: string }[]
  repayments?: Repayment[]
  /** Cash coupons and coins that took something off. */
  couponIds?: number[]
  coins?: number

  /** The order that this one adds to. */
  priRepmentOrdNo?: string
  /** The contract for a building project from which the goods come. */
  contractNumber?: string
  /** Promotions count for the whole order: the goods of each make up so many groups, which are returned whole. */
  groups?: number
  /** The customer manager who pays for the customer. */
  payer?: Session
  /** It pays a step of an art-paint order. */
  artPayment?: ArtPayment
}
