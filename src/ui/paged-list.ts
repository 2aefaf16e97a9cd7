import { onScopeDispose, ref, shallowRef } from 'vue'
import { orNothing, withFreshToken, type Page } from '@/core/request'
import { useFailure } from '@/core/work'
import { whenIdle } from '@/platform/idle'

export interface PagedListOptions<T> {
  /**
   * Tells the lines apart: each has a row of its own, and stands in the list once. Lines that have nothing of the kind go
   * by their place.
   */
  key: (item: T, place: number) => string | number
  /** What tells that a page follows: the number of pages, the flag of the last reply, or the total. */
  end?: 'pages' | 'hasNextPage' | 'total'
  /** Leaves out lines of a page; it still counts as a page. */
  keep?: (item: T) => boolean
  /** Waits for `reload` before the first question. */
  later?: boolean
  /** What the user reads when the server names no reason. */
  fallback?: string
}

/** What the user sees of a new list is drawn first; the rest of its page lies beneath. */
const screenful = 8

export type PagedList<T> = ReturnType<typeof usePagedList<T>>

/** A list that the server sends in pages, from 1. PagedList.vue shows it and asks for the next page when its end comes near. */
export function usePagedList<T>(
  ask: (page: number) => Promise<Page<T> | undefined>,
  options: PagedListOptions<T>,
) {
  const { key, end = 'pages', keep = () => true } = options
  const items = shallowRef<T[]>([])
  const state = ref<'idle' | 'loading' | 'failed' | 'finished'>('idle')
  const { failure, isFailureShown, fail } = useFailure(options)
  /** The first reply, with whatever else the server sends beside the lines. */
  const first = shallowRef<Page<T>>()
  let page = 0
  let received = 0
  // Answers to a question asked before the last reload, or after the screen has ended, are dropped.
  let round = 0
  onScopeDispose(() => void round++)

  const show = (lines: T[]) =>
    (items.value = [...new Map(lines.filter(keep).map((item, place) => [key(item, place), item])).values()])

  async function loadMore() {
    if (state.value === 'loading' || state.value === 'finished') return
    const asked = round
    state.value = 'loading'
    try {
      const reply = (await withFreshToken(() => ask(page + 1))) ?? {}
      if (asked !== round) return
      page++
      if (page === 1) first.value = reply
      const list = reply.list ?? []
      received += list.length
      // When the list moves between two pages, lines come again.
      const lines = [...(page === 1 ? [] : items.value), ...list]
      if (!items.value.length && lines.length > screenful) {
        show(lines.slice(0, screenful))
        await whenIdle(300)
        if (asked !== round) return
      }
      show(lines)
      state.value = list.length && follows(reply) ? 'idle' : 'finished'
    } catch (error) {
      if (asked !== round) return
      state.value = 'failed'
      fail(error)
    }
  }

  const follows = (reply: Page<T>) =>
    ({
      pages: page < Number(first.value?.pages ?? 0),
      hasNextPage: Boolean(reply.hasNextPage),
      total: received < Number(reply.total ?? 0),
    })[end]

  /** Asks again from page 1; the lines shown stay until the answer is there. */
  async function refresh() {
    round++
    page = received = 0
    state.value = 'idle'
    await loadMore()
  }

  /** Asks again for all pages shown, after a change in one of them: the user keeps his place. */
  async function renew() {
    if (page < 2) return refresh()
    const asked = ++round
    state.value = 'loading'
    const numbers = Array.from({ length: page }, (_, index) => index + 1)
    const replies = await orNothing(() => Promise.all(numbers.map(ask)))
    if (asked !== round) return undefined
    // What could not be renewed begins anew, and says why.
    if (!replies) return refresh()
    const lists = replies.map(reply => reply?.list ?? [])
    first.value = replies[0]
    received = lists.flat().length
    show(lists.flat())
    state.value = lists.at(-1)!.length && follows(replies.at(-1) ?? {}) ? 'idle' : 'finished'
    return undefined
  }

  /** Begins anew for another question: what is shown no longer holds. */
  async function reload() {
    items.value = []
    first.value = undefined
    await refresh()
  }

  if (!options.later) void loadMore()
  return { items, key, state, first, failure, isFailureShown, loadMore, refresh, renew, reload }
}
