import { listIn } from '@/core/server/list-in'
import { post, type Page } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'

// Members get coins for signing in day by day, and pay a part of their orders with them.

export interface SignInFigures {
  /** Whether today's sign-in is still open. */
  canSign?: boolean
  consecutiveSignDays?: number
  monthlySignDays?: number
  totalSignDays?: number
  totalAwardsQty?: number
}

function asCustomer() {
  const { userId: cusId, identityType } = me()
  return { cusId, identityType }
}

export const signInFigures = () =>
  post<SignInFigures | undefined>('/app/customer/sign/overview', asCustomer())

export interface SignIn {
  /** Milliseconds. */
  signTime: number
}

export interface SignIns {
  data?: SignIn[]
  totalPage?: number
}

export async function signInsPage(page: number): Promise<Page<SignIn>> {
  const fields = { ...asCustomer(), page, size: 10 }
  const reply = await post<SignIns | undefined>('/app/customer/sign/detail', fields)
  return { list: listIn(reply?.data ?? []), pages: reply?.totalPage }
}

export interface CoinChange {
  /** Milliseconds. */
  createTime?: number
  remark?: string
  variationQuantity: number
  /** What the user has now. */
  totalQuantity?: number
}

/** The server knows them by their position, from 1. */
export const coinTabs = ['全部', '获得', '使用']

export function coinChangesPage(tab: number, page: number) {
  const fields = { ...meAsUserID(), showType: tab + 1, page, size: 10 }
  return post<Page<CoinChange> | undefined>('/app/quencoin/variation/list', fields)
}
