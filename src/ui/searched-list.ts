import { ref } from 'vue'
import { withoutSpaces } from '@/core/texts/format'
import type { Page } from '@/core/server/request'
import { usePagedList, type PagedListOptions } from './paged-list'

/** What SearchField.vue searches by, for any list: `show` loads it anew. */
export function useSearchWords(show: () => unknown, words = '') {
  /** What stands in the field. */
  const text = ref(words)
  /** What the list was searched by; without any it shows all. */
  const keywords = ref(withoutSpaces(words))

  function search(wanted = text.value) {
    text.value = wanted
    keywords.value = withoutSpaces(wanted)
    return show()
  }

  return { text, keywords, search }
}

/** A paged list that SearchField.vue searches: `@search="list.search"`, and `v-model` for a screen that fills the field. */
export function useSearchedList<T>(
  ask: (page: number, keywords: string) => Promise<Page<T> | undefined>,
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
