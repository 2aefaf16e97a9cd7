import { moneyText, minus, sum, times } from '@/core/texts/format'
import type { ContractGoodsPrice } from '../order'
import type { ReturnOrder } from './return-order'
import type { ReturnGroup } from './returnable'

// The amounts of a return and their labels. The customer gets money back, but may have to pay more for goods
// of a contract.

export interface ReturnAmount {
  label: string
  text: string
  /** The amount is shown in blue, as the customer has to pay it. */
  isBlue?: boolean
  /** Shown in grey if the customer returns only promotion goods: the amount doesn't include them. */
  isGrey?: boolean
  /** The goods of a contract from which the amount was calculated. */
  lines?: ContractGoodsPrice[]
}

const backInAll = '此订单退货，合计应退金额'

/** The labels of the amounts: for groups of goods, or for all goods of a contract together. */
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

/** Negative if the customer gets money back. */
export const returnedContractTotal = (lines: ContractGoodsPrice[]) =>
  sum(lines.map(line => line.totalTransactionPrice))

const unsigned = (amount: number) => moneyText(Math.abs(amount))

export function contractGoodsAmount(lines: ContractGoodsPrice[], byGroup: boolean): ReturnAmount {
  const { back, due } = labelsFor(byGroup)
  const amount = returnedContractTotal(lines)
  const isDue = lines.length > 0 && amount >= 0
  const text = lines.length ? unsigned(amount) : '--'
  return { label: isDue ? due : back, text: byGroup ? `¥${text}` : text, isBlue: isDue, lines }
}

/** `due` is negative if the customer gets money back, and missing while it is unknown. */
export function expectedReturnTotal(due: number | undefined, byGroup: boolean): ReturnAmount {
  if (due === undefined) return { label: backInAll, text: '--' }
  const label = due > 0 ? labelsFor(byGroup).dueInAll : backInAll
  // Only returns by groups show the amount in blue if the customer has to pay.
  return byGroup
    ? { label, text: `¥${unsigned(due)}`, isBlue: due > 0 }
    : { label, text: moneyText(minus(0, due)) }
}

/** Returns the amount of a return that the customer has already applied for. */
export function returnTotal({ totalReturnPrice }: Pick<ReturnOrder, 'totalReturnPrice'>): ReturnAmount {
  const total = sum([totalReturnPrice])
  const isBlue = total < 0
  return { label: isBlue ? '加收总额：' : '退款总额：', text: `¥${unsigned(total)}`, isBlue }
}

/** Returns the money back for goods that were sold without a promotion or a contract. */
export const nonPromotionRefund = (groups: ReturnGroup[]) =>
  sum(
    groups
      .filter(({ isPromotion }) => !isPromotion)
      .flatMap(({ lines }) => lines.map(({ returnPrice, quantity }) => times(returnPrice, quantity))),
  )
