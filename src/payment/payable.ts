import { withFlags, withNumbers } from '@/core/server/answers'
import { tellNews } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import type { AdvanceReceipt, CreditAccount } from './receipts'

/** Balances and credit that may pay an order, as the server sends them with it. */
export interface Funds {
  /** Of the member. */
  preDeposit?: number
  /** Of the small decoration company that a customer manager orders for. */
  companyStorePreDeposit?: number
  /** Of the customer manager's store, or of the project manager's company. */
  stPreDeposit?: number
  /** The customer manager's own. */
  sellerPreDeposit?: number
  /** The credit of the decoration company. */
  stCreditMoney?: number
  /** The credit limit of the customer manager. */
  creditMoney?: number
  creditLimitDOList?: CreditAccount[]
}

/** What the server answers to a new order. It is there even where the answer lacks its number or what it costs. */
export interface CreatedOrder extends Funds {
  orderNumber?: string
  amountPayable?: number
  /** What the people of the Chengdu home-decoration unit who may pay see and pay in its place. */
  amountPayable1?: number
  /** False when it waits for its payment. */
  isPayUp?: boolean
  /** It can be paid on delivery. */
  isCashDelivery?: boolean
  /** The customer lets the customer manager pay from his pre-deposit. */
  payWarrant?: boolean
  /** The goods are earmarked for an activity. */
  isZKZY?: boolean
}

/** An order, new or not, with what decides how it is paid. An empty text is no amount. */
export function readPayable<T>(sent: T) {
  const ofOrder = ['isPayUp', 'isCashDelivery', 'payWarrant', 'isZKZY', 'isUseEmpCredit', 'isUseStorePre']
  const ofCreditAccount = 'status'
  const read = withFlags(sent, [...ofOrder, ofCreditAccount])
  return withNumbers(read, ['amountPayable1'])
}

/** An order that waits for its payment, as the pay sheet takes it. */
export interface Payable extends CreatedOrder {
  orderNumber: string
  amountPayable: number
  /** The kind of customer whom store staff order for. */
  customerType?: string
  /** Product coupons are bought; with "deposit" only a part is paid now. */
  coupons?: 'whole' | 'deposit'
  /** Goods of a contract, which have just been ordered. */
  isShipment?: boolean
  /** An art-paint order: it is paid step by step. */
  fwPayType?: string
  artLacquerNo?: string
  /** Opened from the orders that staff pay for their customers; the next two say which of their balances may pay it. */
  isForAnother?: boolean
  isUseEmpCredit?: boolean
  isUseStorePre?: boolean
  advOrderList?: AdvanceReceipt[]
  /** The receipt with a subsidy part that was chosen for this order. */
  subsidyReceipt?: string
  /** The credit fund of the project manager's company, as the order was priced with it. */
  storeCreditMoney?: number
}

/** Catches what a question about an order throws. After a refusal all screens show the order as others have left it. */
export const tellIfRefused = (orderNumber: string) => (error: unknown) => {
  if (error instanceof Refusal) tellNews('order', orderNumber)
  throw error
}

/** The step of art paint that an order pays: each try has an order of its own. */
export const artStepsOf = ({ artLacquerNo, fwPayType }: Pick<Payable, 'artLacquerNo' | 'fwPayType'>) =>
  artLacquerNo && fwPayType ? [`art ${artLacquerNo} ${fwPayType}`] : []

/** Earmarked goods are settled by the cashier. */
export const forCashier = '“专供商品订单”，请联系收银处理哦！'

/** Where the sheet stands: some of its rules differ. */
export type PaySurface = 'order' | 'artPaint' | 'orderList' | 'orderDetail'

/** How the user has left the sheet. "unanswered": the payment may have gone through. */
export type PayOutcome = 'paid' | 'onDelivery' | 'later' | 'unanswered'
