import { computed } from 'vue'
import { store, type StoreKeyOf } from '@/platform/store'

declare module '@/platform/store' {
  interface Stored {
    $searchCircleStorage: string[]
    $searchCustomerStorage: string[]
    $searchDeliveryStorage: string[]
  }
}

export type SearchHistory = ReturnType<typeof searchHistory>

/** Keeps the words that were searched for on this phone, even after a sign-out. `SearchHistory.vue` shows them. */
export function searchHistory(key: StoreKeyOf<string[]>) {
  const read = () => store.list(key)
  return {
    /** The words, the newest first. */
    words: computed(() => read().reverse()),
    add(word: string) {
      if (!read().includes(word)) store.set(key, [...read(), word])
    },
    clear: () => store.remove(key),
  }
}
