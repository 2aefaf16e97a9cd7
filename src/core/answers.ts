import type { Amount } from './format'
import { Refusal } from './request'

// Where money hangs on an answer, one of the wrong form is a failure that the user reads: not 0, and not an empty list.
// Whoever knows that nothing stands for none says so: `listIn(content ?? [])`.

const wrongForm = (content: unknown) => new Refusal({ code: 0, content })

/** A list that the server sends as it is, with its lines numbered, or as a page. */
export function listIn<T>(content: T[] | object | undefined): T[] {
  if (Array.isArray(content)) return content
  if (typeof content !== 'object' || content === null) throw wrongForm(content)
  if ('list' in content) return listIn(content.list as T[])
  const lines = Object.entries(content)
  if (!lines.length || lines.some(([number]) => !/^\d+$/.test(number))) throw wrongForm(content)
  return lines.map(([, line]) => line as T)
}

/** An amount that the server sends as a number or as text. */
export function amountIn(value: Amount) {
  const text = typeof value === 'string' ? value.replaceAll(',', '').trim() : value
  const amount = text === '' || text === undefined || text === null ? NaN : Number(text)
  if (!Number.isFinite(amount)) throw wrongForm(value)
  return amount
}
