import type { Person } from '../company/people'
import type { Proofing } from './request'

export type ProofingRole = keyof ReturnType<typeof rolesOf>

/** What somebody is to a request. */
export function rolesOf({ user }: Person, { base, creator, boards }: Proofing) {
  const { userId, type, positionType, postType, storeType, sellerType } = user
  const leadsStore =
    (sellerType === 'SUPERVISOR' || sellerType === 'MANAGER') && String(base.storeId) === String(user.storeId)
  return {
    isCreator: creator.userId === userId && creator.identityType === Number(type),
    isAuditor: postType === 'FUNCTIONAL_POSITION' && (positionType === 'YYZG' || positionType === 'YYJL'),
    isDispatcher: positionType === 'JFZX_DDY',
    isStoreLeader: leadsStore,
    /** Whoever leads a franchise store pays what his sellers ask for. */
    isStoresPayer: leadsStore && storeType === 'JM',
    isMaker: boards.some(({ constructorIds = '' }) => constructorIds.split(',').includes(String(userId))),
  }
}
