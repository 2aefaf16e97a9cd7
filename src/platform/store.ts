import { Preferences } from '@capacitor/preferences'
import { shallowReactive } from 'vue'
import { readJson, writeJson } from './json'

// Keeps values on the phone when the app restarts. The app reads them from memory, and each change is also saved on the
// phone. Templates and computed values follow later changes.

/**
 * The type of the value under each key. Each area adds its own keys. A text is stored as it is, a record or a list as
 * JSON.
 */
// oxlint-disable-next-line typescript/no-empty-object-type
export interface Stored {}
export type StoreKey = keyof Stored
/** The keys whose values have this type. */
export type StoreKeyOf<Kind> = { [Key in StoreKey]: Stored[Key] extends Kind ? Key : never }[StoreKey]
type ListKey = StoreKeyOf<unknown[]>
type RecordKey = Exclude<StoreKeyOf<object>, ListKey>
/**
 * The type of a value that was read. Any field of a record may be missing, because an older version of the app may have
 * stored it.
 */
type StoredValue<Key extends StoreKey> = Key extends RecordKey ? Partial<Stored[Key]> : Stored[Key]

const values = shallowReactive(new Map<string, string>())
let written: Promise<void> = Promise.resolve()
const unwritten = new Set<string>()

/**
 * Saves a value on the phone after the running code has finished. If this code removes the value and sets it again, the
 * phone never loses it.
 */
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

/** Nothing may read the store before this has ended. */
export async function loadStoredValues() {
  const { keys } = await Preferences.keys()
  const stored = await Promise.all(
    keys.map(async key => [key, (await Preferences.get({ key })).value] as const),
  )
  values.clear()
  for (const [key, value] of stored) if (value !== null) values.set(key, value)
}

/**
 * Returns a stored record or list. Returns nothing if the value has another form: an older version of the app may have
 * stored it.
 */
function readObject(key: StoreKey, isList: boolean) {
  const value = readJson<unknown>(values.get(key))
  return typeof value === 'object' && Array.isArray(value) === isList ? value : undefined
}

export const store = {
  /** Returns a text, or nothing if none is stored or it is empty. */
  get: <Key extends StoreKeyOf<string>>(key: Key) =>
    (values.get(key) || undefined) as Stored[Key] | undefined,

  record: <Key extends RecordKey>(key: Key) => readObject(key, false) as StoredValue<Key> | undefined,

  list: <Key extends ListKey>(key: Key) => (readObject(key, true) ?? []) as Stored[Key],

  /** `undefined` removes the key. */
  set<Key extends StoreKey>(key: Key, value: StoredValue<Key> | undefined) {
    if (value === undefined) return store.remove(key)
    const text = typeof value === 'string' ? value : writeJson(value)
    if (values.get(key) === text) return
    values.set(key, text)
    writeLater(key)
  },

  remove(...keys: StoreKey[]) {
    for (const key of keys) if (values.delete(key)) writeLater(key)
  },

  /** Waits until all changes so far are saved on the phone. */
  written: () => written,
}
