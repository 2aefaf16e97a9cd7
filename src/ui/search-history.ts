import { computed } from 'vue'
import { store, type KeyOf } from '@/platform/store'

declare module '@/platform/store' {
  interface Stored {
    $searchCircleStorage: string[]
    $searchCustomerStorage: string[]
    $searchDeliveryStorage: string[]
  }
}

export type SearchHistory = ReturnType<typeof searchHistory>

/** The words that were searched for on this phone. They survive every sign-out; SearchHistory.vue shows them. */
export function searchHistory(key: KeyOf<string[]>) {
  const read = () => store.list(key)
  return {
    /** The newest first. */
    words: computed(() => read().reverse()),
    add(word: string) {
      if (!read().includes(word)) store.set(key, [...read(), word])
    },
    clear: () => store.remove(key),
  }
}
