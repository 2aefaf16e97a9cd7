import { amountIn, yuanAsSent } from '@/core/server/answers'
import { withoutFraction } from '@/core/texts/dates'
import { yuan, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { facts } from '@/ui/facts'
import type { SentChange } from '@/wallet/accounts/changes'

// What a decoration company may buy on credit, and what it gets back of the prices.

export const creditLogs: Record<string, string> = {
  信用金: '/app/employee/creditMoney/log',
  现金返利: '/app/employee/subvention/log',
}

export const findRebate = async () =>
  amountIn((await post<Amount>('/app/store/subvention/balance', me())) || 0)

interface SentCreditChange extends SentChange {
  createTime?: string
  referenceNumber?: string
  type?: string
}

export const readCreditChange = ({ createTime, referenceNumber, changeMoney, type }: SentCreditChange) => ({
  time: withoutFraction(createTime),
  orderNumber: referenceNumber,
  money: changeMoney,
  type,
})

type CreditChange = ReturnType<typeof readCreditChange>

/** Amounts come without a sign: the kind of change tells which way the money went. */
const taken = ['订单消费', '签约额度扣减', '账单还款']

export function creditFacts({ time, orderNumber, money, type = '' }: CreditChange) {
  const isTaken = taken.includes(type)
  const sign = money && money > 0 ? (isTaken ? '-' : '+') : ''
  return facts([
    { label: '变更日期', value: time ?? '' },
    orderNumber && { label: '订单编号', value: orderNumber },
    {
      label: '变更金额',
      value: sign + (Number(money) ? yuan(money) : yuanAsSent(money, '--')),
      marked: isTaken ? 'contrary' : true,
    },
    { label: '变更方式', value: type },
  ])
}

/** The amount stands as it came. */
export const rebateFacts = ({ time, money, type = '' }: CreditChange) => [
  { label: type, value: `${money ?? ''}`, marked: true },
  { label: '', value: time ?? '' },
]
