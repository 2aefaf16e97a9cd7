import { readJson } from '@/platform/json'
import { userId } from '@/core/user'
import { toCustomerKind, customerTypeForVisits, type Customer, type CustomerKind } from '@/customers/customer'

/**
 * HY: a member. ZS, DZ: a small or large decoration company. YX: a prospect. Empty: a person whom the company doesn't
 * know.
 */
export type MemberType = 'HY' | 'ZS' | 'DZ' | 'YX' | ''

/** A customer, prospect or other person whom somebody has visited. */
export interface VisitedPerson {
  memberId?: number | string
  memberType?: MemberType
  memberName?: string
  memberPhone?: string
}

/** A person whom the user visits. A visit can have several targets. */
export interface VisitTarget extends VisitedPerson {
  /** The id of the user, who is the visitor. */
  empId: number | string
  /** The id of the record with all visits to a prospect. Missing if the server hasn't sent the id. */
  id?: number
}

/** Reads the customer that another screen sends as JSON. */
export function parseVisitTarget(text: string | undefined): VisitTarget | undefined {
  const customer = readJson<Pick<Customer, 'cusId' | 'name' | 'mobile'> & { cusType?: CustomerKind }>(text)
  if (!customer) return undefined
  const { cusId: memberId, cusType, name: memberName, mobile: memberPhone } = customer
  return {
    empId: userId(),
    memberId,
    memberType: customerTypeForVisits(toCustomerKind(cusType)),
    memberName,
    memberPhone,
  }
}

/** Returns why the user can't visit these people yet. Returns nothing if names and phone numbers are complete. */
export function incompleteTargetsProblem(targets: VisitedPerson[]) {
  if (!targets.length) return '请选择拜访对象！'
  const unknown = targets.find(({ memberName, memberPhone }) => !memberName || !memberPhone)
  if (!unknown) return undefined
  const { memberName = '', memberPhone = '' } = unknown
  return `拜访对象【${memberName}${memberPhone}】信息不全，请先补充信息哦！`
}
