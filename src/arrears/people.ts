import type { Amount } from '@/core/texts/format'
import type { ListPage } from '@/core/server/request'
import { userHas } from '@/core/rules'
import type { LineKey } from '@/ui/row-keys'

// Debts and repayments, added up for each customer manager and for each member.

/** The server's field with the total of a person: debts or repayments. */
export type TotalField = 'arrearageMoney' | 'repaymentMoney'

export type ArrearsSeller = Partial<Record<TotalField, Amount>> & {
  sellerId: number
  sellerName?: string
  sellerMobile?: string
}

export type ArrearsMember = Partial<Record<TotalField, Amount>> & {
  customerId: number
  /** `XZ` is a small decoration company, `HY` a member. */
  customerType: string
  customerName?: string
}

export const isArrearsSeller = (one: ArrearsSeller | ArrearsMember): one is ArrearsSeller => 'sellerId' in one

/** A decoration company can have the same id as a member. */
export const personKey = (one: ArrearsSeller | ArrearsMember) =>
  isArrearsSeller(one) ? one.sellerId : one.customerId && `${one.customerType} ${one.customerId}`

/** Users who only sell get no tab with customer managers. */
export const memberAndSellerTabs = () => ({
  members: '会员明细',
  ...(!userHas('sellerType', 'SELLER') && { sellers: '导购明细' }),
})

/**
 * Tells PeopleList.vue which total belongs to a person, and how to load the rows below. There is one source for debts,
 * and one for repayments.
 */
export interface PeopleSource<Order> {
  total: TotalField
  /** Loads six members a page. */
  members: (page: number, seller: ArrearsSeller) => Promise<ListPage<ArrearsMember> | undefined>
  /** Loads six orders a page. */
  orders: (page: number, member: ArrearsMember) => Promise<ListPage<Order> | undefined>
  key: LineKey<Order>
}

export const unfoldedPageSize = 6
