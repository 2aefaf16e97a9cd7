import { listIn } from '@/core/server/answers'
import { post, send } from '@/core/server/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'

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
  listIn((await post<Member[] | undefined>('/app/user/search/customer', { ...me(), ...question })) ?? [])

export interface RegisteredCustomer {
  cusId: number
  name: string
  mobile: string
  customerType?: string
}

interface NewCustomer {
  name: string
  mobile: string
  customerType: 'MEMBER' | 'RETAIL'
  /** The phone of the seller who looks after him. */
  empMobile: string
}

/** Registers a customer without a code. Nothing comes back when the server refuses: the user has read why. */
export async function registerCustomer(customer: NewCustomer) {
  const path = '/app/user/add/customer/sjs'
  const { envelope } = await send<RegisteredCustomer>(path, { ...me(), ...customer })
  if (envelope.code === 0 && envelope.content) return envelope.content
  void alert(envelope.message || '新增失败！')
  return undefined
}
