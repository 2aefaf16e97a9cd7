import { tidyAddress, tidyRemark } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'

/** A visit to a single customer, recorded without a place or a photo. */
export interface Interview {
  /** Begins with a day like "2026-03-05". */
  interviewTime: string
  interviewType: '电话' | '工地'
  /** The address of the building site. */
  address?: string
  remarks?: string
}

interface InterviewedCustomer {
  cusId?: number | string
  cusType?: number | string
}

const interviewedCustomerFields = ({ cusId = '', cusType = '' }: InterviewedCustomer) => ({
  ...me(),
  cusId,
  cusType,
})

export const addInterview = (
  customer: InterviewedCustomer,
  { address = '', remarks = '', ...said }: Interview,
) =>
  post('/app/user/customer/add/interview', {
    ...interviewedCustomerFields(customer),
    ...said,
    address: tidyAddress(address),
    remarks: tidyRemark(remarks),
  })

export const findInterviews = async (customer: InterviewedCustomer) =>
  (await post<Interview[] | undefined>(
    '/app/user/customer/query/interview',
    interviewedCustomerFields(customer),
  )) ?? []
