import { firstId, withBooleans, withNumbers } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { post, Refusal, type ListPage } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import type { AdvanceReceipt } from '@/payment/receipts'
import type { RepaymentDue, CreditLimitKind } from '../due'
import { unfoldedPageSize, type ArrearsMember, type ArrearsSeller, type PeopleSource } from '../people'

// A debt is the unpaid part of a customer's order.

export interface Debt {
  orderNumber: string
  /** `COUPON`: the customer has bought product coupons. */
  orderType?: string
  arrearageMoney?: number
  customerName?: string
  sellerId: number
  /** `ZS`: a decoration company. */
  storeType?: string
  /** The part that was paid from the credit limit of the customer manager. */
  empCreditMoney?: number
  /** The part that was paid from the credit limit of a small decoration company. */
  stCreditMoney?: number
  /** What is left of the credit limit of the small decoration company. */
  stCreditMoneyAvailable?: number
  /** False while the order isn't finished: the debt can't be repaid yet. */
  repaymentable?: boolean
  advOrderList?: AdvanceReceipt[]
  /** Whether only earmarked money can pay this debt. */
  isZKZY?: boolean
}

/** The balances from which the user can repay debts. */
export interface OwnFunds {
  sellerPreDeposit?: Amount
  empCreditMoney?: Amount
}

/** The server sends all debts at once, or a page of them. */
export type DebtsAnswer<Row> = OwnFunds & { arrearageList?: ListPage<Row> | Row[] }

/** The app compares these amounts with 0, so it turns them into numbers. */
const amountFields = ['arrearageMoney', 'empCreditMoney', 'stCreditMoney', 'stCreditMoneyAvailable']

async function askForDebts<Row>(path: string, fields: object): Promise<ListPage<Row> & OwnFunds> {
  const answer = await post<DebtsAnswer<Row> | undefined>(path, fields)
  const content = withBooleans(withNumbers(answer, amountFields), ['repaymentable', 'isZKZY'])
  // An empty answer is a failure. It doesn't mean that nobody owes anything.
  if (!content) throw new Refusal({ code: 0 })
  const { arrearageList = [], ...funds } = content
  return { ...(Array.isArray(arrearageList) ? { list: arrearageList } : arrearageList), ...funds }
}

/** Returns the request fields for a page and a search. Without a page, the server sends everything. */
const listFields = (page: number | undefined, info: string) => ({
  page,
  size: page && 10,
  info: info || undefined,
})

/** Returns whether a customer of the user owes this, not a customer of a colleague. */
export const isOwnDebt = ({ sellerId }: Debt) => String(sellerId) === String(me().userId)

/** Debts of the user's own customers come first, then those of colleagues' customers. */
export async function findDebts(page: number | undefined, info = '') {
  const answer = await askForDebts<Debt>('/app/seller/arrearsAudit/list', {
    ...meAsUserID(),
    ...listFields(page, info),
  })
  const { list = [] } = answer
  return { ...answer, list: [...list.filter(isOwnDebt), ...list.filter(debt => !isOwnDebt(debt))] }
}
/** Loads the total that each member owes. */
export const findDebtsByMember = (page: number, info = '') =>
  askForDebts<ArrearsMember>('/app/seller/arrearsAudit/customer/list', { ...me(), ...listFields(page, info) })
/** Loads the total that the customers of each customer manager owe. */
export const findDebtsBySeller = (page: number, info = '') =>
  askForDebts<ArrearsSeller>('/app/seller/arrearsAudit/seller/list', {
    ...meAsUserID(),
    ...listFields(page, info),
  })

export interface DebtTotalAnswer {
  arrearageNum?: Amount
}

/** Loads the total that all customers owe to the user (`EMPLOYEE`) or to the user's store (`STORE`). */
export async function findDebtTotal(type: 'EMPLOYEE' | 'STORE') {
  const fields = { userId: me().userId, type }
  const path = '/app/seller/arrearsAudit/storeOrSalaer/num'
  return (await post<DebtTotalAnswer | undefined>(path, fields))?.arrearageNum ?? 0
}

export const debtSource: PeopleSource<Debt> = {
  total: 'arrearageMoney',
  members: (page, { sellerId: userId }) =>
    askForDebts('/app/seller/arrearsAudit/customer/list', { ...me(), userId, page, size: unfoldedPageSize }),
  orders: (page, { customerId, customerType }) =>
    askForDebts('/app/seller/arrearsAudit/order/list', {
      customerId,
      customerType,
      page,
      size: unfoldedPageSize,
      info: page > 1 ? '' : undefined,
    }),
  key: ({ orderNumber }) => orderNumber,
}

/**
 * Returns whether the customer has paid only a deposit for product coupons. If a credit limit has paid the rest,
 * returns false: the debt is then listed with the orders.
 */
export const isCouponDeposit = ({ orderType, storeType, empCreditMoney, stCreditMoney }: Debt) =>
  orderType === 'COUPON' && (storeType === 'ZS' ? stCreditMoney : empCreditMoney) === 0

/**
 * Returns whether the user can repay this debt now. Without an order number and an amount, it isn't clear what is paid.
 */
export const isRepayableDebt = (debt: Debt) =>
  isOwnDebt(debt) &&
  debt.repaymentable !== false &&
  Number(debt.arrearageMoney) > 0 &&
  firstId(debt.orderNumber) !== undefined

/** Returns the credit limits that can pay this debt. They only pay for product coupons, and only the whole debt. */
function usableLimits({
  orderType,
  empCreditMoney,
  stCreditMoney,
  stCreditMoneyAvailable,
}: Debt): CreditLimitKind[] {
  if (orderType !== 'COUPON' || empCreditMoney !== 0 || stCreditMoney !== 0) return []
  return stCreditMoneyAvailable ? ['EMP_CREDIT', 'STORE_CREDIT_MONEY'] : ['EMP_CREDIT']
}

/** Returns the data for RepaymentSheet.vue. Without `part`, the user repays the whole debt. */
export function debtDue(
  debt: Debt,
  { sellerPreDeposit, empCreditMoney }: OwnFunds,
  part?: number,
): RepaymentDue {
  const { orderNumber: number, arrearageMoney: owed = 0, advOrderList, isZKZY } = debt
  return {
    kind: 'debt',
    number,
    owed,
    amount: part ?? owed,
    limits: part === undefined ? usableLimits(debt) : [],
    balances: {
      SELLER_PREPAY: sellerPreDeposit,
      EMP_CREDIT: empCreditMoney,
      STORE_CREDIT_MONEY: debt.stCreditMoneyAvailable,
    },
    advOrderList,
    isZKZY,
  }
}
