import { onScopeDispose, ref, shallowRef } from 'vue'
import { saidIfRefused } from '@/core/server/refusals'
import { Refusal, withFreshToken, type Page } from '@/core/server/request'
import { useRenewals } from '@/core/server/renewals'
import { useFailure, type Load } from '@/core/server/work'
import { whenIdle } from '@/platform/idle'
import { useReconnect } from './reconnect'
import type { LineKey } from './row-keys'

export interface PagedListOptions<T> {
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
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** What he reads instead when it refuses the first page without one. */
  refused?: string
  /** Stands beside what the user acts on: no step of his waits for it. */
  isAside?: boolean
  /** What of a line his steps stand on, if not all. */
  seen?: (item: T) => unknown
}

const numbersFrom = (first: number, length: number) => Array.from({ length }, (_, index) => first + index)

/**
 * The lines of several answers. Each line of an answer is one of its own, whatever it has in common with others. When the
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

/** A list that the server sends in pages, from 1. PagedList.vue shows it and asks for the next page when its end comes near. */
export function usePagedList<T>(
  ask: (page: number) => Promise<Page<T> | undefined>,
  options: PagedListOptions<T> = {},
) {
  const { key = () => undefined, end = 'pages', keep = () => true, pagesAtOnce = 1, refused = '' } = options
  const { isAside, seen: seenOf = item => item } = options
  const items = shallowRef<T[]>([])
  const state = ref<'idle' | 'loading' | 'failed' | 'finished'>('idle')
  const { failure, isFailureShown, mustSignIn, fail } = useFailure(options)
  /** The first reply, with whatever else the server sends beside the lines. */
  const first = shallowRef<Page<T>>()
  let page = 0
  let received = 0
  /** The pages shown could not be renewed: that comes before the next one. */
  let isOutdated = false
  // Answers to a question asked before the last reload, or after the screen has ended, are dropped.
  let round = 0
  onScopeDispose(() => void round++)

  const show = (answers: T[][]) =>
    (items.value = joined(
      answers.map(lines => lines.filter(keep)),
      key,
    ))

  async function loadMore() {
    if (state.value === 'loading') return void (await newest)
    if (state.value === 'finished') return
    if (isOutdated) return void renew()
    await askForMore(false)
  }

  /** Like all questions here it tells whether its answer has come. */
  async function askForMore(isQuiet: boolean) {
    const asked = round
    state.value = 'loading'
    try {
      const isFirst = page === 0
      const known = isFirst ? 1 : Number(first.value?.pages ?? 0) - page
      const numbers = numbersFrom(page + 1, Math.max(1, Math.min(pagesAtOnce, known)))
      const sent = withFreshToken(() => Promise.all(numbers.map(ask)))
      const replies = await (isFirst ? saidIfRefused(sent, refused) : sent)
      if (asked !== round) return false
      page += numbers.length
      const reply = replies.at(-1) ?? {}
      if (isFirst) {
        first.value = reply
        renewals.holds()
      }
      const lists = replies.map(one => one?.list ?? [])
      const list = lists.flat()
      received += list.length
      if (!items.value.length && list.length > screenful) {
        show([list.slice(0, screenful)])
        await whenIdle(300)
        if (asked !== round) return false
      }
      show(isFirst ? lists : [items.value, ...lists])
      state.value = list.length && follows(reply) ? 'idle' : 'finished'
      return true
    } catch (error) {
      if (asked === round) miss(error, isQuiet, page === 0)
      return false
    }
  }

  /** A list that has lost its last lines can be refused for that: then none of them stays. */
  function miss(error: unknown, isQuiet: boolean, isFirst: boolean) {
    if (isFirst && isNone(error)) clear()
    state.value = 'failed'
    fail(error, !renewals.isHeard(error, !isQuiet))
  }

  /** Some lists are refused without a reason where there are no lines, or no more. */
  const isNone = (error: unknown) => refused && error instanceof Refusal && !error.envelope.message
  const askAgain = (number: number) =>
    ask(number).catch((error: unknown) => {
      if (number === 1 || !isNone(error)) throw error
      return undefined
    })

  const follows = (reply: Page<T>) =>
    ({
      pages: page < Number(first.value?.pages ?? 0),
      hasNextPage: Boolean(reply.hasNextPage),
      total: received < Number(reply.total ?? 0),
    })[end]

  let newest: Promise<boolean> = Promise.resolve(false)
  /** Only the newest answer counts: for it also those wait who asked before. */
  async function untilNewest(answer: Promise<boolean>) {
    newest = answer
    let hasCome = await answer
    for (let known = answer; known !== newest; hasCome = await known) known = newest
    return hasCome
  }

  function begin(isQuiet: boolean) {
    round++
    page = received = 0
    isOutdated = false
    return untilNewest(askForMore(isQuiet))
  }

  /** Asks again from page 1; the lines shown stay until the answer is there. */
  const refresh = async () => void (await begin(false))

  /** Asks again for all pages shown, and keeps them where no answer comes: the user keeps his place. */
  const askForAll = (isQuiet: boolean) => untilNewest(askAll(isQuiet))
  async function askAll(isQuiet: boolean) {
    const asked = ++round
    state.value = 'loading'
    try {
      const sent = withFreshToken(() => Promise.all(numbersFrom(1, page).map(askAgain)))
      const replies = await saidIfRefused(sent, refused)
      if (asked !== round) return false
      const lists = replies.map(reply => reply?.list ?? [])
      first.value = replies[0]
      received = lists.flat().length
      show(lists)
      state.value = lists.at(-1)!.length && follows(replies.at(-1) ?? {}) ? 'idle' : 'finished'
      isOutdated = false
      renewals.holds()
      return true
    } catch (error) {
      if (asked !== round) return false
      miss(error, isQuiet, true)
      isOutdated = page > 0
      return false
    }
  }

  /** By itself, after a change or at news from elsewhere. Tells whether what is shown holds. */
  function renew() {
    return renewals.during(page > 0 ? askForAll(true) : begin(true))
  }

  /** For a user who wants to go on after a failure: he reads why it fails again. */
  const retry = async () => void (await (isOutdated ? askForAll(false) : loadMore()))

  const hasFailed = () => state.value === 'failed'
  /** The line that an action gets, or its number; else all. */
  function seen(args: unknown[]) {
    const numbers = args.map(arg => (arg && typeof arg === 'object' ? key(arg as T) : arg))
    const tapped = items.value.filter(item => key(item) !== undefined && numbers.includes(key(item)))
    return (tapped.length ? tapped : items.value).map(seenOf)
  }
  const isEmpty = () => !items.value.length
  const renewals = useRenewals({ load: retry, renew, hasFailed, isEmpty, seen, isAside })

  /** What is shown no longer holds: by itself the app then goes on with `renew`. */
  function clear() {
    items.value = []
    first.value = undefined
    page = 0
  }

  /** Begins anew for another question of the user. */
  async function reload() {
    clear()
    await refresh()
  }

  if (!options.later) void loadMore()
  return {
    items,
    key,
    state,
    first,
    failure,
    isFailureShown,
    mustSignIn,
    loadMore,
    retry,
    refresh,
    renew,
    clear,
    reload,
  }
}

/** Figures that stand beside a list: whoever tries again after a failure also gets those that are missing. */
export function withFigures<T>(
  list: PagedList<T>,
  ...figures: Pick<Load<unknown>, 'failure' | 'load' | 'renew'>[]
): PagedList<T> {
  const missing = () => figures.filter(({ failure }) => failure.value)
  for (const { failure, renew } of figures) useReconnect(() => failure.value, renew)
  return {
    ...list,
    async loadMore() {
      await Promise.all([list.loadMore(), ...missing().map(({ renew }) => renew())])
    },
    async retry() {
      await Promise.all([list.retry(), ...missing().map(({ load }) => load())])
    },
  }
}
