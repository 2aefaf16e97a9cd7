import type { Person } from './people'
import type { Proofing } from './proofing-records'

export type ProofingRole = keyof ReturnType<typeof rolesOf>

/** What somebody is to a request. */
export function rolesOf({ user }: Person, { base, creator, boards }: Proofing) {
  const { userId, type, positionType, postType, storeType, sellerType } = user
  return {
    isCreator: creator.userId === userId && creator.identityType === Number(type),
    isAuditor: postType === 'FUNCTIONAL_POSITION' && (positionType === 'YYZG' || positionType === 'YYJL'),
    isDispatcher: positionType === 'JFZX_DDY',
    /** The owner or manager of the franchise store pays what his sellers ask for. */
    isStoresPayer:
      storeType === 'JM' &&
      (sellerType === 'SUPERVISOR' || sellerType === 'MANAGER') &&
      String(base.storeId) === String(user.storeId),
    isMaker: boards.some(({ constructorIds = '' }) => constructorIds.split(',').includes(String(userId))),
  }
}
