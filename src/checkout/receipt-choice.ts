import { paysFromReceipts, areReceiptsPersonal } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { forCashier } from '@/payment/payable'
import { isSameReceipt, receiptProblem, type AdvanceReceipt } from '@/payment/receipts'
import { alert } from '@/platform/dialogs'
import { buysCoupons, isSelfTake, type OrderDraft } from './order-draft'

// Money that a customer has paid in before can pay his order as soon as it is created.

/** The receipts that may pay this order: what a decoration company has paid in pays for nobody else. */
export function usableReceipts({ order, extras }: OrderDraft) {
  const receipts = order.advOrderList ?? []
  const isOfCompany = areReceiptsPersonal && isStoreStaff() && extras.customerType === 'COMPANY'
  return isOfCompany
    ? receipts.filter(({ customerId }) => String(customerId) === String(extras.customerId))
    : receipts
}

export const offersReceipts = (draft: OrderDraft) =>
  !buysCoupons(draft) && !isSelfTake(draft) && Boolean(draft.order.advOrderList?.length) && paysFromReceipts()

/** What speaks against tapping a receipt; an empty text when nothing does. */
export function choiceProblem(receipt: AdvanceReceipt, draft: OrderDraft) {
  const { actNumber, guobuAmount } = receipt
  const { order, kind, subsidy, subsidyReceipts, receipt: chosen } = draft
  if (order.isZKZY) return forCashier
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
  // No other one would bring the subsidy.
  return subsidyReceipts.some(one => isSameReceipt(one, receipt)) ? '' : '请勾选国补预收款充值金额！'
}

/** The user taps a receipt: it pays the order, or no longer. */
export function chooseReceipt(draft: OrderDraft, receipt: AdvanceReceipt) {
  const problem = choiceProblem(receipt, draft)
  if (problem) return alert(problem, { title: '提示' })
  draft.receipt = isSameReceipt(draft.receipt, receipt) ? undefined : receipt
}

/** The prices are new: what has been chosen stands as the server knows it now. */
export const renewReceipt = (draft: OrderDraft) =>
  void (draft.receipt = usableReceipts(draft).find(one => isSameReceipt(draft.receipt, one)))
