import { tidyAddress, tidyRemark } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'

/** A visit to a single customer, recorded without a place or a photo. The server calls it an interview. */
export interface VisitNote {
  /** Begins with a day like "2026-03-05". */
  interviewTime: string
  interviewType: '电话' | '工地'
  /** The address of the building site. */
  address?: string
  remarks?: string
}

interface VisitedCustomer {
  cusId?: number | string
  cusType?: number | string
}

const visitedCustomerFields = ({ cusId = '', cusType = '' }: VisitedCustomer) => ({
  ...me(),
  cusId,
  cusType,
})

export const addVisitNote = (customer: VisitedCustomer, { address = '', remarks = '', ...said }: VisitNote) =>
  post('/app/user/customer/add/interview', {
    ...visitedCustomerFields(customer),
    ...said,
    address: tidyAddress(address),
    remarks: tidyRemark(remarks),
  })

export const findVisitNotes = async (customer: VisitedCustomer) =>
  (await post<VisitNote[] | undefined>(
    '/app/user/customer/query/interview',
    visitedCustomerFields(customer),
  )) ?? []
