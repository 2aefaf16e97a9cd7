import { maskedPhone } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { hasCustomerOfOtherSeller } from '@/orders/facts'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import { loadAccountLog } from '@/wallet/accounts/changes'

// The credit limit of a customer manager.

export interface CreditBalance {
  /** The fixed part of the credit limit. */
  limitBalance?: number
  /** The part that was added to the credit limit for some time. */
  tempBalance?: number
  availableBalance?: number
}

export interface SellerCreditChange {
  createTime?: string
  /** `ORD_ADJUSTMENT`: an order of a customer has caused the change. */
  kind?: string
  changeType?: string
  /** The number of the order, if an order has caused the change. */
  referenceNumber?: string
  customerName?: string
  customerPhone?: string
  /** False if the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  /** The kind of change in Chinese, such as '订单消费'. */
  type?: string
  changeMoney?: number
}

export const findCreditLimit = () =>
  post<CreditBalance | undefined>('/app/employee/creditMoney/balance', me())

export const findCreditChanges = (page: number) =>
  loadAccountLog(
    { path: '/app/employee/seller/creditMoney/log' },
    page,
    (change: SellerCreditChange) => change,
  )

export function sellerCreditChangeCard(change: SellerCreditChange): Card {
  const {
    createTime,
    kind,
    referenceNumber,
    customerName = '',
    customerPhone,
    type = '',
    changeMoney,
  } = change
  return {
    title: createTime,
    facts:
      kind === 'ORD_ADJUSTMENT'
        ? facts([
            { label: '订单编号', value: referenceNumber ?? '' },
            {
              label: '顾客',
              value: customerName,
              leads: true,
              phone: maskedPhone(customerPhone, hasCustomerOfOtherSeller(change)),
            },
          ])
        : [],
    // The amount is shown exactly as the server sends it.
    total: { label: type, text: `¥${changeMoney || '--'}`, isSettled: true },
  }
}

/** The types of changes that no order has caused: the limit itself was changed. */
const limitAdjustments = [
  'TEMPORARY_ADJUSTMENT',
  'FIXEDAMOUNT_ADJUSTMENT',
  'AVALIABLED_CHANGE_BY_FIXE',
  'AVALIABLED_CHANGE_BY_TEMP',
  'ADMIN_RECHARGE',
  'TEMPORARY_CLEAR',
]

/** Returns the number of the order that has caused a change of the credit, if there is one. */
export const orderOfCreditChange = ({ changeType = '', referenceNumber }: SellerCreditChange) =>
  limitAdjustments.includes(changeType) ? undefined : referenceNumber
