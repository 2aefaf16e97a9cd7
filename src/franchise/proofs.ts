import { isSameId } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { minus } from '@/core/texts/format'
import type { OrderVoucher } from '@/wallet/vouchers/submission'
import { voucherKindCode, type VoucherRecord } from '@/wallet/vouchers/voucher'
import type { RequisitionPayment } from './order'

// The payments for a requisition: those that the server knows, and those that the user has entered. All of them are
// sent together and replace the server's list. So none may be missing, and none may be in the list twice.

export interface PaymentProof {
  /** Stays the same when the payments are loaded again. */
  key: number
  /** The payment as the server knows it. Missing for a new payment. */
  payment?: RequisitionPayment
  /** What the user has entered or changed. Missing once the server has it. */
  entered?: OrderVoucher
  /** What was sent without an answer from the server. The server may have it. */
  sent?: OrderVoucher
}

let lastKey = 0
export const newPaymentProof = (content: Omit<PaymentProof, 'key'>): PaymentProof => ({
  key: ++lastKey,
  ...content,
})

/** Returns the payment as it is shown and sent. */
export const toVoucher = ({ payment, entered }: PaymentProof, order: string): OrderVoucher =>
  entered ?? { ...payment, orderNo: payment?.mainPurchaseNo ?? order, payTime: dateOnly(payment?.payTime) }

type PaymentContent = Pick<VoucherRecord, 'payType' | 'money' | 'photoUrl'> & { payTime?: string | number }

/**
 * Compares two payments by their content. Their ids don't help, as the server can change them each time the list is
 * sent.
 */
const isSamePayment = (one: PaymentContent | undefined, other: PaymentContent) =>
  one !== undefined &&
  voucherKindCode(one.payType ?? '') === voucherKindCode(other.payType ?? '') &&
  dateOnly(one.payTime) === dateOnly(other.payTime) &&
  minus(one.money, other.money) === 0 &&
  (one.photoUrl ?? '') === (other.photoUrl ?? '')

/** The ways to recognize a payment from the server among those on the screen. The most reliable one comes first. */
const matchers: ((proof: PaymentProof, payment: RequisitionPayment) => boolean)[] = [
  (proof, { id }) => isSameId(proof.payment?.id, id),
  (proof, payment) => !proof.entered && isSamePayment(proof.payment, payment),
  (proof, payment) => isSamePayment(proof.sent, payment),
  (proof, payment) => isSamePayment(proof.payment, payment),
]

/**
 * Finds the payment on the screen for each payment from the server. `left` holds the server's payments that the screen
 * doesn't show yet.
 */
function matchPayments(shown: PaymentProof[], payments: RequisitionPayment[]) {
  const found = new Map<PaymentProof, RequisitionPayment>()
  const left = new Set(payments)
  for (const isIt of matchers)
    for (const proof of shown) {
      const payment = found.has(proof) ? undefined : [...left].find(one => isIt(proof, one))
      if (!payment) continue
      found.set(proof, payment)
      left.delete(payment)
    }
  return { found, left: [...left] }
}

export const findNewPayments = (payments: RequisitionPayment[], shown: PaymentProof[]) =>
  matchPayments(shown, payments).left

/**
 * Merges the server's payments with what the user has entered or changed. New entries of the user come last. If other
 * people have removed a payment, the user's changes to it are lost, too.
 */
export function mergeProofs(shown: PaymentProof[], payments: RequisitionPayment[]): PaymentProof[] {
  const { found, left } = matchPayments(shown, payments)
  const known = shown.flatMap(proof => {
    const payment = found.get(proof)
    if (!payment) return []
    const { key, entered, sent } = proof
    const hasArrived = isSamePayment(sent, payment)
    return hasArrived && entered === sent ? { key, payment } : { ...proof, payment }
  })
  const added = shown.filter(proof => !proof.payment && !found.has(proof))
  return [...known, ...left.map(payment => newPaymentProof({ payment })), ...added]
}
