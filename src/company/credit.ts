import { requiredAmount, yuanAsReceived } from '@/core/server/answers'
import { withoutFractionalSeconds } from '@/core/texts/dates'
import { yuan, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { facts } from '@/ui/facts'
import type { SentAccountChange } from '@/wallet/accounts/changes'

// The credit (信用金) of a decoration company, and its price rebates (现金返利).

/** The path of the request for each log, by the title of its tab. */
export const creditLogPaths: Record<string, string> = {
  信用金: '/app/employee/creditMoney/log',
  现金返利: '/app/employee/subvention/log',
}

export const findRebateBalance = async () =>
  requiredAmount((await post<Amount>('/app/store/subvention/balance', me())) || 0)

interface SentCreditChange extends SentAccountChange {
  createTime?: string
  referenceNumber?: string
  type?: string
}

export const readCreditChange = ({ createTime, referenceNumber, changeMoney, type }: SentCreditChange) => ({
  time: withoutFractionalSeconds(createTime),
  orderNumber: referenceNumber,
  money: changeMoney,
  type,
})

type CreditChange = ReturnType<typeof readCreditChange>

/** The kinds of changes that take credit away. The server sends all amounts without a sign. */
const deductionTypes = ['订单消费', '签约额度扣减', '账单还款']

export function creditChangeFacts({ time, orderNumber, money, type = '' }: CreditChange) {
  const isTaken = deductionTypes.includes(type)
  const sign = money && money > 0 ? (isTaken ? '-' : '+') : ''
  return facts([
    { label: '变更日期', value: time ?? '' },
    orderNumber && { label: '订单编号', value: orderNumber },
    {
      label: '变更金额',
      value: sign + (Number(money) ? yuan(money) : yuanAsReceived(money, '--')),
      marked: isTaken ? 'contrary' : true,
    },
    { label: '变更方式', value: type },
  ])
}

/** Shows the amount as the server has sent it. */
export const rebateChangeFacts = ({ time, money, type = '' }: CreditChange) => [
  { label: type, value: `${money ?? ''}`, marked: true },
  { label: '', value: time ?? '' },
]
