import { newPaymentStep, type StepSettlement, type PaymentStep, type StepExtras } from '@/artpaint/confirm/step'
import type { User } from '@/core/user'
import { store } from '@/platform/store'

/** A payment of an art-paint order as the server prices it, and what this user has entered. */
export function stepOf(
  user: Partial<User>,
  extras: StepExtras,
  {
    settlement = {},
    ...entries
  }: Partial<Omit<PaymentStep, 'extras' | 'settlement'>> & { settlement?: StepSettlement } = {},
) {
  store.set('userInfo', user)
  store.set('$identityType', { identityType: user.type ?? 0 })
  return Object.assign(newPaymentStep(extras), { settlement }, entries)
}
