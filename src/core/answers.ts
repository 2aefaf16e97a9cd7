import type { Amount } from './format'
import { wrongForm } from './list-in'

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

/** An answer in which the fields of these names, however deep, hold numbers where they came as text, and no empty text. */
export function withNumbers<T>(answer: T, names: string[]): T {
  if (Array.isArray(answer)) return answer.map((one: unknown) => withNumbers(one, names)) as T
  if (typeof answer !== 'object' || answer === null) return answer
  const read = (name: string, value: unknown) =>
    names.includes(name) && typeof value === 'string'
      ? (numberIn(value) ?? (value || undefined))
      : withNumbers(value, names)
  return Object.fromEntries(Object.entries(answer).map(([name, value]) => [name, read(name, value)])) as T
}

/** An amount as it was sent; one that isn't known is not 0. */
export const yuanAsSent = (amount: Amount, none = '-') => `¥${(amount === '' ? undefined : amount) ?? none}`

/** What is known of something, with what an answer says of it: a field that the answer lacks stays as it was. */
export const withAnswer = <Known extends object, Answer extends object>(known: Known, answer?: Answer) => {
  const told = Object.entries(answer ?? {}).filter(([, value]) => value !== undefined)
  return { ...known, ...(Object.fromEntries(told) as Answer) }
}
