import { formatKnownMoment } from '@/core/texts/dates'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'

/** A record that the user came to work, left, or worked elsewhere. */
export interface ClockIn {
  id: number
  /** In milliseconds. */
  signinTime?: number
  /** 1: came to work. 2: left. 3: worked away from the store. Other codes are shown as "其他". */
  workStatus?: number
  /** Whether the user was near the store. */
  isSigninRange?: boolean
  signinPosition?: string
  remarks?: string
  signinImgUrl?: string
}

/** Finds the user's clock-ins, the newest first. `signinTime` is a day like "2026-03-05", or empty for all days. */
export const findClockIns = (signinTime: string, page: number, size: number) =>
  post<ListPage<ClockIn> | undefined>('/app/employee/query/signin', { ...me(), signinTime, page, size })

export const clockInTimeText = ({ signinTime }: ClockIn) => formatKnownMoment(signinTime, 'isHM')

const kinds: Record<number, string> = { 1: '上班', 2: '下班', 3: '外勤打卡' }
export const clockInKind = ({ workStatus = 0 }: ClockIn) => kinds[workStatus] ?? '其他'

export const clockInRangeText = ({ isSigninRange }: ClockIn) => (isSigninRange ? '范围内打卡' : '范围外打卡')
