import type { Amount } from '@/core/texts/format'
import type { Page } from '@/core/server/request'
import { userHas } from '@/core/rules'
import type { LineKey } from '@/ui/row-keys'

// Debts and repayments, as they are added up: by customer manager, and for each of them by member.

/** What the server has added up for somebody: debts, or repayments. */
export type Total = 'arrearageMoney' | 'repaymentMoney'

export type Seller = Partial<Record<Total, Amount>> & {
  sellerId: number
  sellerName?: string
  sellerMobile?: string
}

export type Member = Partial<Record<Total, Amount>> & {
  customerId: number
  /** XZ: a small decoration company; HY: a member. */
  customerType: string
  customerName?: string
}

export const isSellers = (one: Seller | Member): one is Seller => 'sellerId' in one

/** A decoration company can have the number of a member. */
export const personKey = (one: Seller | Member) =>
  isSellers(one) ? one.sellerId : one.customerId && `${one.customerType} ${one.customerId}`

/** The tabs that show people. Under somebody who only sells there is nobody. */
export const peopleTabs = () => ({
  members: '会员明细',
  ...(!userHas('sellerType', 'SELLER') && { sellers: '导购明细' }),
})

/** What tells debts from repayments where people unfold into orders. PeopleList.vue shows it. */
export interface Unfolding<Order> {
  total: Total
  /** The members of a customer manager, and the orders of a member. Both come in pages of six. */
  members: (page: number, seller: Seller) => Promise<Page<Member> | undefined>
  orders: (page: number, member: Member) => Promise<Page<Order> | undefined>
  key: LineKey<Order>
}

export const unfoldedSize = 6
