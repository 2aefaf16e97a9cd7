import { times } from '@/core/texts/format'
import { takesSubsidies } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { isSameReceipt, type AdvanceReceipt } from '@/payment/receipts'
import { dropCoupons, type OrderDraft } from './order-draft'
import type { ChangeableLine } from './price-change'
import { isSold } from './priced-order'
import { chooseReceipt, usableReceipts } from './receipt-choice'

// The government pays a part of some goods. It comes with money that the customer has paid in at one of these stores.

/** What the government pays of its goods. */
export const subsidyOf = (goodsAmount: number | undefined) => Math.min(1500, times(goodsAmount, 0.15))

/** Offers the subsidy once an order and its customer's receipts allow it; from then on the choice stays. */
export function offerSubsidy(draft: OrderDraft) {
  const { totalGoodsInfo = [], guobuGoodsAmount } = draft.order
  // What coupons pay for costs nothing any more.
  const isPossible = isStoreStaff() && takesSubsidies() && Number(guobuGoodsAmount) > 0
  if (draft.subsidy || !isPossible || !totalGoodsInfo.some(({ isGuobu }) => isGuobu)) return
  const enough = usableReceipts(draft).filter(
    ({ guobuAmount }) => Number(guobuAmount) >= subsidyOf(guobuGoodsAmount),
  )
  if (enough.length) Object.assign(draft, { subsidy: '不参加', subsidyReceipts: enough })
}

/** The order has to be priced anew afterwards. */
export function takePart(draft: OrderDraft, subsidy: '参加' | '不参加') {
  dropCoupons(draft)
  const prices = draft.prices.map(line => (line.isGuobu ? { ...line, purchasePrice: undefined } : line))
  Object.assign(draft, { subsidy, prices, receipt: undefined })
}

/** Takes this receipt in place of the one chosen before. */
export function chooseSubsidyReceipt(draft: OrderDraft, wanted: AdvanceReceipt) {
  const receipt = usableReceipts(draft).find(one => isSameReceipt(one, wanted))
  if (!receipt) return undefined
  draft.receipt = undefined
  return chooseReceipt(draft, receipt)
}

/** The prices that staff have changed. Subsidised goods are sold at their retail price, whatever was typed. */
export function newPrices({ subsidy, prices, firstOrder }: OrderDraft): NewPrice[] {
  if (subsidy !== '参加') return prices
  const subsidised = (firstOrder.totalGoodsInfo ?? []).filter(line => line.isGuobu && isSold(line))
  // Retail customers pay it anyway.
  const fixed = firstOrder.customerType === 'RETAIL' ? [] : subsidised
  return [
    ...prices.filter(({ isGuobu }) => !isGuobu),
    ...fixed.map(({ id, retailPrice }) => ({ id, purchasePrice: retailPrice })),
  ]
}

type NewPrice = Pick<ChangeableLine, 'id'> & { purchasePrice?: number | string }
