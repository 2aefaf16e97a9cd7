import { store, type Stored, type StoreKey } from '@/platform/store'

/** Puts several values into the store, each under its key. */
export function fillStore(values: { [Key in StoreKey]?: Partial<Stored[Key]> }) {
  for (const [key, value] of Object.entries(values)) store.set(key as StoreKey, value as never)
}

/** Tells whether the store has a value under this key. */
export const isStored = (key: StoreKey) => store.get(key as 'mobile') !== undefined
