import {
  newPaymentStep,
  type StepSettlement,
  type PaymentStep,
  type StepExtras,
} from '@/artpaint/confirm/step'
import type { User } from '@/core/user'
import { store } from '@/platform/store'

/** Makes a payment of an art-paint order for this user, with the server's prices and the user's entries. */
export function makePaymentStep(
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
