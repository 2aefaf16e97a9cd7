import type { Amount } from '@/core/format'
import { post, Refusal, type Page } from '@/core/request'
import { me } from '@/core/user'
import type { AdvanceReceipt } from '@/payment/receipts'
import { unfoldedSize, type Member, type Seller, type Unfolding } from './people'

// What customers owe.

export interface Debt {
  orderNumber: string
  /** COUPON: product coupons were bought. */
  orderType?: string
  arrearageMoney: number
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
type Answer<Row> = OwnFunds & { arrearageList?: Page<Row> | Row[] }

async function ask<Row>(path: string, fields: object): Promise<Page<Row> & OwnFunds> {
  const content = await post<Answer<Row> | undefined>(path, fields)
  // Nothing at all doesn't mean that nobody owes anything.
  if (!content) throw new Refusal({ code: 0 })
  const { arrearageList = [], ...funds } = content
  return { ...(Array.isArray(arrearageList) ? { list: arrearageList } : arrearageList), ...funds }
}

/** What a page is asked for by; without a search nothing is said of it. */
const question = (page: number, info: string) => ({
  identityType: me().identityType,
  page,
  size: 10,
  info: info || undefined,
})

/** The user's own debts and those of his sellers, those of members, and those by customer manager. */
export const findDebts = (page: number, info = '') =>
  ask<Debt>('/app/seller/arrearsAudit/list', { userID: me().userId, ...question(page, info) })
export const findMembers = (page: number, info = '') =>
  ask<Member>('/app/seller/arrearsAudit/customer/list', { userId: me().userId, ...question(page, info) })
export const findSellers = (page: number, info = '') =>
  ask<Seller>('/app/seller/arrearsAudit/seller/list', { userID: me().userId, ...question(page, info) })

/** What everybody owes together: to the user, or to his store. */
export const findTotal = async (type: 'EMPLOYEE' | 'STORE') =>
  (
    await post<{ arrearageNum?: Amount } | undefined>('/app/seller/arrearsAudit/storeOrSalaer/num', {
      userId: me().userId,
      type,
    })
  )?.arrearageNum

export const unfoldedDebts: Unfolding<Debt> = {
  total: 'arrearageMoney',
  members: (page, { sellerId: userId }) =>
    ask('/app/seller/arrearsAudit/customer/list', {
      userId,
      identityType: me().identityType,
      page,
      size: unfoldedSize,
    }),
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
