import { toRaw } from 'vue'

/** A deep copy of plain data. Unlike `structuredClone` it takes reactive records; files go by reference. */
export function copy<T>(value: T): T {
  const raw: unknown = toRaw(value)
  if (Array.isArray(raw)) return raw.map(copy) as T
  if (isRecord(raw))
    return Object.fromEntries(Object.entries(raw).map(([key, item]) => [key, copy(item)])) as T
  return raw as T
}

export const sameData = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

function isRecord(value: unknown): value is Record<string, unknown> {
  if (value === null || typeof value !== 'object') return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
