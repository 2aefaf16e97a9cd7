import type { PastPayment } from '../../src/artpaint/finance/payment'
import type { CheckoutLine, FreightLine } from '../../src/checkout/order-draft'
import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { OrderStatus } from '../../src/core/trade/order-status'
import type { OrderDetail } from '../../src/orders/detail/order-detail'
import type { StoredPayment } from '../wallet/balances'
import type { Session } from '../world'

// An order as the stand-in stores it.

export type PricedOrderLine = CheckoutLine & {
  purchasePrice: number
  /** The goods belong to the order's contract, and have the price that it sets. */
  isAgreed?: boolean
}

export type PaymentKind = NonNullable<PastPayment['fwPayType']>

/** An art-paint order is paid in steps. Each payment is stored as an order of its own, with these facts. */
export interface ArtPayment {
  fwOrderNo: string
  kind: PaymentKind
  /** Set if somebody else pays: finance, or the boss of the store (`ONLINE`). Such a payment has no time limit. */
  leftTo?: 'FINANCE' | 'ONLINE'
  /** The smallest amount that can be paid for this order. */
  least?: number
  /** When a transfer outside the app arrived, as the customer manager has entered it. */
  transferTime?: string
  /** The pictures that prove the transfer, joined by commas. */
  voucherPicture?: string
}

export interface Costs {
  freight: FreightLine[]
  promotionDiscount?: number
  couponDiscount?: number
  extraCharge?: number
  taxRate?: number
  taxAmount?: number
  collectionAmount?: number
  /** The customer pays this fee to the driver, in addition to the price. */
  upstairsFee?: number
}

/** What a driver reports after the handover at the customer's door. */
interface Handover {
  driver: Session
  /** Milliseconds. */
  time: number
  /** The amount that the driver had to collect. */
  due: number
  received: number
  paymentMethod: string
  remark?: string
  photos?: string[]
}

/** The driver got less than was due. The customer owes the rest once the store agrees. */
export interface Shortfall {
  id: number
  state: 'PENDING' | 'PASSED' | 'REJECTED'
  missing: number
}

export interface RefusedDelivery {
  driver: Session
  /** Milliseconds. */
  time: number
  reason: string
}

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
  /** Milliseconds. Missing in example orders, which left 5 hours after the order. */
  shippedAt?: number
  creator: Session
  /** The customer for whom store staff ordered. */
  customer?: Session
  /** Each line has its own id, which a return names. */
  lines: (PricedOrderLine & { lineId: number; isEvaluation?: boolean })[]
  delivery: DeliveryInfo
  /** The order buys product coupons. */
  buysCoupons?: boolean
  remark?: string
  /** How the paint is applied, such as 加水, and 国补 if the government pays a part of the price. */
  decoration?: string
  /** The number of the paper sales note. */
  salesNumber?: string
  /** The costs and discounts in addition to the goods. */
  costs: Costs
  /** The price of the order. */
  total: number
  /** What was left to pay when the order was placed. */
  amountPayable: number
  payments: StoredPayment[]
  /** When all payments were refunded, in milliseconds. */
  paidBackAt?: number
  handover?: Handover
  shortfall?: Shortfall
  refusal?: RefusedDelivery
  /** The messages that the driver wrote on the way. */
  news?: { time: number; text: string }[]
  repayments?: Repayment[]
  /** The cash coupons that reduced the price, by id. */
  couponIds?: number[]
  /** The number of coins that reduced the price. */
  coins?: number

  /** The earlier order to which this one adds goods. */
  priRepmentOrdNo?: string
  /** The contract for a building project from which the goods come. */
  contractNumber?: string
  /**
   * The goods of some promotions can be returned only in whole groups. This is the number of groups in the order;
   * missing if each unit can be returned alone.
   */
  groups?: number
  /** The customer manager who pays for the customer. */
  payer?: Session
  /** Set if the order pays a step of an art-paint order. */
  artPayment?: ArtPayment
}
