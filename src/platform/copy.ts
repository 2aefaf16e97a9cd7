import { toRaw } from 'vue'

/**
 * Returns a copy of data. Unlike `structuredClone`, accepts reactive records. The copy contains the same files, not
 * copies of them.
 */
export function deepCopy<T>(value: T): T {
  const raw: unknown = toRaw(value)
  if (Array.isArray(raw)) return raw.map(deepCopy) as T
  if (isPlainObject(raw))
    return Object.fromEntries(Object.entries(raw).map(([key, item]) => [key, deepCopy(item)])) as T
  return raw as T
}

export const isSameData = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

function isPlainObject(value: unknown): value is Record<string, unknown> {
  if (value === null || typeof value !== 'object') return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
