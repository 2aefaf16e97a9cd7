import { computed, ref, shallowRef } from 'vue'
import { withDefaultReason } from '@/core/server/refusals'
import { Refusal, type ListPage } from '@/core/server/request'
import { useServerData, type ServerDataOptions } from '@/core/server/source'
import { endBecauseChanged } from '@/core/server/steps'
import { waitUntilAppIdle } from '@/platform/idle'
import type { LineKey } from './row-keys'

export interface PagedListOptions<T> extends ServerDataOptions {
  /** Returns the unique number of a line, which stays the same when the line changes. */
  key?: LineKey<T>
  /**
   * How the server tells that another page follows: by the number of pages, by a flag in each reply, or by
   * the total number of lines.
   */
  end?: 'pages' | 'hasNextPage' | 'total'
  /** Returns false for a line that the list leaves out. The line still counts when the list looks for its end. */
  keep?: (item: T) => boolean
  /** How many pages are loaded together after the first one. For lists that leave out many lines. */
  pagesAtOnce?: number
  /** Loads nothing until `reload` is called. */
  later?: boolean
  /** The message if the server refuses the first page without a reason. */
  refused?: string
  /** Returns the part of a line that the user's actions depend on. Without it, they depend on the whole line. */
  seen?: (item: T) => unknown
}

const numbersFrom = (first: number, length: number) => Array.from({ length }, (_, index) => first + index)

/**
 * Joins the lines of several pages. If a line moves to another page between two requests, the server sends it twice:
 * then only the newer version stays. Lines without a unique number are the same only if all their fields are equal.
 * Lines of one page are never joined.
 */
function joinPages<T>(answers: T[][], key: LineKey<T>) {
  const isRepeated = (number: unknown, place: number, all: unknown[]) => all.indexOf(number) < place
  const shared = new Set(answers.flatMap(answer => answer.map(item => key(item)).filter(isRepeated)))
  const identityOf = (item: T) => {
    const number = key(item) ?? ''
    return number === '' || shared.has(number) ? JSON.stringify(item) : number
  }
  const lines: T[] = []
  const places = new Map<string | number, number>()
  for (const answer of answers) {
    const before = lines.length
    for (const item of answer) {
      const place = places.get(identityOf(item)) ?? before
      if (place < before) lines[place] = item
      else places.set(identityOf(item), lines.push(item) - 1)
    }
  }
  return lines
}

/**
 * How many lines of a new list are drawn first, because the user sees them. The rest of the page follows a
 * moment later.
 */
const firstRows = 8

export type PagedList<T> = ReturnType<typeof usePagedList<T>>

/**
 * Loads a list that the server sends in pages, from page 1. `PagedList.vue` shows the list and loads the next
 * page when the user comes near the end.
 */
