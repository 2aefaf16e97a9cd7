import type { Amount } from '../texts/format'
import { listIn, wrongForm } from './list-in'

export { listIn } from './list-in'

// Where money hangs on an answer, one of the wrong form is a failure that the user reads: not 0, and not an empty list.
// Whoever knows that nothing stands for none says so: `listIn(content ?? [])`.

/** A number that the server sends as it is or as text; nothing for anything else, an empty text included. */
export function numberIn(value: unknown) {
  const plain = typeof value === 'string' ? value.replaceAll(',', '').trim() : value
  if (plain === '' || !['string', 'number'].includes(typeof plain)) return undefined
  return Number.isFinite(Number(plain)) ? Number(plain) : undefined
}

/** An amount without which nothing can go on. */
export function amountIn(value: Amount) {
  const amount = numberIn(value)
  if (amount === undefined) throw wrongForm(value)
  return amount
}

/** An answer in which the fields of these names, however deep, are read where they came as a text or a number. */
function withRead<T>(answer: T, names: string[], read: (value: string | number) => unknown): T {
  if (Array.isArray(answer)) return answer.map((one: unknown) => withRead(one, names, read)) as T
  if (typeof answer !== 'object' || answer === null) return answer
  const fields = Object.entries(answer).map(([name, value]: [string, unknown]) => [
    name,
    names.includes(name) && (typeof value === 'string' || typeof value === 'number')
      ? read(value)
      : withRead(value, names, read),
  ])
  return Object.fromEntries(fields) as T
}

/** These fields hold numbers where they came as text, and no empty text. */
export const withNumbers = <T>(answer: T, names: string[]) =>
  withRead(answer, names, value => numberIn(value) ?? (value || undefined))

const flags: Partial<Record<string, boolean>> = { true: true, 1: true, false: false, 0: false, '': undefined }

/** These fields say yes or no, or nothing: as text, "false" would count as yes, and an empty one as no. */
export const withFlags = <T>(answer: T, names: string[]) =>
  withRead(answer, names, value => (value in flags ? flags[value] : value))

/** These fields hold lists, though nothing in their names says so: an empty text is an empty one. */
export const withLists = <T>(answer: T, names: string[]) =>
  withRead(answer, names, value => (value === '' ? [] : value))

type Id = number | string

/** What names a record: the first of these that says something. The server also writes 0 or an empty text for none. */
export const idOf = (...ids: (Id | undefined)[]) => ids.find(id => id && id !== '0')

/** Whether two ids name the same record. What has none is like no other. */
export const isSameId = (one?: Id, other?: Id) => Boolean(idOf(one)) && String(one) === String(other)

/**
 * A list from which the user chooses, with the fields that can name a record of it. What has none of them is left out: it
 * would be chosen with all others like it.
 */
export const namedIn = <T>(content: T[] | undefined, ...names: (keyof T)[]) =>
  listIn<T>(content ?? []).filter(one => idOf(...names.map(name => one[name] as Id)))

/** An amount as it was sent; one that isn't known is not 0. */
export const yuanAsSent = (amount: Amount, none = '-') => `¥${(amount === '' ? undefined : amount) ?? none}`

/** What is known of something, with what an answer says of it: a field that the answer lacks stays as it was. */
export const withAnswer = <Known extends object, Answer extends object>(known: Known, answer?: Answer) => {
  const told = Object.entries(answer ?? {}).filter(([, value]) => value !== undefined)
  return { ...known, ...(Object.fromEntries(told) as Answer) }
}
