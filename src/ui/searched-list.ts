import { ref } from 'vue'
import { withoutSpaces } from '@/core/texts/format'
import type { ListPage } from '@/core/server/request'
import { usePagedList, type PagedListOptions } from './paged-list'

/** Keeps the words of a search for `SearchField.vue`, with any list. `show` loads the list again. */
export function useSearchWords(show: () => unknown, words = '') {
  /** The text in the search field. */
  const text = ref(words)
  /** The words that the list was last searched for, without spaces. Empty: the list shows everything. */
  const keywords = ref(withoutSpaces(words))

  function search(wanted = text.value) {
    text.value = wanted
    keywords.value = withoutSpaces(wanted)
    return show()
  }

  return { text, keywords, search }
}

/**
 * Loads a list in pages that `SearchField.vue` searches: `@search="list.search"`. If the screen itself fills
 * the field, it also needs `v-model`.
 */
export function useSearchedList<T>(
  ask: (page: number, keywords: string) => Promise<ListPage<T> | undefined>,
  options: PagedListOptions<T>,
) {
  const words = useSearchWords(() => list.reload())
  const { question } = options
  const list = usePagedList(page => ask(page, words.keywords.value), {
    ...options,
    question: question && (() => [question(), words.keywords.value]),
  })
  return { ...list, ...words }
}
