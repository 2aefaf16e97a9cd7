import { customerMoneyString, minus, sum, times } from '@/core/format'
import type { ContractLine } from '../order'
import type { GoodsGroup } from './returnable'

// What a return comes to, in words. The customer gets money back; for goods of a contract he may also have to pay more.

export interface Money {
  label: string
  text: string
  /** So is what the customer pays in addition. */
  isBlue?: boolean
  /** How it came about. */
  lines?: ContractLine[]
}

/** What goods of a contract come to; below zero for what goes back. */
export const dueOf = (lines: ContractLine[]) => sum(lines.map(line => line.totalTransactionPrice))

const unsigned = (amount: number) => customerMoneyString(Math.abs(amount))

/** For a promotion's groups, or for all goods of the contract. */
export function goodsMoney(lines: ContractLine[], byGroup: boolean): Money {
  const due = dueOf(lines)
  const isDue = lines.length > 0 && due >= 0
  const text = lines.length ? unsigned(due) : '--'
  return {
    label: `${byGroup ? '此组商品' : '此合同商品退货，'}${isDue ? '应加收' : '应退'}金额：`,
    text: byGroup ? `¥${text}` : text,
    isBlue: isDue,
    lines,
  }
}

/** For the whole return; `due` is missing while it isn't known. */
export function totalMoney(due: number | undefined, byGroup: boolean): Money {
  const label = (kind: string) => `此订单退货，合计${kind}金额`
  if (due === undefined) return { label: label('应退'), text: '--' }
  if (byGroup)
    return { label: label(due > 0 ? '应加收' : '应退'), text: `¥${unsigned(due)}`, isBlue: due > 0 }
  return { label: label(due > 0 ? '补收' : '应退'), text: customerMoneyString(minus(0, due)) }
}

/** What goes back for goods that were sold by themselves. */
export const backFor = (groups: GoodsGroup[]) =>
  sum(
    groups
      .filter(({ isPromotion }) => !isPromotion)
      .flatMap(({ lines }) => lines.map(({ returnPrice, quantity }) => times(returnPrice, quantity))),
  )
