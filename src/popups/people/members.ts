import { parseList } from '@/core/server/answers'
import { post, postAllowingRefusal } from '@/core/server/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'

export interface SearchedCustomer {
  cusId: number
  cusName: string
  cusPhone: string
  customerType?: string
  /** The seller and the store that look after this customer. */
  empId?: number
  empName?: string
  empPhone?: string
  storeId?: number
  storeName?: string
}

interface CustomerSearch {
  /** A part of the name or of the phone number. */
  keywords: string
  /** The seller whose customers are searched. If it is missing, the user's own customers are searched. */
  userId?: number | string
  /** Finds only customers who can have an order of art paint. */
  orderType?: 'FW_ORDER'
}

export const searchCustomers = async (question: CustomerSearch) =>
  parseList(
    (await post<SearchedCustomer[] | undefined>('/app/user/search/customer', { ...me(), ...question })) ?? [],
  )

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
  /** The phone number of the seller who will look after the customer. */
  empMobile: string
}

/** Registers a customer without a verification code. If the server refuses, shows why and returns nothing. */
export async function registerCustomer(customer: NewCustomer) {
  const path = '/app/user/add/customer/sjs'
  const { envelope } = await postAllowingRefusal<RegisteredCustomer>(path, { ...me(), ...customer })
  if (envelope.code === 0 && envelope.content) return envelope.content
  void alert(envelope.message || '新增失败！')
  return undefined
}
