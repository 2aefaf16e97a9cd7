import type { World } from './world'

/**
 * A field that comes otherwise than in the stand-in's tidy answers, as a real server now and then sends it:
 * `{ path: '/app/order/enter', field: 'content.totalGoodsInfo.retailPrice', as: 'null' }`. All lines of a list have it
 * so, or one: `content.totalGoodsInfo.0.retailPrice`.
 */
export interface Roughness {
  path: string
  field: string
  as: keyof typeof ways
  /** An answer had the field. */
  isMet?: boolean
}

const ways = {
  missing: () => undefined,
  null: () => null,
  /** A text in which nothing stands. */
  empty: () => '',
  zero: () => 0,
  /** A number, or yes and no, as text; a text as number. */
  'other type': (value: unknown) =>
    ['number', 'boolean'].includes(typeof value) ? String(value) : Number(value) ? Number(value) : value,
  'unknown code': (value: unknown) => (typeof value === 'number' ? 97 : 'NEW_CODE'),
}

/** An envelope on its way out, with what the world has rough. */
export function roughen({ rough }: World, path: string, envelope: string) {
  const own = rough.filter(one => one.path === path)
  if (!own.length) return envelope
  const answer: object = JSON.parse(envelope)
  for (const one of own) if (change(answer, one.field.split('.'), ways[one.as])) one.isMet = true
  return JSON.stringify(answer)
}

/** Tells whether the field was there. */
function change(value: unknown, [name = '', ...rest]: string[], way: (value: unknown) => unknown): boolean {
  if (Array.isArray(value) && !/^\d+$/.test(name))
    return value.map(line => change(line, [name, ...rest], way)).includes(true)
  if (typeof value !== 'object' || value === null || !(name in value)) return false
  const record = value as Record<string, unknown>
  if (rest.length) return change(record[name], rest, way)
  record[name] = way(record[name])
  return true
}
