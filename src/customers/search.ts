import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { searchHistory } from '@/ui/search-history'
import type { Customer } from './customer'

/**
 * Returns the user's members whose name or phone contains the keywords. Without keywords: the members who have no
 * seller yet.
 */
export async function findSellerMembers(keywords = '') {
  const path = '/app/user/getCustomersListByKeywords'
  const found = await post<Customer[] | undefined>(path, { ...me(), keywords })
  return (found ?? []).filter(({ cusId }) => cusId)
}

/** All screens that search for customers share this history. */
export const customerSearchHistory = () => searchHistory('$searchCustomerStorage')
