import { currentUser, identities, identityType, userId } from '@/core/user'

// Whose points, level and coupons a screen shows: the signed-in customer's own, or those of one whom staff look at.

/** The two kinds of customer, a member and a small decoration company, as requests for points, coupons and accounts name them. */
const kinds = [
  { pointsType: 'HY', couponType: 'MEMBER', identityType: identities.member },
  { pointsType: 'XZ', couponType: 'COMPANY', identityType: identities.projectManager },
] as const

/** What those who open a screen for a customer say of him. */
export interface Customer {
  /** A member's user id, or a decoration company's store id. */
  cusId?: number | string
  cusName?: string
  /** His kind, by any of its names. */
  cusType?: number | string
}

export type Holder = ReturnType<typeof holderOf>

/** Without a customer: the user himself. */
export function holderOf({ cusId, cusName = '', cusType }: Customer = {}) {
  const isOwn = !cusId
  const code = String(isOwn ? (identityType() ?? identities.member) : cusType)
  const kind: Partial<(typeof kinds)[number]> =
    kinds.find(names => Object.values(names).some(name => String(name) === code)) ?? {}
  const ownFirm = kind.pointsType === 'XZ' ? currentUser()?.storeId : undefined
  return {
    isOwn,
    name: cusName,
    /** By this his points and his real name are kept: a project manager shares those of his company. His coupons are his own. */
    id: cusId || ownFirm || userId(),
    /** Of a customer who is neither, as a large decoration company, all three are missing. */
    ...kind,
  }
}
