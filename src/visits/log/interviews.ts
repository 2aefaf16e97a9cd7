import { tidyAddress, tidyRemark } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'

/** A visit as it is noted for one customer alone, without place and photo. */
export interface Interview {
  /** Begins with a day like "2026-03-05". */
  interviewTime: string
  interviewType: '电话' | '工地'
  /** Of the building site. */
  address?: string
  remarks?: string
}

interface Interviewed {
  cusId?: number | string
  cusType?: number | string
}

const fieldsOf = ({ cusId = '', cusType = '' }: Interviewed) => ({ ...me(), cusId, cusType })

export const addInterview = (customer: Interviewed, { address = '', remarks = '', ...said }: Interview) =>
  post('/app/user/customer/add/interview', {
    ...fieldsOf(customer),
    ...said,
    address: tidyAddress(address),
    remarks: tidyRemark(remarks),
  })

export const findInterviews = async (customer: Interviewed) =>
  (await post<Interview[] | undefined>('/app/user/customer/query/interview', fieldsOf(customer))) ?? []
