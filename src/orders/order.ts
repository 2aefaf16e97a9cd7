import type { Amount } from '@/core/texts/format'
import type { OrderStatus } from '@/core/trade/order-status'
import type { Funds } from '@/payment/payable'
import type { AdvanceReceipt } from '@/payment/receipts'

/** What the lists and the detail both know of an order. */
export interface Order extends Funds {
  orderNo: string
  status: OrderStatus
  statusDesc?: string
  /** How the goods come, in words: "送货上门". Bought product coupons have a text with "产品券". */
  deliveryType?: string
  /** An art-paint order: the step of its payment. */
  fwPayType?: string
  /** Its goods come from a contract for a building project. */
  isEngineeringOrder?: boolean
  /** The order that this one adds to. */
  priRepmentOrdNo?: string
  /** Milliseconds until an unpaid order closes by itself. */
  endTime?: number
  isEvaluated?: boolean
  /** The user has just paid, received or cancelled it: except for ordering the same again, the server says what he can do next. */
  isSettled?: boolean
  /** 2: promotions count for the whole order, whose groups are returned whole. */
  returnWay?: number | string

  // People
  customerId?: number | string
  customerName?: string
  customerPhone?: string
  /** The customer's store or decoration company. */
  storeName?: string
  salesConsultName?: string
  ownerName?: string
  creatorName?: string
  creatorOrderIdentityType?: number | string
  /** The customer manager who has placed it for a small decoration company. */
  empId?: number | string
  /** False when the customer belongs to another customer manager. */
  ascriptionSeller?: boolean

  // Money
  amountPayable?: number | string
  amountPayable1?: number | string
  isCashDelivery?: boolean
  payWarrant?: boolean
  isZKZY?: boolean
  advOrderList?: AdvanceReceipt[]
}

/** An order as a card of the lists shows it. */
export interface ListedOrder extends Order {
  goodsImgList?: (string | undefined)[]
  count?: number | string
  orderAmountSubtotal?: number | string
  shippingAddress?: string
  estateInfo?: string
  /** The art-paint service behind the order. */
  artLacquerNo?: string
  contractNo?: string
}

/** Product coupons were bought: nothing is delivered. */
export const isCouponOrder = ({ deliveryType = '' }: Pick<Order, 'deliveryType'>) =>
  deliveryType.includes('产品券')

/** An order whose time runs out is still the same one. */
export const withoutTime = (order?: Order) => ({ ...order, endTime: undefined })

/** The lists that staff have of orders to pay for their customers: those still open, and those paid. */
export type ForAnother = 'dai' | 'yi'

/** What goods of a building project's contract cost: the price depends on all that was shipped so far. */
export interface ContractLine {
  skuName?: string
  sku?: string
  totalShippingQty?: Amount
  settlementPrice?: Amount
  totalSettlementPrice?: Amount
  paidMoney?: Amount
  shippingQty?: Amount
  transactionPrice?: Amount
  /** What is to be paid now; below 0 when money goes back. */
  totalTransactionPrice?: Amount
}
