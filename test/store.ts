/*
 * Seeds the app's store and tells whether a key has a value.
 */
import { store, type Stored, type StoreKey } from '@/platform/store'

export function fillStore(values: { [Key in StoreKey]?: Partial<Stored[Key]> }) {
  for (const [key, value] of Object.entries(values)) store.set(key as StoreKey, value as never)
}

/**
 * Only `undefined` counts as absent: `false`, `0` or `null` is stored.
 */
export const isStored = (key: StoreKey) => store.get(key as 'mobile') !== undefined
