// JSON as the back-end and the store exchange it. The back-end writes `null` for what a record lacks; the app knows only
// `undefined`. The key stays, so that a record can go back as it came.

/** What the back-end calls its lists, and no text: an empty text there is an empty list. */
const listName = /^list$|List(VO|Response)?$|(DOS|VOS|Infos|Details)$/

/** What a text says; nothing when it is no JSON. Lists leave `null` out. */
export function readJson<T>(text?: string): T | undefined {
  // Much that the store may hold is not there: an error each time would take longer than reading it.
  if (!text) return undefined
  try {
    return withoutNull(JSON.parse(text)) as T | undefined
  } catch {
    return undefined
  }
}

function withoutNull(value: unknown, name = ''): unknown {
  if (value === null) return undefined
  if (value === '' && listName.test(name)) return []
  if (Array.isArray(value)) return value.filter(item => item !== null).map(item => withoutNull(item))
  if (typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, withoutNull(item, key)]))
}

/** The text for a record, or a list of them; what is `undefined` says `null` again. */
export const writeJson = (value: unknown) => JSON.stringify(value, (_, item: unknown) => item ?? null)
