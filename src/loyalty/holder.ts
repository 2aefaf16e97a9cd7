import { currentUser, identities, identityType, userId } from '@/core/user'

// A screen shows the points, level and coupons of the signed-in customer, or of another customer whom staff look at.

/** Members and small decoration companies. Each request has its own code for them. */
const customerKinds = [
  { pointsType: 'HY', couponType: 'MEMBER', identityType: identities.member },
  { pointsType: 'XZ', couponType: 'COMPANY', identityType: identities.projectManager },
] as const

/** The extras that name a customer. Without them, the screen is about the signed-in user. */
export interface HolderExtras {
  /** A member's user id, or a decoration company's store id. */
  cusId?: number | string
  cusName?: string
  /** The kind of customer: any code from `customerKinds`. */
  cusType?: number | string
}

export type LoyaltyHolder = ReturnType<typeof loyaltyHolder>

/** Returns whose points and coupons a screen shows. Without a customer, this is the signed-in user. */
export function loyaltyHolder({ cusId, cusName = '', cusType }: HolderExtras = {}) {
  const isOwn = !cusId
  const code = String(isOwn ? (identityType() ?? identities.member) : cusType)
  const kind: Partial<(typeof customerKinds)[number]> =
    customerKinds.find(names => Object.values(names).some(name => String(name) === code)) ?? {}
  const ownFirm = kind.pointsType === 'XZ' ? currentUser()?.storeId : undefined
  return {
    isOwn,
    name: cusName,
    /**
     * The id under which the server keeps the points and the proof of identity. For a project manager, this is the
     * company's id; only the coupons are kept under the project manager's own id.
     */
    id: cusId || ownFirm || userId(),
    /**
     * The codes of the customer's kind. Missing for kinds that `customerKinds` doesn't contain, such as large
     * decoration companies.
     */
    ...kind,
  }
}
