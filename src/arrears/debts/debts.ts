import { idOf, withFlags, withNumbers } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { post, Refusal, type Page } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import type { AdvanceReceipt } from '@/payment/receipts'
import type { Due, Limit } from '../due'
import { unfoldedSize, type Member, type Seller, type Unfolding } from '../people'

// What customers owe.

export interface Debt {
  orderNumber: string
  /** COUPON: product coupons were bought. */
  orderType?: string
  arrearageMoney?: number
  customerName?: string
  sellerId: number
  /** ZS: a decoration company. */
  storeType?: string
  /** What was taken for the order from the credit limit of its customer manager, and from that of a small firm. */
  empCreditMoney?: number
  stCreditMoney?: number
  /** What the small firm can still take from its own. */
  stCreditMoneyAvailable?: number
  /** It can't be repaid yet, as the order is not finished. */
  repaymentable?: boolean
  advOrderList?: AdvanceReceipt[]
  /** The goods are earmarked for an activity. */
  isZKZY?: boolean
}

/** Balances from which the user can repay. */
export interface OwnFunds {
  sellerPreDeposit?: Amount
  empCreditMoney?: Amount
}

/** A list of debts comes as it is, or in pages. */
export type Owed<Row> = OwnFunds & { arrearageList?: Page<Row> | Row[] }

/** Of these it matters whether they are 0. */
const credits = ['arrearageMoney', 'empCreditMoney', 'stCreditMoney', 'stCreditMoneyAvailable']

async function ask<Row>(path: string, fields: object): Promise<Page<Row> & OwnFunds> {
  const answer = await post<Owed<Row> | undefined>(path, fields)
  const content = withFlags(withNumbers(answer, credits), ['repaymentable', 'isZKZY'])
  // Nothing at all doesn't mean that nobody owes anything.
  if (!content) throw new Refusal({ code: 0 })
  const { arrearageList = [], ...funds } = content
  return { ...(Array.isArray(arrearageList) ? { list: arrearageList } : arrearageList), ...funds }
}

/** What a page is asked for by, or all at once; without a search nothing is said of it. */
const question = (page: number | undefined, info: string) => ({
  page,
  size: page && 10,
  info: info || undefined,
})

/** Whether it is a debt of the user's own customer, and not of a colleague's. */
export const isOwn = ({ sellerId }: Debt) => String(sellerId) === String(me().userId)

/** The user's own debts, then those of his sellers. */
export async function findDebts(page: number | undefined, info = '') {
  const answer = await ask<Debt>('/app/seller/arrearsAudit/list', {
    ...meAsUserID(),
    ...question(page, info),
  })
  const { list = [] } = answer
  return { ...answer, list: [...list.filter(isOwn), ...list.filter(debt => !isOwn(debt))] }
}
/** What is owed by member, and by customer manager. */
export const findMembers = (page: number, info = '') =>
  ask<Member>('/app/seller/arrearsAudit/customer/list', { ...me(), ...question(page, info) })
export const findSellers = (page: number, info = '') =>
  ask<Seller>('/app/seller/arrearsAudit/seller/list', { ...meAsUserID(), ...question(page, info) })

export interface OwedInAll {
  arrearageNum?: Amount
}

/** What everybody owes together: to the user, or to his store. */
export async function findTotal(type: 'EMPLOYEE' | 'STORE') {
  const fields = { userId: me().userId, type }
  const path = '/app/seller/arrearsAudit/storeOrSalaer/num'
  return (await post<OwedInAll | undefined>(path, fields))?.arrearageNum ?? 0
}

export const unfoldedDebts: Unfolding<Debt> = {
  total: 'arrearageMoney',
  members: (page, { sellerId: userId }) =>
    ask('/app/seller/arrearsAudit/customer/list', { ...me(), userId, page, size: unfoldedSize }),
  orders: (page, { customerId, customerType }) =>
    ask('/app/seller/arrearsAudit/order/list', {
      customerId,
      customerType,
      page,
      size: unfoldedSize,
      info: page > 1 ? '' : undefined,
    }),
  key: ({ orderNumber }) => orderNumber,
}

/** Product coupons that were bought for a deposit, and the rest is still owed to the store. */
export const isDeposit = ({ orderType, storeType, empCreditMoney, stCreditMoney }: Debt) =>
  orderType === 'COUPON' && (storeType === 'ZS' ? stCreditMoney : empCreditMoney) === 0

/** The user can repay it now. Without its number nobody knows what is paid, and without an amount he would not. */
export const isRepayable = (debt: Debt) =>
  isOwn(debt) &&
  debt.repaymentable !== false &&
  Number(debt.arrearageMoney) > 0 &&
  idOf(debt.orderNumber) !== undefined

/** What is still owed for coupons can be taken from credit limits, but only whole. */
function limitsFor({ orderType, empCreditMoney, stCreditMoney, stCreditMoneyAvailable }: Debt): Limit[] {
  if (orderType !== 'COUPON' || empCreditMoney !== 0 || stCreditMoney !== 0) return []
  return stCreditMoneyAvailable ? ['EMP_CREDIT', 'STORE_CREDIT_MONEY'] : ['EMP_CREDIT']
}

/** A debt as the user repays it: whole, or a part. */
export function dueOf(debt: Debt, { sellerPreDeposit, empCreditMoney }: OwnFunds, part?: number): Due {
  const { orderNumber: number, arrearageMoney: owed = 0, advOrderList, isZKZY } = debt
  return {
    kind: 'debt',
    number,
    owed,
    amount: part ?? owed,
    limits: part === undefined ? limitsFor(debt) : [],
    balances: {
      SELLER_PREPAY: sellerPreDeposit,
      EMP_CREDIT: empCreditMoney,
      STORE_CREDIT_MONEY: debt.stCreditMoneyAvailable,
    },
    advOrderList,
    isZKZY,
  }
}
