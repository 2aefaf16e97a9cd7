import { readJson } from '@/platform/json'
import { userId } from '@/core/user'
import { kindOf, visitCodeOf, type Customer, type Kind } from '@/customers/customer'

/** A member, a small or a large decoration company, a prospect; empty for somebody whom the company doesn't know. */
export type MemberType = 'HY' | 'ZS' | 'DZ' | 'YX' | ''

/** Whom visits are recorded of. */
export interface Visited {
  memberId?: number | string
  memberType?: MemberType
  memberName?: string
  memberPhone?: string
}

/** Somebody whom the user visits. One visit can be to several. */
export interface VisitTarget extends Visited {
  /** The user. */
  empId: number | string
  /** Of the record to which a prospect's visit belongs, if the server has named it. */
  id?: number
}

/** The customer whom another screen hands over as JSON. */
export function targetIn(text: string | undefined): VisitTarget | undefined {
  const customer = readJson<Pick<Customer, 'cusId' | 'name' | 'mobile'> & { cusType?: Kind }>(text)
  if (!customer) return undefined
  const { cusId: memberId, cusType, name: memberName, mobile: memberPhone } = customer
  return { empId: userId(), memberId, memberType: visitCodeOf(kindOf(cusType)), memberName, memberPhone }
}

/** What keeps these people from being visited; nothing when all is known. */
export function problemWith(targets: Visited[]) {
  if (!targets.length) return '请选择拜访对象！'
  const unknown = targets.find(({ memberName, memberPhone }) => !memberName || !memberPhone)
  if (!unknown) return undefined
  const { memberName = '', memberPhone = '' } = unknown
  return `拜访对象【${memberName}${memberPhone}】信息不全，请先补充信息哦！`
}
