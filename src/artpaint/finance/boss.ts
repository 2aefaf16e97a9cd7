import { moneyText, sum, yuan } from '@/core/texts/format'
import { payAtOnce } from '@/core/money/payments'
import { me } from '@/core/user'
import type { LeftPayment } from './payment'

// The boss of a franchise store pays the company at a dealer's prices.

export interface Terms {
  least: number
  most: number
  /** There is one amount, and nothing to enter. */
  isFixed: boolean
  /** Nothing is paid: what there is, is settled with the tail. */
  isFree: boolean
  /** Beside the amount. */
  note: string
  formula?: string
}

export function termsOf({ orderType, jxMinPayMoney, jxOrderMoney }: LeftPayment): Terms {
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

export const isOutside = (amount: number, { least, most }: Terms) => {
  if (amount < least) return `您输入的金额小于最低付款金额${least}元，请重新输入！`
  return amount > most && `您输入的金额不能大于付款金额${most}元，请重新输入！`
}

export const payFromDeposit = ({ orderNo }: LeftPayment, payAmount: number) =>
  payAtOnce('/app/order/handle/payCredit', {
    ...me(),
    payType: 'ST_PREPAY',
    orderNumber: orderNo,
    payAmount,
  })

/** Nothing is to be paid now, or the tail has come to less than nothing. */
export const settleWithoutPaying = ({ orderNo, orderType, fwOrderNo }: LeftPayment) =>
  payAtOnce('/app/artLacquer/tailOrderReturnMoney', {
    ...me(),
    orderNumber: orderNo,
    fwPayType: orderType,
    fwOrderNo,
  })

/** The money goes back the way it came. */
export const askForRefund = (payment: LeftPayment) =>
  payment.orderType === 'TAIL_ORDER' && payment.status === 'UNPAID'
    ? settleWithoutPaying(payment)
    : payAtOnce('/app/artLacquer/cancelUnpaidInfoOfOnline', { ...me(), orderNumber: payment.orderNo })
