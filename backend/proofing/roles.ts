/*
 * Works out on each call, from the user's record and the request, which roles a person has;
 * several can hold at once.
 */
import type { Person } from '../company/people'
import type { Proofing } from './request'

export type ProofingRole = keyof ReturnType<typeof proofingRoles>

export function proofingRoles({ user }: Person, { base, creator, boards }: Proofing) {
  const { userId, type, positionType, postType, storeType, sellerType } = user
  const leadsStore =
    (sellerType === 'SUPERVISOR' || sellerType === 'MANAGER') && String(base.storeId) === String(user.storeId)
  // Whole ids are compared, so user 12 is no maker of a board with '121,122', and a board without
  // makers matches nobody.
  return {
    isCreator: creator.userId === userId && creator.identityType === Number(type),
    isAuditor: postType === 'FUNCTIONAL_POSITION' && (positionType === 'YYZG' || positionType === 'YYJL'),
    isDispatcher: positionType === 'JFZX_DDY',
    isStoreLeader: leadsStore,
    /** The head of a franchise store pays for the requests of its sellers. */
    isStoresPayer: leadsStore && storeType === 'JM',
    isMaker: boards.some(({ constructorIds = '' }) => constructorIds.split(',').includes(String(userId))),
  }
}
