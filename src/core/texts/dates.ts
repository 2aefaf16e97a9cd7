import { computed, ref } from 'vue'

// The back-end sends a moment as milliseconds, as a local date-time text ("2026-03-05 09:07:04", with or without
// ".0") or as a record, depending on the reply. Everything here is in the phone's time zone.

export interface DateRecord {
  year: number
  /** 1 to 12. */
  monthValue: number
  dayOfMonth: number
  hour?: number
  minute?: number
  second?: number
}

type Moment = number | string | Date

/** The date alone, with hours and minutes, or with seconds too. */
export type DateForm = keyof typeof lengths

const lengths = { isYMD: 10, isHM: 16, isHMS: 19 }

export const dateRecord = (date: Date): DateRecord => ({
  year: date.getFullYear(),
  monthValue: date.getMonth() + 1,
  dayOfMonth: date.getDate(),
  hour: date.getHours(),
  minute: date.getMinutes(),
  second: date.getSeconds(),
})

const twoDigits = (value: number) => String(value).padStart(2, '0')

function recordText(record: DateRecord, form: DateForm) {
  const { year, monthValue, dayOfMonth, hour = 0, minute = 0, second = 0 } = record
  if (!year || !monthValue || !dayOfMonth) return ''
  const date = [year, monthValue, dayOfMonth].map(twoDigits).join('-')
  const time = [hour, minute, second].map(twoDigits).join(':')
  return `${date} ${time}`.slice(0, lengths[form])
}

/** Empty for a moment that can't be read. */
function dateText(moment: Moment, form: DateForm) {
  const date = toDate(moment)
  if (Number.isNaN(date.getTime())) return ''
  return recordText(dateRecord(date), form)
}

const localText = /^(\d+)-(\d+)-(\d+)(?: (\d+):(\d+)(?::(\d+)(?:\.\d+)?)?)?$/

// iPhones don't read these texts by themselves, and other browsers take a bare date for UTC.
function toDate(moment: Moment) {
  const parts = typeof moment === 'string' ? localText.exec(moment) : null
  // Milliseconds can also come as text.
  if (!parts) return new Date(Number(moment) || moment)
  const [year = 0, month = 0, day = 0, hour, minute, second] = parts.slice(1).map(part => Number(part ?? 0))
  return new Date(year, month - 1, day, hour, minute, second)
}

/** The text of a moment; without one, of now. */
export const textOfMoment = (value?: Moment, form: DateForm = 'isYMD') => dateText(value || Date.now(), form)

/** The text of a moment that may be missing: then it is empty. */
export const knownMoment = (value: Moment | undefined, form: DateForm) => (value ? dateText(value, form) : '')

/** The date of a moment; without one, an empty text. */
export const dateOnly = (value: Moment | undefined) => knownMoment(value, 'isYMD')

/** The text of a date record; of anything else an empty text. */
export const recordMomentText = (
  value: DateRecord | string | number | undefined,
  form: DateForm = 'isYMD',
) => (value && typeof value === 'object' ? recordText(value, form) : '')

/** The text of a date record, or a date-time text cut to the form. */
export function shortenedMoment(form: DateForm, value: DateRecord | string | number | undefined) {
  if (typeof value !== 'string') return recordMomentText(value, form)
  return form === 'isYMD' && value.length < lengths.isYMD ? '' : value.slice(0, lengths[form])
}

/** "2026-03-05" as "2026年03月05日", and the month "2026-03" as "2026年03月". */
export const dateInWords = (text: string) =>
  text.replace(/^(\d+)-(\d+)/, '$1年$2月').replace(/-(\d+)$/, '$1日')

/** A date-time text without the ".0" behind its seconds. */
export const withoutFraction = (value: string | undefined) =>
  value?.includes(':') ? value.replace('.0', '') : value

/** The moment that a date or date-time text names; a date alone means its midnight. */
export function stringToDate(text: string | undefined) {
  if (!text || text.length < lengths.isYMD) return undefined
  const date = toDate(text)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/** The milliseconds of a date-time text; of now without a text, 0 for a text without seconds. */
export function millisecondsOf(text?: string, inSeconds = false) {
  let time = Date.now()
  if (text) time = text.length < lengths.isHMS ? 0 : toDate(text).getTime() || 0
  return inSeconds ? time / 1000 : time
}

const looks = ref(0)
const lastDay = computed(() => {
  void looks.value
  return textOfMoment()
})

/** Today, like "2026-03-05". What is computed from it, or drawn, follows the day as long as its screen is open. */
export function today() {
  const now = textOfMoment()
  // Whoever notices another day first tells the others.
  if (lastDay.value !== now) queueMicrotask(lookAtCalendar)
  return now
}

/** This moment, for texts like "3天前": they follow the day, too. */
export function thisMoment() {
  today()
  return Date.now()
}

/** What follows the day hears whether another one has begun. `followDay` calls it. */
export const lookAtCalendar = () => void looks.value++

/** So many days after today; before it, below zero. */
export function daysFromToday(days: number) {
  const date = stringToDate(today())!
  date.setDate(date.getDate() + days)
  return dateOnly(date)
}

/** The same day some months ago, or the last one of a month that is too short. */
export function monthsAgo(months: number) {
  const now = stringToDate(today())!
  const date = new Date(now.getFullYear(), now.getMonth() - months, now.getDate())
  if (date.getDate() !== now.getDate()) date.setDate(0)
  return dateOnly(date)
}

/**
 * The last year, whose orders are listed; older ones are found by a search. It ends on no day that the phone tells: where the
 * date is behind, the newest orders would be missing.
 */
export const listedYear = () => ({
  startTime: `${monthsAgo(12)} 00:00:00`,
  endTime: '2099-12-31 23:59:59',
})

/** Today as a number like 20260305, to be compared with `dayNumber`. */
export const todayNumber = () => Number(today().replaceAll('-', ''))

/** "2026年03月05日" as the number 20260305; 0 without a date. */
export const dayNumber = (text: string | undefined) =>
  parseInt((text ?? '').replace(/[年月日]/g, ''), 10) || 0
