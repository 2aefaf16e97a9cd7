import { post } from '@/core/request'
import { me } from '@/core/user'

/** A customer, as the search finds him. */
export interface Member {
  cusId: number
  cusName: string
  cusPhone: string
  customerType?: string
  /** The member's own seller and store. */
  empId?: number
  empName?: string
  empPhone?: string
  storeId?: number
  storeName?: string
}

interface Question {
  /** A name or a phone number. */
  keywords: string
  /** The seller whose customers are searched; the user himself without one. */
  userId?: number | string
  /** Only those who can have an art-paint order. */
  orderType?: 'FW_ORDER'
}

export const findMembers = async (question: Question) =>
  (await post<Member[] | undefined>('/app/user/search/customer', { ...me(), ...question })) ?? []
