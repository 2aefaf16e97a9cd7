import { ref } from 'vue'
import { withoutSpaces } from '@/core/format'
import type { Page } from '@/core/request'
import { usePagedList, type PagedListOptions } from './paged-list'

/** A paged list that SearchField.vue searches: `@search="list.search"`, and `v-model` for a screen that fills the field. */
export function useSearchedList<T>(
  ask: (page: number, keywords: string) => Promise<Page<T> | undefined>,
  options: PagedListOptions<T>,
) {
  /** What stands in the field. */
  const text = ref('')
  /** What the list was searched by; without any it shows all. */
  const keywords = ref('')
  const list = usePagedList(page => ask(page, keywords.value), options)

  function search(wanted = text.value) {
    text.value = wanted
    keywords.value = withoutSpaces(wanted)
    return list.reload()
  }

  return { ...list, text, keywords, search }
}
