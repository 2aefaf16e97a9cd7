import { canPayFromAdvanceReceipts, areAdvanceReceiptsForOwnOrders } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { payAtCashierText } from '@/payment/payable'
import { isSameReceipt, receiptProblem, type AdvanceReceipt } from '@/payment/receipts'
import { alert } from '@/platform/dialogs'
import { isProductCouponOrder, isFranchisePickup, type CheckoutDraft } from './order-draft'

// Receipts for money that the customer has paid in before. A receipt can pay the order as soon as the order is created.

/**
 * Returns the receipts that can pay this order. Money from a decoration company pays only for the company's own orders.
 */
export function usableReceipts({ order, extras }: CheckoutDraft) {
  const receipts = order.advOrderList ?? []
  const isOfCompany = areAdvanceReceiptsForOwnOrders && isStoreStaff() && extras.customerType === 'COMPANY'
  return isOfCompany
    ? receipts.filter(({ customerId }) => String(customerId) === String(extras.customerId))
    : receipts
}

export const offersReceipts = (draft: CheckoutDraft) =>
  !isProductCouponOrder(draft) &&
  !isFranchisePickup(draft) &&
  Boolean(draft.order.advOrderList?.length) &&
  canPayFromAdvanceReceipts()

/** Returns why the user can't choose this receipt, or an empty text. */
export function receiptChoiceProblem(receipt: AdvanceReceipt, draft: CheckoutDraft) {
  const { actNumber, guobuAmount } = receipt
  const { order, kind, subsidy, subsidyReceipts, receipt: chosen } = draft
  if (order.isZKZY) return payAtCashierText
  if (actNumber) return '请选择不含“专款专用”的预收款哦！'
  if (kind.subsidisedReceipts === 'always') return ''
  if (kind.subsidisedReceipts === 'never') return receiptProblem(receipt, { receipts: [] })
  if (subsidy !== '参加')
    return Number(guobuAmount) > 0
      ? '您未参加【国补】，不能选择含“国补”的预收款哦。请参加【国补】或选择其他预收款！'
      : ''
  if (chosen)
    return isSameReceipt(chosen, receipt)
      ? '您已勾选预收款（含国补），不用再选择预收款了。'
      : '您已勾选预收款（含国补），不能再选择其他预收款了。'
  // If the customer uses the subsidy, only a receipt that includes enough of it can be chosen.
  return subsidyReceipts.some(one => isSameReceipt(one, receipt)) ? '' : '请勾选国补预收款充值金额！'
}

/** Chooses a receipt, or removes it if it is already chosen. Tells the user if the receipt can't be chosen. */
export function toggleReceipt(draft: CheckoutDraft, receipt: AdvanceReceipt) {
  const problem = receiptChoiceProblem(receipt, draft)
  if (problem) return alert(problem, { title: '提示' })
  draft.receipt = isSameReceipt(draft.receipt, receipt) ? undefined : receipt
}

/**
 * Replaces the chosen receipt by its version in the newest order. Removes the receipt if this order doesn't offer it.
 */
export const updateChosenReceipt = (draft: CheckoutDraft) =>
  void (draft.receipt = usableReceipts(draft).find(one => isSameReceipt(draft.receipt, one)))
