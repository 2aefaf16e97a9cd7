import { post } from '@/core/request'
import { me } from '@/core/user'
import type { Customer } from './customer'

/** The user's members whose name or phone has these words; without any, the members who wait for a seller. */
export const findMembers = async (keywords = '') =>
  (await post<Customer[] | undefined>('/app/user/getCustomersListByKeywords', { ...me(), keywords })) ?? []
