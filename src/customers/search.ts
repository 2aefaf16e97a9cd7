import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { searchHistory } from '@/ui/search-history'
import type { Customer } from './customer'

/** The user's members whose name or phone has these words; without any, the members who wait for a seller. */
export async function findMembers(keywords = '') {
  const path = '/app/user/getCustomersListByKeywords'
  const found = await post<Customer[] | undefined>(path, { ...me(), keywords })
  return (found ?? []).filter(({ cusId }) => cusId)
}

/** The words by which customers were searched for, wherever that was. */
export const customerHistory = () => searchHistory('$searchCustomerStorage')
