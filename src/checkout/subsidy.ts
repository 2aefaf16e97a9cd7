import { times } from '@/core/texts/format'
import { hasSubsidies } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { isSameReceipt, type AdvanceReceipt } from '@/payment/receipts'
import { dropCashCoupons, type CheckoutDraft } from './order-draft'
import type { ChangeableLine } from './price-change'
import { isSoldForMoney } from './priced-order'
import { toggleReceipt, usableReceipts } from './receipt-choice'

// The government pays a part of some goods, but only at some stores. The subsidy is part of a receipt for money that
// the customer has paid in there before.

/** In yuan. */
export const subsidyAmount = (goodsAmount: number | undefined) => Math.min(1500, times(goodsAmount, 0.15))

/** Offers the subsidy if the order and the customer's receipts allow it. From then on the subsidy stays offered. */
export function enableSubsidyChoiceIfPossible(draft: CheckoutDraft) {
  const { totalGoodsInfo = [], guobuGoodsAmount } = draft.order
  // `guobuGoodsAmount` is 0 if product coupons pay for all subsidised goods.
  const isPossible = isStoreStaff() && hasSubsidies() && Number(guobuGoodsAmount) > 0
  if (draft.subsidy || !isPossible || !totalGoodsInfo.some(({ isGuobu }) => isGuobu)) return
  const enough = usableReceipts(draft).filter(
    ({ guobuAmount }) => Number(guobuAmount) >= subsidyAmount(guobuGoodsAmount),
  )
  if (enough.length) Object.assign(draft, { subsidy: '不参加', subsidyReceipts: enough })
}

/** Changes whether the customer uses the subsidy. The caller must ask the server for new prices afterwards. */
export function setSubsidyChoice(draft: CheckoutDraft, subsidy: '参加' | '不参加') {
  dropCashCoupons(draft)
  const prices = draft.prices.map(line => (line.isGuobu ? { ...line, purchasePrice: undefined } : line))
  Object.assign(draft, { subsidy, prices, receipt: undefined })
}

export function chooseSubsidyReceipt(draft: CheckoutDraft, wanted: AdvanceReceipt) {
  const receipt = usableReceipts(draft).find(one => isSameReceipt(one, wanted))
  if (!receipt) return undefined
  draft.receipt = undefined
  return toggleReceipt(draft, receipt)
}

/**
 * Returns the prices that staff have changed. Subsidised goods always have their retail price, whatever staff
 * typed.
 */
export function effectivePriceChanges({ subsidy, prices, firstOrder }: CheckoutDraft): NewPrice[] {
  if (subsidy !== '参加') return prices
  const subsidised = (firstOrder.totalGoodsInfo ?? []).filter(line => line.isGuobu && isSoldForMoney(line))
  // Retail customers pay the retail price anyway.
  const fixed = firstOrder.customerType === 'RETAIL' ? [] : subsidised
  return [
    ...prices.filter(({ isGuobu }) => !isGuobu),
    ...fixed.map(({ id, retailPrice }) => ({ id, purchasePrice: retailPrice })),
  ]
}

type NewPrice = Pick<ChangeableLine, 'id'> & { purchasePrice?: number | string }
