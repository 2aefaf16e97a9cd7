import { isSameId } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { minus } from '@/core/texts/format'
import type { OrderVoucher } from '@/wallet/vouchers/submission'
import { kindCode, type VoucherRecord } from '@/wallet/vouchers/voucher'
import type { Payment } from './order'

// What was paid for a requisition: the payments that the server knows, and what the user has noted beside them. All of
// them go to the server together and take the place of what it has, so none may be missing, and none stand there twice.

export interface Proof {
  /** Stays, whatever is loaded. */
  key: number
  /** As the server has it; nothing for one that is new. */
  payment?: Payment
  /** What the user has noted or changed, until the server has it. */
  entered?: OrderVoucher
  /** What was sent of it without an answer: the server may have it. */
  sent?: OrderVoucher
}

let lastKey = 0
export const newProof = (content: Omit<Proof, 'key'>): Proof => ({ key: ++lastKey, ...content })

/** As it is shown and sent. */
export const voucherOf = ({ payment, entered }: Proof, order: string): OrderVoucher =>
  entered ?? { ...payment, orderNo: payment?.mainPurchaseNo ?? order, payTime: dateOnly(payment?.payTime) }

type Noted = Pick<VoucherRecord, 'payType' | 'money' | 'photoUrl'> & { payTime?: string | number }

/** A payment may get another number each time that the list is sent. */
const isSame = (one: Noted | undefined, other: Noted) =>
  one !== undefined &&
  kindCode(one.payType ?? '') === kindCode(other.payType ?? '') &&
  dateOnly(one.payTime) === dateOnly(other.payTime) &&
  minus(one.money, other.money) === 0 &&
  (one.photoUrl ?? '') === (other.photoUrl ?? '')

/** By what a payment is found again, the surest first. */
const ways: ((proof: Proof, payment: Payment) => boolean)[] = [
  (proof, { id }) => isSameId(proof.payment?.id, id),
  (proof, payment) => !proof.entered && isSame(proof.payment, payment),
  (proof, payment) => isSame(proof.sent, payment),
  (proof, payment) => isSame(proof.payment, payment),
]

/** Finds each payment among the proofs; `left` are those that don't stand there yet. */
function match(shown: Proof[], payments: Payment[]) {
  const found = new Map<Proof, Payment>()
  const left = new Set(payments)
  for (const isIt of ways)
    for (const proof of shown) {
      const payment = found.has(proof) ? undefined : [...left].find(one => isIt(proof, one))
      if (!payment) continue
      found.set(proof, payment)
      left.delete(payment)
    }
  return { found, left: [...left] }
}

export const newAmong = (payments: Payment[], shown: Proof[]) => match(shown, payments).left

/**
 * What the server has now, with what the user has noted or changed. What he noted last stands at the end; a payment that
 * others have taken back goes, with his changes.
 */
export function mergeProofs(shown: Proof[], payments: Payment[]): Proof[] {
  const { found, left } = match(shown, payments)
  const known = shown.flatMap(proof => {
    const payment = found.get(proof)
    if (!payment) return []
    const { key, entered, sent } = proof
    const hasArrived = isSame(sent, payment)
    return hasArrived && entered === sent ? { key, payment } : { ...proof, payment }
  })
  const added = shown.filter(proof => !proof.payment && !found.has(proof))
  return [...known, ...left.map(payment => newProof({ payment })), ...added]
}
