import { knownMoment } from '@/core/texts/dates'
import { post, type Page } from '@/core/server/request'
import { me } from '@/core/user'

/** When the user came to work, left, or worked elsewhere. */
export interface ClockIn {
  id: number
  /** Milliseconds. */
  signinTime?: number
  /** 1 coming, 2 leaving, 3 away from the store; anything else counts as another reason. */
  workStatus?: number
  /** At the store. */
  isSigninRange?: boolean
  signinPosition?: string
  remarks?: string
  signinImgUrl?: string
}

/** The user's own, the newest first: of a day like "2026-03-05", or of all when it is empty. */
export const findClockIns = (signinTime: string, page: number, size: number) =>
  post<Page<ClockIn> | undefined>('/app/employee/query/signin', { ...me(), signinTime, page, size })

export const momentOf = ({ signinTime }: ClockIn) => knownMoment(signinTime, 'isHM')

const kinds: Record<number, string> = { 1: '上班', 2: '下班', 3: '外勤打卡' }
export const clockInKind = ({ workStatus = 0 }: ClockIn) => kinds[workStatus] ?? '其他'

export const rangeText = ({ isSigninRange }: ClockIn) => (isSigninRange ? '范围内打卡' : '范围外打卡')
