import { parseList } from '@/core/server/list-in'
import { post, type ListPage } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'

// Members get coins (Quencoin) for their daily check-in (签到), and pay a part of their orders with them.

export interface CheckInTotals {
  /** Whether the user can still check in today. */
  canSign?: boolean
  consecutiveSignDays?: number
  monthlySignDays?: number
  totalSignDays?: number
  totalAwardsQty?: number
}

function customerFields() {
  const { userId: cusId, identityType } = me()
  return { cusId, identityType }
}

export const loadDailyCheckInTotals = () =>
  post<CheckInTotals | undefined>('/app/customer/sign/overview', customerFields())

export interface CheckIn {
  /** Milliseconds. */
  signTime: number
}

export interface CheckInsAnswer {
  data?: CheckIn[]
  totalPage?: number
}

export async function loadDailyCheckIns(page: number): Promise<ListPage<CheckIn>> {
  const fields = { ...customerFields(), page, size: 10 }
  const reply = await post<CheckInsAnswer | undefined>('/app/customer/sign/detail', fields)
  return { list: parseList(reply?.data ?? []), pages: reply?.totalPage }
}

export interface CoinChange {
  /** Milliseconds. */
  createTime?: number
  remark?: string
  variationQuantity: number
  /** The user's present balance, not the one after this change. */
  totalQuantity?: number
}

/** The tabs of the coin list. The server identifies a tab by its position, starting at 1. */
export const coinTabs = ['全部', '获得', '使用']

/** Loads how the user has earned and spent coins (Quencoin). `tab` is a position in `coinTabs`, starting at 0. */
export function loadCoinChanges(tab: number, page: number) {
  const fields = { ...meAsUserID(), showType: tab + 1, page, size: 10 }
  return post<ListPage<CoinChange> | undefined>('/app/quencoin/variation/list', fields)
}
