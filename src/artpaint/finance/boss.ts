import { moneyText, sum, yuan } from '@/core/texts/format'
import { payWithoutApp } from '@/core/money/payments'
import { me } from '@/core/user'
import type { DelegatedPayment } from './payment'

// The boss of a franchise store pays the company at the dealer's prices.

export interface BossPaymentTerms {
  least: number
  most: number
  /** Whether only one amount is possible. The boss then has nothing to enter. */
  isFixed: boolean
  /** Whether the boss pays nothing for this step. The last payment settles any rest. */
  isFree: boolean
  /** Shown below the field for the amount. */
  note: string
  formula?: string
}

export function bossPaymentTerms({
  orderType,
  jxMinPayMoney,
  jxOrderMoney,
}: DelegatedPayment): BossPaymentTerms {
  const least = sum([jxMinPayMoney])
  const most = sum([jxOrderMoney])
  if (orderType === 'FIRST_ORDER' && least <= 0 && most <= 0) {
    const note = most < 0 ? `(尾款结算${yuan(most)})` : ''
    return { least: 0, most: 0, isFixed: true, isFree: true, note }
  }
  const isOpen = ['INTENT_ORDER', 'DEPOSIT_ORDER', 'FIRST_ORDER'].includes(orderType) && least !== most
  if (!isOpen) return { least, most: least, isFixed: true, isFree: false, note: '' }
  const range = [Math.max(0, least), most].map(moneyText).join('，')
  const formula = orderType === 'FIRST_ORDER' ? '应付金额 = 经销价*作业面积*付首款的比例' : undefined
  return { least, most, isFixed: false, isFree: false, note: `[${range}]范围内`, formula }
}

export const amountRangeProblem = (amount: number, { least, most }: BossPaymentTerms) => {
  if (amount < least) return `您输入的金额小于最低付款金额${least}元，请重新输入！`
  return amount > most && `您输入的金额不能大于付款金额${most}元，请重新输入！`
}

export const payFromStorePreDeposit = ({ orderNo }: DelegatedPayment, payAmount: number) =>
  payWithoutApp('/app/order/handle/payCredit', {
    ...me(),
    payType: 'ST_PREPAY',
    orderNumber: orderNo,
    payAmount,
  })

/** Settles a payment without money from the boss: nothing is due, or the last payment is negative and goes back. */
export const settleWithoutPaying = ({ orderNo, orderType, fwOrderNo }: DelegatedPayment) =>
  payWithoutApp('/app/artLacquer/tailOrderReturnMoney', {
    ...me(),
    orderNumber: orderNo,
    fwPayType: orderType,
    fwOrderNo,
  })

/** Asks the server to pay the money back in the way in which it was paid. */
export const refundBoss = (payment: DelegatedPayment) =>
  payment.orderType === 'TAIL_ORDER' && payment.status === 'UNPAID'
    ? settleWithoutPaying(payment)
    : payWithoutApp('/app/artLacquer/cancelUnpaidInfoOfOnline', { ...me(), orderNumber: payment.orderNo })
