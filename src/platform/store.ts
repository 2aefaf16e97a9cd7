import { Preferences } from '@capacitor/preferences'
import { shallowReactive } from 'vue'
import { readJson, writeJson } from './json'

// The app's key-value store, which survives restarts. It is read and written synchronously, from memory, and written
// through to the device. Reading inside a template or a computed value follows later changes.

/** What lies under each key: a text as it is, a record or a list as JSON. Each area adds its own keys. */
// oxlint-disable-next-line typescript/no-empty-object-type
export interface Stored {}
export type StoreKey = keyof Stored
/** The keys under which this lies. */
export type KeyOf<Kind> = { [Key in StoreKey]: Stored[Key] extends Kind ? Key : never }[StoreKey]
type ListKey = KeyOf<unknown[]>
type RecordKey = Exclude<KeyOf<object>, ListKey>
/** Any field of a record may be missing: an older version has left it. */
type Value<Key extends StoreKey> = Key extends RecordKey ? Partial<Stored[Key]> : Stored[Key]

const values = shallowReactive(new Map<string, string>())
let written: Promise<void> = Promise.resolve()
const unwritten = new Set<string>()

/** Writes what stands under the key once the present step has ended: a value replaced at once is never missing. */
function writeLater(key: string) {
  if (!unwritten.size) written = written.then(writeAll)
  unwritten.add(key)
}

async function writeAll() {
  for (const key of unwritten) {
    unwritten.delete(key)
    const value = values.get(key)
    try {
      await (value === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value }))
    } catch (error) {
      console.error('The store could not be written', error)
    }
  }
}

/** Fills the store from the device; nothing may read it before. */
export async function loadStore() {
  const { keys } = await Preferences.keys()
  const stored = await Promise.all(
    keys.map(async key => [key, (await Preferences.get({ key })).value] as const),
  )
  values.clear()
  for (const [key, value] of stored) if (value !== null) values.set(key, value)
}

/** What has another form than was expected counts as absent: an older version may have left it. */
function read(key: StoreKey, isList: boolean) {
  const value = readJson<unknown>(values.get(key))
  return typeof value === 'object' && Array.isArray(value) === isList ? value : undefined
}

export const store = {
  /** The text under a key; an empty text counts as none. */
  get: <Key extends KeyOf<string>>(key: Key) => (values.get(key) || undefined) as Stored[Key] | undefined,

  /** The record under a key. */
  record: <Key extends RecordKey>(key: Key) => read(key, false) as Value<Key> | undefined,

  /** The list under a key, empty when there is none. */
  list: <Key extends ListKey>(key: Key) => (read(key, true) ?? []) as Stored[Key],

  /** Nothing in place of a value removes it. */
  set<Key extends StoreKey>(key: Key, value: Value<Key> | undefined) {
    if (value === undefined) return store.remove(key)
    const text = typeof value === 'string' ? value : writeJson(value)
    if (values.get(key) === text) return
    values.set(key, text)
    writeLater(key)
  },

  remove(...keys: StoreKey[]) {
    for (const key of keys) if (values.delete(key)) writeLater(key)
  },

  /** Resolves once all that was set before is on the device. */
  written: () => written,
}
