import { maskedPhone } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { isOfOtherSeller } from '@/orders/facts'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import { changesOf } from '@/wallet/accounts/changes'

// The credit limit of a customer manager.

export interface CreditBalance {
  /** The fixed part of the limit, and what is added to it for a while. */
  limitBalance?: number
  tempBalance?: number
  availableBalance?: number
}

export interface CreditChange {
  createTime?: string
  /** ORD_ADJUSTMENT: an order and its customer stand behind it. */
  kind?: string
  changeType?: string
  /** Of the order. */
  referenceNumber?: string
  customerName?: string
  customerPhone?: string
  /** False: the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  /** In words. */
  type?: string
  changeMoney?: number
}

export const findCredit = () => post<CreditBalance | undefined>('/app/employee/creditMoney/balance', me())

export const findCreditChanges = (page: number) =>
  changesOf({ path: '/app/employee/seller/creditMoney/log' }, page, (change: CreditChange) => change)

export function changeCard(change: CreditChange): Card {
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
              phone: maskedPhone(customerPhone, isOfOtherSeller(change)),
            },
          ])
        : [],
    // As it is sent.
    total: { label: type, text: `¥${changeMoney || '--'}`, isSettled: true },
  }
}

/** The limit itself was changed: no order stands behind it. */
const adjustments = [
  'TEMPORARY_ADJUSTMENT',
  'FIXEDAMOUNT_ADJUSTMENT',
  'AVALIABLED_CHANGE_BY_FIXE',
  'AVALIABLED_CHANGE_BY_TEMP',
  'ADMIN_RECHARGE',
  'TEMPORARY_CLEAR',
]

/** The order to which a change leads. */
export const orderBehind = ({ changeType = '', referenceNumber }: CreditChange) =>
  adjustments.includes(changeType) ? undefined : referenceNumber
