import { computed, ref, shallowRef } from 'vue'
import { saidIfRefused } from '@/core/server/refusals'
import { Refusal, type Page } from '@/core/server/request'
import { useSource, type SourceOptions } from '@/core/server/source'
import { mustLookAgain } from '@/core/server/steps'
import { whenIdle } from '@/platform/idle'
import type { LineKey } from './row-keys'

export interface PagedListOptions<T> extends SourceOptions {
  /** The number of a line, where it has one of its own: by it a line is the same also when it has changed since. */
  key?: LineKey<T>
  /** What tells that a page follows: the number of pages, the flag of the last reply, or the total. */
  end?: 'pages' | 'hasNextPage' | 'total'
  /** Leaves out lines of a page; it still counts as a page. */
  keep?: (item: T) => boolean
  /** So many are asked for together once the first has told how many there are: few of their lines may be shown. */
  pagesAtOnce?: number
  /** Waits for `reload` before the first question. */
  later?: boolean
  /** What the user reads when the server refuses the first page without a reason. */
  refused?: string
  /** What of a line the user's steps stand on, if not all. */
  seen?: (item: T) => unknown
}

const numbersFrom = (first: number, length: number) => Array.from({ length }, (_, index) => first + index)

/**
 * Joins the lines of several answers. Each line of an answer is one of its own, whatever it has in common with others. When the
 * list moves between two answers, a line comes again: with its number, or without one with everything the same.
 */
function joined<T>(answers: T[][], key: LineKey<T>) {
  const isRepeated = (number: unknown, place: number, all: unknown[]) => all.indexOf(number) < place
  const shared = new Set(answers.flatMap(answer => answer.map(item => key(item)).filter(isRepeated)))
  const markOf = (item: T) => {
    const number = key(item) ?? ''
    return number === '' || shared.has(number) ? JSON.stringify(item) : number
  }
  const lines: T[] = []
  const places = new Map<string | number, number>()
  for (const answer of answers) {
    const before = lines.length
    for (const item of answer) {
      const place = places.get(markOf(item)) ?? before
      if (place < before) lines[place] = item
      else places.set(markOf(item), lines.push(item) - 1)
    }
  }
  return lines
}

/** What the user sees of a new list is drawn first; the rest of its page lies beneath. */
const screenful = 8

export type PagedList<T> = ReturnType<typeof usePagedList<T>>

/** Loads a list that the server sends in pages, from 1. PagedList.vue shows it and asks for the next page when its end comes near. */
export function usePagedList<T>(
  ask: (page: number) => Promise<Page<T> | undefined>,
  options: PagedListOptions<T> = {},
) {
  const { key = () => undefined, end = 'pages', keep = () => true, pagesAtOnce = 1, refused = '' } = options
  const { seen: seenOf = item => item } = options
  const items = shallowRef<T[]>([])
  /** The first reply, with whatever else the server sends beside the lines. */
  const first = shallowRef<Page<T>>()
  const isFinished = ref(false)
  let page = 0
  let received = 0
  /** The pages shown belong together: the next one can follow. */
  let holds = false

  function show(answers: T[][]) {
    const kept = answers.map(lines => lines.filter(keep))
    items.value = joined(kept, key)
  }

  const linesOf = (reply?: Page<T>) => reply?.list ?? []
  function take(replies: (Page<T> | undefined)[], before: T[][] = []) {
    page = before.length ? page + replies.length : replies.length
    received = (before.length ? received : 0) + replies.flatMap(linesOf).length
    show([...before, ...replies.map(linesOf)])
    const reply = replies.at(-1) ?? {}
    const hasNext = {
      pages: page < Number(first.value?.pages ?? 0),
      hasNextPage: Boolean(reply.hasNextPage),
      total: received < Number(reply.total ?? 0),
    }[end]
    isFinished.value = !linesOf(reply).length || !hasNext
  }

  /** Some lists are refused without a reason where there are no lines, or no more. */
  const isNone = (error: unknown) => refused && error instanceof Refusal && !error.envelope.message

  /** Asks for the first pages. So many have been shown: the user keeps his place. */
  function askForAll(isServerWell = !source.failure.value) {
    const pages = Math.max(1, page)
    holds = false
    return source.ask(
      async () => {
        const reply = saidIfRefused(ask(1), refused)
        // A server in trouble is asked for one page until it answers.
        if (!isServerWell) await reply
        const others = numbersFrom(2, pages - 1).map(number =>
          ask(number).catch((error: unknown) => {
            if (!isNone(error)) throw error
            return undefined
          }),
        )
        return Promise.all([reply, ...others])
      },
      async (replies, isCurrent) => {
        holds = true
        first.value = replies[0] ?? {}
        const lines = replies.flatMap(linesOf)
        if (!items.value.length && lines.length > screenful) {
          show([lines.slice(0, screenful)])
          await whenIdle(300)
          if (!isCurrent()) return
        }
        take(replies)
      },
    )
  }

  function askForMore() {
    const known = Number(first.value?.pages ?? 0) - page
    const numbers = numbersFrom(page + 1, Math.max(1, Math.min(pagesAtOnce, known)))
    const sent = () => Promise.all(numbers.map(ask))
    return source.ask(sent, replies => take(replies, [items.value]), true)
  }

  const source = useSource(options, {
    askAgain: () => askForAll(),
    isLong: true,
    isEmpty: () => !items.value.length,
    missed: error => holds || (isNone(error) && clear()),
    /** The line that an action gets, or its number; else all. */
    seen(args) {
      const tapped = args.flatMap(arg => lineOf(arg) ?? [])
      return (tapped.length ? tapped : items.value).map(seenOf)
    },
    follow() {
      const before = items.value
      return arg => {
        if (!lineOf(arg, before)) return arg
        const now = lineOf(arg) ?? mustLookAgain()
        return typeof arg === 'object' ? (now as unknown as typeof arg) : arg
      }
    },
  })

  /** Finds the line that an action gets, or whose number it gets. Lines without a number, or with the same, look alike. */
  function lineOf(arg: unknown, lines = items.value) {
    const number = (arg && typeof arg === 'object' ? key(arg as T) : arg) ?? ''
    const [line, other] = number === '' ? [] : lines.filter(item => key(item) === number)
    return other ? undefined : line
  }

  const { loading, failure } = source
  const state = computed(() =>
    loading.value ? 'loading' : failure.value ? 'failed' : isFinished.value ? 'finished' : 'idle',
  )

  /** For a user who wants to go on: he reads why it fails. */
  const retry = async () => void (await source.load(() => (holds ? askForMore() : askForAll(true))))

  /** When the end of the list comes near. */
  async function loadMore() {
    if (state.value === 'idle' || (state.value === 'failed' && (holds || !page))) await retry()
    else if (state.value === 'failed') await source.renew()
  }

  /** Asks again from page 1; the lines shown stay until the answer is there. */
  async function refresh() {
    page = 0
    await source.load()
  }

  /** What is shown no longer holds: by itself the app then goes on with `renew`. */
  function clear() {
    items.value = []
    first.value = undefined
    page = 0
    holds = false
  }

  /** Shows at once what the user has done with a line, given itself or by its number: how it is now, or that it has gone. */
  function settle(line: T | string | number, ...now: T[]) {
    const shown = lineOf(line)
    items.value = items.value.flatMap(item => (item === shown ? now : [item]))
  }

  /** Begins anew for another question of the user. */
  async function reload() {
    clear()
    await refresh()
  }

  if (!options.later) void loadMore()
  return { ...source, items, key, state, first, loadMore, retry, refresh, settle, clear, reload }
}
