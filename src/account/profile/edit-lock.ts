import { formatDateParts, today, type DateParts } from '@/core/texts/dates'

/** The company's review of the last change of picture, nickname or name. */
export interface Review {
  createTime?: DateParts
  status?: string
}

export interface EditLock {
  /** Why the user can't change picture, nickname and name. */
  message: string
  /** A short form of `message`, shown beside each locked field. */
  note: string
}

export const underReviewLock: EditLock = { message: '信息审核中，不能修改哦！', note: '审核中' }
const onceAYearLock: EditLock = { message: '您的信息已更新，一年只能修改1次信息哦！', note: '一年改1次' }

/** Returns why the user can't change picture, nickname and name today, or nothing if the user can. */
export function profileEditLock({ createTime, status }: Review = {}, day = today()) {
  if (status === '审核中') return underReviewLock
  if (status !== '通过' || !createTime) return undefined
  return day < formatDateParts({ ...createTime, year: createTime.year + 1 }) ? onceAYearLock : undefined
}
