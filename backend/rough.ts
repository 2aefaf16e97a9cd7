import type { World } from './world'

/**
 * A field that a test changes in all answers to a path, because a real server sometimes sends it differently: `{ path:
 * '/app/order/enter', field: 'content.totalGoodsInfo.retailPrice', as: 'null' }`.
 * In a list, the field changes in every line; `content.totalGoodsInfo.0.retailPrice` changes only the first line.
 */
export interface RoughField {
  path: string
  field: string
  as: keyof typeof ways
  /** Becomes true when an answer contains the field. */
  isMet?: boolean
}

const ways = {
  missing: () => undefined,
  null: () => null,
  empty: () => '',
  zero: () => 0,
  /** Turns numbers and booleans into text, and a text into a number if it is one. */
  'other type': (value: unknown) =>
    ['number', 'boolean'].includes(typeof value) ? String(value) : Number(value) ? Number(value) : value,
  'unknown code': (value: unknown) => (typeof value === 'number' ? 97 : 'NEW_CODE'),
}

/** Returns the JSON of an answer, with the fields changed that a test has named in `world.rough`. */
export function changeRoughFields({ rough }: World, path: string, envelope: string) {
  const own = rough.filter(one => one.path === path)
  if (!own.length) return envelope
  const answer: object = JSON.parse(envelope)
  for (const one of own) if (changeField(answer, one.field.split('.'), ways[one.as])) one.isMet = true
  return JSON.stringify(answer)
}

/** Returns whether the answer contains the field. */
function changeField(
  value: unknown,
  [name = '', ...rest]: string[],
  way: (value: unknown) => unknown,
): boolean {
  if (Array.isArray(value) && !/^\d+$/.test(name))
    return value.map(line => changeField(line, [name, ...rest], way)).includes(true)
  if (typeof value !== 'object' || value === null || !(name in value)) return false
  const record = value as Record<string, unknown>
  if (rest.length) return changeField(record[name], rest, way)
  record[name] = way(record[name])
  return true
}
