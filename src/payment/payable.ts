import { withBooleans, withNumbers } from '@/core/server/answers'
import { tellChangeByOthers } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import type { AdvanceReceipt, CreditAccount } from './receipts'

/** The balances and the credit that can pay an order. The server sends them with the order. */
export interface Funds {
  /** The balance of the member. */
  preDeposit?: number
  /** The balance of the small decoration company that a customer manager orders for. */
  companyStorePreDeposit?: number
  /** The balance of the customer manager's store, or of the project manager's company. */
  stPreDeposit?: number
  /** The customer manager's own balance. */
  sellerPreDeposit?: number
  /** The credit of the decoration company. */
  stCreditMoney?: number
  /** The credit limit of the customer manager. */
  creditMoney?: number
  creditLimitDOList?: CreditAccount[]
}

/** The server's answer to a new order. The order exists even if its number or its amount is missing here. */
export interface CreatedOrder extends Funds {
  orderNumber?: string
  amountPayable?: number
  /**
   * The price for users who buy for a decoration company in the home-decoration unit of Chengdu. They see and pay it
   * instead of `amountPayable`.
   */
  amountPayable1?: number
  /** False while the order waits for its payment. */
  isPayUp?: boolean
  /** The customer can pay the driver on delivery. */
  isCashDelivery?: boolean
  /** The customer lets the customer manager pay from the customer's balance. */
  payWarrant?: boolean
  /** The goods belong to a promotion for which customers pay in advance (专款专用). */
  isZKZY?: boolean
}

/**
 * Converts the fields that decide how an order is paid to booleans and numbers. An empty text becomes `undefined`, not
 * an amount of 0.
 */
export function withParsedPaymentFields<T>(sent: T) {
  const ofOrder = ['isPayUp', 'isCashDelivery', 'payWarrant', 'isZKZY', 'isUseEmpCredit', 'isUseStorePre']
  const ofCreditAccount = 'status'
  const read = withBooleans(sent, [...ofOrder, ofCreditAccount])
  return withNumbers(read, ['amountPayable1'])
}

/** An order that waits for its payment, in the form that the pay sheet takes. */
export interface Payable extends CreatedOrder {
  orderNumber: string
  amountPayable: number
  /** The kind of customer that staff order for, such as "COMPANY" for a decoration company. */
  customerType?: string
  /** Set if the order buys product coupons. With "deposit", the customer pays only a part now. */
  coupons?: 'whole' | 'deposit'
  /** The order is a new shipment of goods from a contract. */
  isShipment?: boolean
  /** The step that this order pays, such as "FIRST_ORDER". Only art-paint orders are paid in steps. */
  fwPayType?: string
  artLacquerNo?: string
  /** Staff pay this order for their customer. */
  isForAnother?: boolean
  /**
   * The store's staff may pay this order from the customer manager's credit limit. Only used in the order's details.
   */
  isUseEmpCredit?: boolean
  /** The store's staff may pay this order from the store's balance. Only used in the order's details. */
  isUseStorePre?: boolean
  advOrderList?: AdvanceReceipt[]
  /** The number of the advance receipt with a government subsidy that the user has chosen for this order. */
  subsidyReceipt?: string
  /** The credit of the project manager's company. For a new order, without the part that this order already uses. */
  storeCreditMoney?: number
}

/**
 * Returns a callback for `catch`. If the server has refused a request about the order, all screens load the order
 * again. The callback throws the error again.
 */
export const renewOrderAfterRefusal = (orderNumber: string) => (error: unknown) => {
  if (error instanceof Refusal) tellChangeByOthers('order', orderNumber)
  throw error
}

/**
 * The list is empty for other orders. `payOnce` needs the key to prevent a second payment: each try to pay a step
 * creates an order with a new number.
 */
export const artStepPaymentKeys = ({
  artLacquerNo,
  fwPayType,
}: Pick<Payable, 'artLacquerNo' | 'fwPayType'>) =>
  artLacquerNo && fwPayType ? [`art ${artLacquerNo} ${fwPayType}`] : []

/** What staff read about goods with 专款专用: only a cashier takes the money for them. */
export const payAtCashierText = '“专供商品订单”，请联系收银处理哦！'

/** The screen that shows the pay sheet. Some rules differ between these screens. */
export type PaySurface = 'order' | 'artPaint' | 'orderList' | 'orderDetail'

/** How the user has left the pay sheet. "unanswered": the payment may have succeeded. */
export type PayOutcome = 'paid' | 'onDelivery' | 'later' | 'unanswered'
