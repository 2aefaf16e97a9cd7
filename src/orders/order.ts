import type { Amount } from '@/core/texts/format'
import type { OrderStatus } from '@/core/trade/order-status'
import type { Funds } from '@/payment/payable'
import type { AdvanceReceipt } from '@/payment/receipts'

/** The fields of an order that both its card in a list and its own screen have. */
export interface CustomerOrder extends Funds {
  orderNo: string
  status: OrderStatus
  statusDesc?: string
  /** The way of delivery as a text, such as "送货上门". For product coupons the text contains "产品券". */
  deliveryType?: string
  /** The payment step of an art-paint order, such as `DEPOSIT_ORDER`. Other orders have none. */
  fwPayType?: string
  /** The goods are shipped under a contract for a building project. */
  isEngineeringOrder?: boolean
  /** The number of the original order, if this order adds goods to it. */
  priRepmentOrdNo?: string
  /** Milliseconds until an unpaid order is cancelled automatically. */
  endTime?: number
  isEvaluated?: boolean
  /**
   * Set by the app after the user has paid, received or cancelled the order. Until the order is loaded again, the user
   * can only order the same goods again.
   */
  isSettled?: boolean
  /** 2: promotions count for the whole order, so their goods can only be returned in whole groups. */
  returnWay?: number | string

  // People
  customerId?: number | string
  customerName?: string
  customerPhone?: string
  /** The name of the customer's store or decoration company. */
  storeName?: string
  salesConsultName?: string
  ownerName?: string
  creatorName?: string
  creatorOrderIdentityType?: number | string
  /** The customer manager who has placed the order for a small decoration company. */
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

/** An order with the fields that its card in a list needs. */
export interface OrderSummary extends CustomerOrder {
  goodsImgList?: (string | undefined)[]
  count?: number | string
  orderAmountSubtotal?: number | string
  shippingAddress?: string
  estateInfo?: string
  /** The number of the art-paint service (服务单号) that the order belongs to. */
  artLacquerNo?: string
  contractNo?: string
}

/** Returns whether the order buys product coupons. Nothing is delivered then. */
export const isCouponOrder = ({ deliveryType = '' }: Pick<CustomerOrder, 'deliveryType'>) =>
  deliveryType.includes('产品券')

/** Removes the remaining time, which always changes. The app compares the rest to find out if the order has changed. */
export const withoutTimeLeft = (order?: CustomerOrder) => ({ ...order, endTime: undefined })

/** The two lists of orders that staff pay for their customers. `dai`: unpaid orders; `yi`: paid orders. */
export type CustomerPaymentList = 'dai' | 'yi'

/** The price of goods under a contract for a building project. It depends on everything that was shipped before. */
export interface ContractGoodsPrice {
  skuName?: string
  sku?: string
  totalShippingQty?: Amount
  settlementPrice?: Amount
  totalSettlementPrice?: Amount
  paidMoney?: Amount
  shippingQty?: Amount
  transactionPrice?: Amount
  /** The amount to be paid now. It is negative if the customer gets money back. */
  totalTransactionPrice?: Amount
}