export function usePagedList<T>(
  ask: (page: number) => Promise<ListPage<T> | undefined>,
  options: PagedListOptions<T> = {},
) {
  const { key = () => undefined, end = 'pages', keep = () => true, pagesAtOnce = 1, refused = '' } = options
  const { seen: relevantPart = item => item } = options
  const items = shallowRef<T[]>([])
  /** The first page, with everything that the server sends beside the lines. */
  const first = shallowRef<ListPage<T>>()
  const isFinished = ref(false)
  let page = 0
  let received = 0
  /** Whether all pages shown come from the same state of the list, so that the next page can follow. */
  let canContinue = false

  function show(answers: T[][]) {
    const kept = answers.map(lines => lines.filter(keep))
    items.value = joinPages(kept, key)
  }

  const replyLines = (reply?: ListPage<T>) => reply?.list ?? []
  function take(replies: (ListPage<T> | undefined)[], before: T[][] = []) {
    page = before.length ? page + replies.length : replies.length
    received = (before.length ? received : 0) + replies.flatMap(replyLines).length
    show([...before, ...replies.map(replyLines)])
    const reply = replies.at(-1) ?? {}
    const hasNext = {
      pages: page < Number(first.value?.pages ?? 0),
      hasNextPage: Boolean(reply.hasNextPage),
      total: received < Number(reply.total ?? 0),
    }[end]
    isFinished.value = !replyLines(reply).length || !hasNext
  }

  /** Tells whether a refusal means that there are no lines. The server refuses some empty lists without a reason. */
  const isEmptyRefusal = (error: unknown) => refused && error instanceof Refusal && !error.envelope.message

  /** Loads all pages again that the list shows, so that the user keeps the place in the list. */
  function loadShownPages(isServerFine = !source.failure.value) {
    const pages = Math.max(1, page)
    canContinue = false
    return source.ask(
      async () => {
        const reply = withDefaultReason(ask(1), refused)
        // After a failure, the app requests only the first page, and the others once the server has answered.
        if (!isServerFine) await reply
        const others = numbersFrom(2, pages - 1).map(number =>
          ask(number).catch((error: unknown) => {
            if (!isEmptyRefusal(error)) throw error
            return undefined
          }),
        )
        return Promise.all([reply, ...others])
      },
      async (replies, isCurrent) => {
        canContinue = true
        first.value = replies[0] ?? {}
        const lines = replies.flatMap(replyLines)
        if (!items.value.length && lines.length > firstRows) {
          show([lines.slice(0, firstRows)])
          await waitUntilAppIdle(300)
          if (!isCurrent()) return
        }
        take(replies)
      },
    )
  }

  function loadNextPages() {
    const known = Number(first.value?.pages ?? 0) - page
    const numbers = numbersFrom(page + 1, Math.max(1, Math.min(pagesAtOnce, known)))
    const sent = () => Promise.all(numbers.map(ask))
    return source.ask(sent, replies => take(replies, [items.value]), true)
  }

  const source = useServerData(options, {
    askAgain: () => loadShownPages(),
    isLong: true,
    isEmpty: () => !items.value.length,
    missed: error => canContinue || (isEmptyRefusal(error) && clear()),
    /** Returns the lines that an action is about. If the action names no line, it is about all of them. */
    seen(args) {
      const tapped = args.flatMap(arg => findLine(arg) ?? [])
      return (tapped.length ? tapped : items.value).map(relevantPart)
    },
    follow() {
      const before = items.value
      return arg => {
        if (!findLine(arg, before)) return arg
        const now = findLine(arg) ?? endBecauseChanged()
        return typeof arg === 'object' ? (now as unknown as typeof arg) : arg
      }
    },
  })

  /**
   * Finds a line by its number, or by an older version of the line. Returns undefined if the line has no number, or if
   * several lines have this number.
   */
  function findLine(arg: unknown, lines = items.value) {
    const number = (arg && typeof arg === 'object' ? key(arg as T) : arg) ?? ''
    const [line, other] = number === '' ? [] : lines.filter(item => key(item) === number)
    return other ? undefined : line
  }

  const { loading, failure } = source
  const state = computed(() =>
    loading.value ? 'loading' : failure.value ? 'failed' : isFinished.value ? 'finished' : 'idle',
  )

  /** Loads the list again for a user who waits. The user reads why it fails. */
  const retry = async () =>
    void (await source.load(() => (canContinue ? loadNextPages() : loadShownPages(true))))

  async function loadMore() {
    if (state.value === 'idle' || (state.value === 'failed' && (canContinue || !page))) await retry()
    else if (state.value === 'failed') await source.renew()
  }

  /** Loads the list again from page 1. The old lines stay until the answer is there. */
  async function refresh() {
    page = 0
    await source.load()
  }

  /**
   * Removes all lines because they are outdated. Doesn't load new ones: call `renew`, unless the list follows the
   * change by itself.
   */
  function clear() {
    items.value = []
    first.value = undefined
    page = 0
    canContinue = false
  }

  /**
   * Shows at once what the user has done with a line: its new version replaces the line, or the line
   * disappears if there is none. `line` can also be the number of the line.
   */
  function settle(line: T | string | number, ...now: T[]) {
    const shown = findLine(line)
    items.value = items.value.flatMap(item => (item === shown ? now : [item]))
  }

  /** Empties the list and loads it from page 1, for another search or filter. */
  async function reload() {
    clear()
    await refresh()
  }

  if (!options.later) void loadMore()
  return { ...source, items, key, state, first, loadMore, retry, refresh, settle, clear, reload }
}
