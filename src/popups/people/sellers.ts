import { post } from '@/core/server/request'
import { sellsThroughShowroom, showroomId, usesShowroom } from '@/core/rules'
import { currentUser, me, userId } from '@/core/user'

export interface Seller {
  empId: number
  name: string
  mobile: string
  sellerType?: string
  storeId?: number
  storeName?: string
}

/** The seller who serves an order, who closed its deal, or whose customers are listed. */
export type SellerRole = 'chooseSeller' | 'chooseDealSeller' | 'chooseCusSeller'

const counterAccount = 14406

function storeOffering(role: SellerRole) {
  const own = currentUser()?.storeId ?? ''
  const isOfShowroom =
    (role === 'chooseSeller' && usesShowroom()) || (role === 'chooseDealSeller' && sellsThroughShowroom())
  return own && isOfShowroom ? showroomId : own
}

/** The sellers of a store, without the user himself unless he counts too. */
export async function findSellers(role: SellerRole, withMyself = false) {
  const fields = { ...me(), storeId: storeOffering(role) }
  const sellers = (await post<Seller[] | undefined>('/app/employee/getSellerInByStoreId', fields)) ?? []
  return withMyself ? sellers : sellers.filter(isOtherSeller)
}

const isOtherSeller = ({ empId, name, sellerType = '', storeName }: Seller) =>
  empId &&
  String(empId) !== userId() &&
  ['SELLER', 'SUPERVISOR', 'MANAGER'].includes(sellerType) &&
  !(empId === counterAccount && name === storeName)

/** A seller as the orders hold him; of one chosen earlier perhaps only the first three fields. */
export interface ChosenSeller {
  assistEmpId: number | string
  assistEmpName?: string
  assistEmpPhone?: string
  assistStoreId?: number | string
  assistStoreName?: string
  storeId?: number | string
  storeName?: string
}

export const asChosen = ({ empId, name, mobile, storeId, storeName }: Seller): ChosenSeller => ({
  assistEmpId: empId,
  assistEmpName: name || '',
  assistEmpPhone: mobile || '',
  assistStoreId: storeId || '',
  assistStoreName: storeName || '',
  storeId: storeId || '',
  storeName: storeName || '',
})

/** Several sellers in the fields of one: each value with a comma behind it, also the last. */
export function joinSellers(list: ChosenSeller[]) {
  const joined = (field: keyof ChosenSeller) =>
    list.map(seller => (seller[field] ? `${seller[field]},` : '')).join('')
  const last = list.at(-1)
  return {
    assistEmpId: joined('assistEmpId'),
    assistEmpName: joined('assistEmpName'),
    assistEmpPhone: joined('assistEmpPhone'),
    assistStoreId: last?.storeId || last?.assistStoreId || '',
    assistStoreName: last?.storeName || last?.assistStoreName || '',
    list,
  }
}
