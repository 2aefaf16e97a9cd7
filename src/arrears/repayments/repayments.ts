import type { Amount } from '@/core/texts/format'
import { post, type Page } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import { unfoldedSize, type Member, type Seller, type Unfolding } from '../people'

// What customers have repaid.

export interface Repayment {
  orderNumber: string
  repaymentTime?: string
  customerName?: string
  repaymentMoney: Amount
}

/** One of a member's. */
export type MemberRepayment = Omit<Repayment, 'customerName'> & { id: number }

/** One in full. */
export interface RepaymentDetail extends Repayment {
  /** How it was paid, in words. */
  repaymentType?: string
  repaymentNumber?: string
  customerPhone?: string
}

const ask = <Row>(path: string, fields: object) => post<Page<Row> | undefined>(path, fields)

/** A month like "2026-03"; to the server each has 31 days. */
const within = (month: string) => ({ startTime: `${month}-01`, endTime: `${month}-31` })

/** Those of a month, or all; those of members, and those by customer manager. */
export const findRepayments = (page: number, month?: string) =>
  ask<Repayment>('/app/seller/arrearsAudit/repayment/list', {
    ...meAsUserID(),
    page,
    size: 10,
    ...(month && within(month)),
  })
export const findMembers = (page: number, month: string) =>
  ask<Member>('/app/seller/arrearsAudit/seller/repayment/list', { ...me(), page, size: 10, ...within(month) })
export const findSellers = (page: number, month: string) =>
  ask<Seller>('/app/seller/arrearsAudit/supervisor/repayment/list', {
    ...me(),
    page,
    size: 10,
    ...within(month),
  })

/** The newest repayment of an order. */
export const findRepayment = (orderNumber: string) =>
  post<RepaymentDetail | undefined>('/app/seller/arrearsAudit/repayment/detail', {
    ...meAsUserID(),
    orderNumber,
  })

export const unfoldedRepayments = (month: string): Unfolding<MemberRepayment> => ({
  total: 'repaymentMoney',
  members: (page, { sellerId: userId }) =>
    ask('/app/seller/arrearsAudit/seller/repayment/list', {
      ...me(),
      userId,
      ...within(month),
      page,
      size: unfoldedSize,
    }),
  orders: (page, { customerId, customerType }) =>
    ask('/app/seller/arrearsAudit/seller/repaymentOrder/list', {
      customerId,
      customerType,
      ...within(month),
      page,
      size: unfoldedSize,
    }),
  key: ({ id }) => id,
})
