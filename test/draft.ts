import type { CheckoutDraft } from '@/checkout/order-draft'
import { newCheckoutDraft } from '@/checkout/use-order'
import type { User } from '@/core/user'
import { store } from '@/platform/store'

/** The parts of an order's draft that a test sets. */
export type DraftChanges = {
  [Key in keyof CheckoutDraft]?: NonNullable<CheckoutDraft[Key]> extends object ? object : CheckoutDraft[Key]
}

/** Makes the draft of an order for goods worth 100 yuan, as this user has changed it. */
export function makeDraft(user: Partial<User>, settled: DraftChanges = {}) {
  store.set('$identityType', { identityType: user.type ?? 6 })
  store.set('userInfo', user)
  const draft = newCheckoutDraft((settled.extras ?? {}) as CheckoutDraft['extras'])
  draft.order = { totalPrice: 100 }
  for (const [key, value] of Object.entries(settled)) {
    const known = draft[key as keyof CheckoutDraft]
    const isRecord = typeof value === 'object' && !Array.isArray(value)
    Object.assign(draft, { [key]: isRecord ? { ...(known as object), ...value } : value })
  }
  return draft
}
