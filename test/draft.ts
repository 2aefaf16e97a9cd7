import type { CheckoutDraft } from '@/checkout/order-draft'
import { newCheckoutDraft } from '@/checkout/use-order'
import type { User } from '@/core/user'
import { store } from '@/platform/store'

/** What a test settles in an order's draft. */
export type Settled = {
  [Key in keyof CheckoutDraft]?: NonNullable<CheckoutDraft[Key]> extends object ? object : CheckoutDraft[Key]
}

/** The draft of an order of goods for 100 yuan, as this user has settled it. */
export function draftOf(user: Partial<User>, settled: Settled = {}) {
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
