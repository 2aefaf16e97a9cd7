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
  /** The goods come from the order's contract, and have the contract's price. */
  isAgreed?: boolean
}

export type PaymentKind = NonNullable<PastPayment['fwPayType']>

/** The payment of an art-paint order for which this order stands. */
export interface ArtPayment {
  fwOrderNo: string
  kind: PaymentKind
  /** Set if finance or the boss of the store pays. Such a payment has no time limit. */
  leftTo?: 'FINANCE' | 'ONLINE'
  /** The smallest amount that can be paid for this order. */
  least?: number
  /** The customer manager's note on a transfer: when the money arrived, and pictures joined by commas. */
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
  /** How the paint is applied, such as 加水. The text also has 国补 if the government pays a part. */
  decoration?: string
  /** The number of the paper sales note. */
  salesNumber?: string
  /** The costs and discounts in addition to the goods. */
  costs: Costs
  /** The price of the order. `amountPayable` is what is left to pay. */
  total: number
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
  /** The ids of the cash coupons that reduced the price. `coins` is the number of coins that reduced it. */
  couponIds?: number[]
  coins?: number

  /** The earlier order to which this one adds goods. */
  priRepmentOrdNo?: string
  /** The contract for a building project from which the goods come. */
  contractNumber?: string
  /** Set if the goods of a promotion must be returned in whole groups: the number of groups in this order. */
  groups?: number
  /** The customer manager who pays for the customer. */
  payer?: Session
  /** Set if the order pays a step of an art-paint order. */
  artPayment?: ArtPayment
}
