import type { Amount } from '../texts/format'
import { parseList, malformedAnswerRefusal } from './list-in'

export { parseList } from './list-in'

// Where money depends on an answer, an answer of the wrong form must fail: the app must not take it for 0 or an empty
// list. If the server may leave out an empty list, the caller says so: `parseList(content ?? [])`.

/**
 * Returns a number that the server has sent as a number or as text. Returns `undefined` for anything else, such as an
 * empty text.
 */
export function parseNumber(value: unknown) {
  const plain = typeof value === 'string' ? value.replaceAll(',', '').trim() : value
  if (plain === '' || !['string', 'number'].includes(typeof plain)) return undefined
  return Number.isFinite(Number(plain)) ? Number(plain) : undefined
}

/** Returns an amount that the app can't go on without. Throws if the server has sent none. */
export function requiredAmount(value: Amount) {
  const amount = parseNumber(value)
  if (amount === undefined) throw malformedAnswerRefusal(value)
  return amount
}

/** Converts all texts and numbers in the fields with these names, at any depth of the answer. */
function convertFields<T>(answer: T, names: string[], convert: (value: string | number) => unknown): T {
  if (Array.isArray(answer)) return answer.map((one: unknown) => convertFields(one, names, convert)) as T
  if (typeof answer !== 'object' || answer === null) return answer
  const fields = Object.entries(answer).map(([name, value]: [string, unknown]) => [
    name,
    names.includes(name) && (typeof value === 'string' || typeof value === 'number')
      ? convert(value)
      : convertFields(value, names, convert),
  ])
  return Object.fromEntries(fields) as T
}

/**
 * Converts texts in these fields to numbers. An empty text becomes `undefined`; any other text that isn't a number
 * stays.
 */
export const withNumbers = <T>(answer: T, names: string[]) =>
  convertFields(answer, names, value => parseNumber(value) ?? (value || undefined))

const booleans: Partial<Record<string, boolean>> = {
  true: true,
  1: true,
  false: false,
  0: false,
  '': undefined,
}

/**
 * Converts these fields to `true` or `false`, and an empty text to `undefined`. The server also sends the text "false",
 * which JavaScript would take for true.
 */
export const withBooleans = <T>(answer: T, names: string[]) =>
  convertFields(answer, names, value => (value in booleans ? booleans[value] : value))

/** Converts an empty text in these fields to an empty list, which is what the server means by it. */
export const withLists = <T>(answer: T, names: string[]) =>
  convertFields(answer, names, value => (value === '' ? [] : value))

type Id = number | string

/** Returns the first id that names a record. The server also sends 0 or an empty text for a missing id. */
export const firstId = (...ids: (Id | undefined)[]) => ids.find(id => id && id !== '0')

/** A missing id equals no other id, not even another missing one. */
export const isSameId = (one?: Id, other?: Id) => Boolean(firstId(one)) && String(one) === String(other)

/**
 * Returns the records that have an id in one of these fields. The user can't choose a record without an id: the app
 * would choose all such records at once.
 */
export const recordsWithId = <T>(content: T[] | undefined, ...names: (keyof T)[]) =>
  parseList<T>(content ?? []).filter(one => firstId(...names.map(name => one[name] as Id)))

/** An unknown amount is shown as "-", not as 0. */
export const yuanAsReceived = (amount: Amount, placeholder = '-') =>
  `¥${(amount === '' ? undefined : amount) ?? placeholder}`

/** A field that the answer lacks keeps its value. */
export const mergeAnswer = <Known extends object, Answer extends object>(known: Known, answer?: Answer) => {
  const told = Object.entries(answer ?? {}).filter(([, value]) => value !== undefined)
  return { ...known, ...(Object.fromEntries(told) as Answer) }
}
