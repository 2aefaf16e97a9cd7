import { computed } from 'vue'
import { store } from '@/platform/store'

export type SearchHistory = ReturnType<typeof searchHistory>

/** The words that were searched for on this phone. They survive every sign-out; SearchHistory.vue shows them. */
export function searchHistory(key: string) {
  const read = () => store.json<string[]>(key) ?? []
  return {
    /** The newest first. */
    words: computed(() => read().reverse()),
    add(word: string) {
      if (!read().includes(word)) store.setJson(key, [...read(), word])
    },
    clear: () => store.remove(key),
  }
}
