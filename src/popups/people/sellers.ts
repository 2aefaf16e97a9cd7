import { post } from '@/core/server/request'
import { canDealSellerBeFromShowroom, showroomId, isUserServedByShowroom } from '@/core/rules'
import { currentUser, me, userId } from '@/core/user'

export interface StoreSeller {
  empId: number
  name: string
  mobile: string
  sellerType?: string
  storeId?: number
  storeName?: string
}

/**
 * What the seller is chosen for. `chooseSeller`: serves the customer of an order. `chooseDealSeller`: has closed the
 * deal. `chooseCusSeller`: looks after the customers in a list.
 */
export type SellerRole = 'chooseSeller' | 'chooseDealSeller' | 'chooseCusSeller'

const counterAccount = 14406

function sellerStoreId(role: SellerRole) {
  const own = currentUser()?.storeId ?? ''
  const isOfShowroom =
    (role === 'chooseSeller' && isUserServedByShowroom()) ||
    (role === 'chooseDealSeller' && canDealSellerBeFromShowroom())
  return own && isOfShowroom ? showroomId : own
}

/** Unless `withMyself` is true, leaves out the user, the counter account and staff who don't sell. */
export async function findStoreSellers(role: SellerRole, withMyself = false) {
  const fields = { ...me(), storeId: sellerStoreId(role) }
  const sellers = (await post<StoreSeller[] | undefined>('/app/employee/getSellerInByStoreId', fields)) ?? []
  return withMyself ? sellers : sellers.filter(isColleague)
}

const isColleague = ({ empId, name, sellerType = '', storeName }: StoreSeller) =>
  empId &&
  String(empId) !== userId() &&
  ['SELLER', 'SUPERVISOR', 'MANAGER'].includes(sellerType) &&
  !(empId === counterAccount && name === storeName)

/**
 * A seller with the field names that orders use. If the seller was chosen earlier, only the first three fields may be
 * known.
 */
export interface ChosenSeller {
  assistEmpId: number | string
  assistEmpName?: string
  assistEmpPhone?: string
  assistStoreId?: number | string
  assistStoreName?: string
  storeId?: number | string
  storeName?: string
}

export const toChosenSeller = ({ empId, name, mobile, storeId, storeName }: StoreSeller): ChosenSeller => ({
  assistEmpId: empId,
  assistEmpName: name || '',
  assistEmpPhone: mobile || '',
  assistStoreId: storeId || '',
  assistStoreName: storeName || '',
  storeId: storeId || '',
  storeName: storeName || '',
})

/**
 * Joins several sellers into the fields of a single one. In the `assistEmp…` fields, a comma follows each value, also
 * the last one. The store is that of the last seller.
 */
export function joinSellerFields(list: ChosenSeller[]) {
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
