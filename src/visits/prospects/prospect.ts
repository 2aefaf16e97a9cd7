import type { DateRecord } from '@/core/texts/dates'
import { post } from '@/core/server/request'
import { me, userId } from '@/core/user'
import type { VisitTarget } from '../targets'

/** The owner of a shop who may become a customer, as lists show him. */
export interface Prospect {
  id: number
  /** Of the record of his visits, once there is one. */
  hid?: number
  /** The branch company that courts him. */
  structureName?: string
  memberName?: string
  memberPhone?: string
  /** The market where his shop stands. */
  attribute7?: string
  creatorName?: string
  createTime?: DateRecord
  modifyTime?: DateRecord
}

export type FieldName = 'memberName' | 'memberPhone' | `attribute${number}`

/** All that is known of him. Whoever follows him up may be somebody else than who added him. */
export interface ProspectRecord extends Prospect, Partial<Record<FieldName, string>> {
  creatorId?: number | string
  managerId?: number | string
}

export const findProspect = (id: number | string) =>
  post<ProspectRecord | undefined>('/app/cusServeRecord/intention/detail', { ...me(), id })

export const prospectTarget = ({ id, hid, memberName = '', memberPhone = '' }: Prospect): VisitTarget => ({
  empId: userId(),
  memberId: id,
  memberType: 'YX',
  memberName,
  memberPhone,
  ...(hid && { id: hid }),
})
