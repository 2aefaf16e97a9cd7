import { newStep, type Settlement, type Step, type StepExtras } from '@/artpaint/confirm/step'
import type { User } from '@/core/user'
import { store } from '@/platform/store'

/** A payment of an art-paint order as the server prices it, and what this user has entered. */
export function stepOf(
  user: Partial<User>,
  extras: StepExtras,
  {
    settlement = {},
    ...entries
  }: Partial<Omit<Step, 'extras' | 'settlement'>> & { settlement?: Settlement } = {},
) {
  store.set('userInfo', user)
  store.set('$identityType', { identityType: user.type ?? 0 })
  return Object.assign(newStep(extras), { settlement }, entries)
}
