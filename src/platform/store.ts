import { Preferences } from '@capacitor/preferences'
import { shallowReactive } from 'vue'
import { readJson, writeJson } from './json'

// The app's key-value store: texts that survive restarts. It is read and written synchronously, from memory, and
// written through to the device. Reading inside a template or a computed value follows later changes.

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

export const store = {
  /** The text under a key; an empty text counts as none. */
  get: (key: string) => values.get(key) || undefined,

  /** The record or list stored as JSON; nothing when there is none or it can't be read. */
  json: <T>(key: string) => readJson<T>(values.get(key)),

  set(key: string, value: string) {
    if (values.get(key) === value) return
    values.set(key, value)
    writeLater(key)
  },

  setJson(key: string, value: unknown) {
    store.set(key, writeJson(value))
  },

  remove(...keys: string[]) {
    for (const key of keys) if (values.delete(key)) writeLater(key)
  },

  /** Resolves once all that was set before is on the device. */
  written: () => written,
}
