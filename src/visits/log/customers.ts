/*
 * Searches the customers by name and turns what is found into visit targets that carry the
 * signed-in user's id.
 */
import { withoutSpaces } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me, userId } from '@/core/user'
import type { MemberType, VisitTarget } from '../targets'

export interface FoundCustomer {
  cusId?: number | string
  type?: MemberType
  name?: string
  mobile?: string
}

export async function findVisitTargets(name: string): Promise<VisitTarget[]> {
  const fields = { ...me(), keywords: withoutSpaces(name) }
  const found = (await post<FoundCustomer[] | undefined>('/app/user/query/memberInfo', fields)) ?? []
  // Records without a name are dropped. A missing id or type becomes empty text.
  return found.flatMap(({ cusId: memberId = '', type: memberType = '', name: memberName, mobile }) =>
    memberName ? { empId: userId(), memberId, memberType, memberName, memberPhone: mobile } : [],
  )
}

/**
 * Ids are compared as text, so 4002 equals "4002". The name counts too, since people typed in by
 * hand share the empty id.
 */
export const isSameVisitTarget = (one: VisitTarget, other: VisitTarget) =>
  String(one.memberId) === String(other.memberId) && one.memberName === other.memberName
