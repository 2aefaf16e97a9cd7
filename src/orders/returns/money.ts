import { moneyText, minus, sum, times } from '@/core/texts/format'
import type { ContractLine } from '../order'
import type { ReturnOrder } from './return-order'
import type { GoodsGroup } from './returnable'

// What a return comes to, in words. The customer gets money back; for goods of a contract he may also have to pay more.

export interface Money {
  label: string
  text: string
  /** So is what the customer pays in addition. */
  isBlue?: boolean
  /** Not even a part of it is settled yet. */
  isOpen?: boolean
  /** How it came about. */
  lines?: ContractLine[]
}

const backInAll = '此订单退货，合计应退金额'

/** For the groups of promotions, and for the goods of a contract as a whole. */
const labels = {
  groups: {
    back: '此组商品应退金额：',
    due: '此组商品应加收金额：',
    dueInAll: '此订单退货，合计应加收金额',
  },
  contract: {
    back: '此合同商品退货，应退金额：',
    due: '此合同商品退货，应加收金额：',
    dueInAll: '此订单退货，合计补收金额',
  },
}
const labelsFor = (byGroup: boolean) => (byGroup ? labels.groups : labels.contract)

/** What goods of a contract come to; below zero for what goes back. */
export const dueOf = (lines: ContractLine[]) => sum(lines.map(line => line.totalTransactionPrice))

const unsigned = (amount: number) => moneyText(Math.abs(amount))

export function goodsMoney(lines: ContractLine[], byGroup: boolean): Money {
  const { back, due } = labelsFor(byGroup)
  const amount = dueOf(lines)
  const isDue = lines.length > 0 && amount >= 0
  const text = lines.length ? unsigned(amount) : '--'
  return { label: isDue ? due : back, text: byGroup ? `¥${text}` : text, isBlue: isDue, lines }
}

/** For the whole return; `due` is missing while it isn't known. */
export function totalMoney(due: number | undefined, byGroup: boolean): Money {
  if (due === undefined) return { label: backInAll, text: '--' }
  const label = due > 0 ? labelsFor(byGroup).dueInAll : backInAll
  // Only the total of groups has a colour for its sign.
  return byGroup
    ? { label, text: `¥${unsigned(due)}`, isBlue: due > 0 }
    : { label, text: moneyText(minus(0, due)) }
}

/** What a return has come to, once it was applied for. */
export function totalOf({ totalReturnPrice }: Pick<ReturnOrder, 'totalReturnPrice'>): Money {
  const total = sum([totalReturnPrice])
  const isBlue = total < 0
  return { label: isBlue ? '加收总额：' : '退款总额：', text: `¥${unsigned(total)}`, isBlue }
}

/** What goes back for goods that were sold by themselves. */
export const backFor = (groups: GoodsGroup[]) =>
  sum(
    groups
      .filter(({ isPromotion }) => !isPromotion)
      .flatMap(({ lines }) => lines.map(({ returnPrice, quantity }) => times(returnPrice, quantity))),
  )
