import type { DateParts } from '@/core/texts/dates'
import { post } from '@/core/server/request'
import { me, userId } from '@/core/user'
import type { VisitTarget } from '../targets'

/** A shop owner who may become a customer, with the data that lists show. */
export interface Prospect {
  id: number
  /** The id of the record with all visits to the prospect. Missing before the first visit. */
  hid?: number
  /** The branch company that looks after the prospect. */
  structureName?: string
  memberName?: string
  memberPhone?: string
  /** The market where the prospect's shop is. */
  attribute7?: string
  creatorName?: string
  createTime?: DateParts
  modifyTime?: DateParts
}

export type ProspectFieldName = 'memberName' | 'memberPhone' | `attribute${number}`

/** All data of a prospect. The manager can be another person than the creator. */
export interface ProspectRecord extends Prospect, Partial<Record<ProspectFieldName, string>> {
  creatorId?: number | string
  managerId?: number | string
}

export const findProspect = (id: number | string) =>
  post<ProspectRecord | undefined>('/app/cusServeRecord/intention/detail', { ...me(), id })

export const prospectVisitTarget = ({
  id,
  hid,
  memberName = '',
  memberPhone = '',
}: Prospect): VisitTarget => ({
  empId: userId(),
  memberId: id,
  memberType: 'YX',
  memberName,
  memberPhone,
  ...(hid && { id: hid }),
})
