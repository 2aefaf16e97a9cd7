// The server writes `null` for a missing value, the app uses `undefined`. Records keep their empty fields, so that the
// app can send a record back unchanged.

/** The names of the server's fields for lists. In these fields, an empty text stands for an empty list. */
const listFieldName = /^list$|List(VO|Response)?$|(DOS|VOS|Infos|Details)$/

/** Parses JSON. Returns nothing if the text is no JSON. Turns `null` into `undefined`, and leaves it out of lists. */
export function readJson<T>(text?: string): T | undefined {
  // The store often has no value: an exception each time would be slower than the parsing.
  if (!text) return undefined
  try {
    return withoutNull(JSON.parse(text)) as T | undefined
  } catch {
    return undefined
  }
}

function withoutNull(value: unknown, name = ''): unknown {
  if (value === null) return undefined
  if (value === '' && listFieldName.test(name)) return []
  if (Array.isArray(value)) return value.filter(item => item !== null).map(item => withoutNull(item))
  if (typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, withoutNull(item, key)]))
}

/** Writes `null` for `undefined`, as the server does. */
export const writeJson = (value: unknown) => JSON.stringify(value, (_, item: unknown) => item ?? null)
