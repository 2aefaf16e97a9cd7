import { computed, ref } from 'vue'

// The server sends a moment as milliseconds, as a local text ("2026-03-05 09:07:04", with or without ".0") or in parts:
// year, month, day and time. All functions here use the phone's time zone.

export interface DateParts {
  year: number
  /** 1 to 12. */
  monthValue: number
  dayOfMonth: number
  hour?: number
  minute?: number
  second?: number
}

type Moment = number | string | Date

/** How much of a moment is written: only the date, also hours and minutes, or also seconds. */
export type DateForm = keyof typeof lengths

const lengths = { isYMD: 10, isHM: 16, isHMS: 19 }

export const toDateParts = (date: Date): DateParts => ({
  year: date.getFullYear(),
  monthValue: date.getMonth() + 1,
  dayOfMonth: date.getDate(),
  hour: date.getHours(),
  minute: date.getMinutes(),
  second: date.getSeconds(),
})

const twoDigits = (value: number) => String(value).padStart(2, '0')

function datePartsText(record: DateParts, form: DateForm) {
  const { year, monthValue, dayOfMonth, hour = 0, minute = 0, second = 0 } = record
  if (!year || !monthValue || !dayOfMonth) return ''
  const date = [year, monthValue, dayOfMonth].map(twoDigits).join('-')
  const time = [hour, minute, second].map(twoDigits).join(':')
  return `${date} ${time}`.slice(0, lengths[form])
}

/** Returns an empty text for a moment that can't be read. */
function dateText(moment: Moment, form: DateForm) {
  const date = toDate(moment)
  if (Number.isNaN(date.getTime())) return ''
  return datePartsText(toDateParts(date), form)
}

const localText = /^(\d+)-(\d+)-(\d+)(?: (\d+):(\d+)(?::(\d+)(?:\.\d+)?)?)?$/

// iPhones can't read these texts themselves, and other browsers take a date without a time for UTC.
function toDate(moment: Moment) {
  const parts = typeof moment === 'string' ? localText.exec(moment) : null
  // Milliseconds can also be a text.
  if (!parts) return new Date(Number(moment) || moment)
  const [year = 0, month = 0, day = 0, hour, minute, second] = parts.slice(1).map(part => Number(part ?? 0))
  return new Date(year, month - 1, day, hour, minute, second)
}

/** Formats a moment, or the present one if none is given. */
export const formatMoment = (value?: Moment, form: DateForm = 'isYMD') => dateText(value || Date.now(), form)

/** A missing moment becomes an empty text. */
export const formatKnownMoment = (value: Moment | undefined, form: DateForm) =>
  value ? dateText(value, form) : ''

/** Returns the date of a moment, like "2026-03-05". A missing moment becomes an empty text. */
export const dateOnly = (value: Moment | undefined) => formatKnownMoment(value, 'isYMD')

/** Formats a date that the server has sent in parts. Any other value becomes an empty text. */
export const formatDateParts = (value: DateParts | string | number | undefined, form: DateForm = 'isYMD') =>
  value && typeof value === 'object' ? datePartsText(value, form) : ''

/** Formats a date in parts, or cuts a date-time text to the wanted length. */
export function formatServerMoment(form: DateForm, value: DateParts | string | number | undefined) {
  if (typeof value !== 'string') return formatDateParts(value, form)
  return form === 'isYMD' && value.length < lengths.isYMD ? '' : value.slice(0, lengths[form])
}

/** Writes "2026-03-05" as "2026年03月05日", and "2026-03" as "2026年03月". */
export const chineseDate = (text: string) =>
  text.replace(/^(\d+)-(\d+)/, '$1年$2月').replace(/-(\d+)$/, '$1日')

/** Removes the ".0" after the seconds of a date-time text. */
export const withoutFractionalSeconds = (value: string | undefined) =>
  value?.includes(':') ? value.replace('.0', '') : value

/** Reads a date or date-time text. A date without a time means midnight. */
export function stringToDate(text: string | undefined) {
  if (!text || text.length < lengths.isYMD) return undefined
  const date = toDate(text)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/**
 * Returns the milliseconds, or with `inSeconds` the seconds, of a date-time text. Without a text, it is the present
 * time. A text without seconds gives 0.
 */
export function toTimestamp(text?: string, inSeconds = false) {
  let time = Date.now()
  if (text) time = text.length < lengths.isHMS ? 0 : toDate(text).getTime() || 0
  return inSeconds ? time / 1000 : time
}

const dayChecks = ref(0)
const knownDay = computed(() => {
  void dayChecks.value
  return formatMoment()
})

/**
 * Returns today's date, like "2026-03-05". Everything that is computed from it changes at midnight, also on an open
 * screen.
 */
export function today() {
  const now = formatMoment()
  // The first caller on a new day renews everything that depends on `today`.
  if (knownDay.value !== now) queueMicrotask(updateToday)
  return now
}

/** Returns the present time in milliseconds. Texts that are computed from it, like "3天前", change at midnight. */
export function thisMoment() {
  today()
  return Date.now()
}

/** Renews everything that depends on `today` if a new day has begun. `updateTodayAtMidnight` calls this. */
export const updateToday = () => void dayChecks.value++

/** A negative number gives a date before today. */
export function dateFromToday(days: number) {
  const date = stringToDate(today())!
  date.setDate(date.getDate() + days)
  return dateOnly(date)
}

/** In a month that is too short, returns its last day. */
export function dateMonthsAgo(months: number) {
  const now = stringToDate(today())!
  const date = new Date(now.getFullYear(), now.getMonth() - months, now.getDate())
  if (date.getDate() !== now.getDate()) date.setDate(0)
  return dateOnly(date)
}

/**
 * Returns the period of the records that a list shows: the last year. Older ones are found by a search. The end is far
 * in the future, so that the newest records are listed even if the phone's date is wrong.
 */
export const periodFromYearAgoOnward = () => ({
  startTime: `${dateMonthsAgo(12)} 00:00:00`,
  endTime: '2099-12-31 23:59:59',
})

/** Returns today as a number like 20260305, to compare it with `chineseDateToNumber`. */
export const todayNumber = () => Number(today().replaceAll('-', ''))

/** Turns "2026年03月05日" into the number 20260305. A missing date becomes 0. */
export const chineseDateToNumber = (text: string | undefined) =>
  parseInt((text ?? '').replace(/[年月日]/g, ''), 10) || 0
