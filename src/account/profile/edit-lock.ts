import { recordMomentText, today, type DateRecord } from '@/core/texts/dates'

/** How the company has judged the last change of picture, nickname or name. */
export interface Review {
  createTime?: DateRecord
  status?: string
}

export interface EditLock {
  /** Why the three can't be changed now. */
  message: string
  /** The same beside each of them. */
  note: string
}

export const underReview: EditLock = { message: '信息审核中，不能修改哦！', note: '审核中' }
const onceAYear: EditLock = { message: '您的信息已更新，一年只能修改1次信息哦！', note: '一年改1次' }

export function editLockOf({ createTime, status }: Review = {}, day = today()) {
  if (status === '审核中') return underReview
  if (status !== '通过' || !createTime) return undefined
  return day < recordMomentText({ ...createTime, year: createTime.year + 1 }) ? onceAYear : undefined
}
