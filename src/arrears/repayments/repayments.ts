import type { Amount } from '@/core/texts/format'
import { post, type ListPage } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import { unfoldedPageSize, type ArrearsMember, type ArrearsSeller, type PeopleSource } from '../people'

// Repayments of debts by customers.

export interface DebtRepayment {
  orderNumber: string
  repaymentTime?: string
  customerName?: string
  repaymentMoney: Amount
}

/** A repayment in the list of a single member. */
export type MemberRepayment = Omit<DebtRepayment, 'customerName'> & { id: number }

export interface RepaymentDetail extends DebtRepayment {
  /** How the customer has paid, as a Chinese text. */
  repaymentType?: string
  repaymentNumber?: string
  customerPhone?: string
}

const askForPage = <Row>(path: string, fields: object) => post<ListPage<Row> | undefined>(path, fields)

/** Returns the first and the last day of a month like "2026-03". The server accepts 31 days for each month. */
const monthFields = (month: string) => ({ startTime: `${month}-01`, endTime: `${month}-31` })

/** Without a month, loads all repayments. */
export const findRepayments = (page: number, month?: string) =>
  askForPage<DebtRepayment>('/app/seller/arrearsAudit/repayment/list', {
    ...meAsUserID(),
    page,
    size: 10,
    ...(month && monthFields(month)),
  })
export const findRepaymentsByMember = (page: number, month: string) =>
  askForPage<ArrearsMember>('/app/seller/arrearsAudit/seller/repayment/list', {
    ...me(),
    page,
    size: 10,
    ...monthFields(month),
  })
export const findRepaymentsBySeller = (page: number, month: string) =>
  askForPage<ArrearsSeller>('/app/seller/arrearsAudit/supervisor/repayment/list', {
    ...me(),
    page,
    size: 10,
    ...monthFields(month),
  })

export const findNewestRepayment = (orderNumber: string) =>
  post<RepaymentDetail | undefined>('/app/seller/arrearsAudit/repayment/detail', {
    ...meAsUserID(),
    orderNumber,
  })

export const repaymentSource = (month: string): PeopleSource<MemberRepayment> => ({
  total: 'repaymentMoney',
  members: (page, { sellerId: userId }) =>
    askForPage('/app/seller/arrearsAudit/seller/repayment/list', {
      ...me(),
      userId,
      ...monthFields(month),
      page,
      size: unfoldedPageSize,
    }),
  orders: (page, { customerId, customerType }) =>
    askForPage('/app/seller/arrearsAudit/seller/repaymentOrder/list', {
      customerId,
      customerType,
      ...monthFields(month),
      page,
      size: unfoldedPageSize,
    }),
  key: ({ id }) => id,
})
