import { computed, reactive, watch } from 'vue'
import { useLoad } from '@/core/server/work'
import { has, type Offer, type Value } from '@/ui/filter-row'
import { loadConditions, type Within } from './conditions'

// What narrows the orders of franchise stores. Each choice leaves others to be made: a company has its retail managers,
// and each of them his stores.

type Kind = 'COMPANY' | 'MANAGER' | 'STORE'

export type Chosen = Partial<Record<Kind, Value>>

interface Level {
  kind: Kind
  name: string
  title: string
  /** Said where there is nothing to choose. */
  none: string
  /** What is below it, and what is said there once its choice is taken back. */
  below: Partial<Record<Kind, string>>
  /** What is chosen above; nothing while that is missing. */
  within: (chosen: Chosen) => Within | undefined
}

export const levels: Level[] = [
  {
    kind: 'COMPANY',
    name: '公司',
    title: '分公司信息',
    none: '无公司信息',
    below: { MANAGER: '请选择公司信息', STORE: '请选择零售经理信息' },
    within: () => ({}),
  },
  {
    kind: 'MANAGER',
    name: '零售经理',
    title: '零售经理信息',
    none: '无零售经理信息',
    below: { STORE: '请选择管理人信息' },
    within: ({ COMPANY }) => COMPANY && { structureCode: COMPANY.id },
  },
  {
    kind: 'STORE',
    name: '门店',
    title: '门店信息',
    none: '无门店信息',
    below: {},
    within: ({ COMPANY, MANAGER }) => COMPANY && MANAGER && { structureCode: COMPANY.id, empIds: MANAGER.id },
  },
]

/** `before` is what was chosen when the filter opened. */
export function useFilter(before: Chosen) {
  /** What was tapped last. It counts only where it is offered: another company has other managers. */
  const wanted = reactive<Chosen>({ ...before })
  const hints = reactive<Level['below']>({ MANAGER: '请先选择分公司', STORE: '请先选择零售经理' })

  const chosen = computed(() => {
    const held: Chosen = {}
    for (const { kind } of levels) {
      const value = wanted[kind]
      held[kind] = value && offers[kind].data.value?.find(one => has([value], one))
      if (!held[kind]) break
    }
    return held
  })

  const useOffer = ({ kind, within }: Level) =>
    useLoad(
      async () => {
        const place = within(chosen.value)
        const found = place && (await loadConditions(kind, place)).found
        // Whoever sees a single company need not choose it.
        if (kind === 'COMPANY' && found?.length === 1) wanted.COMPANY = found[0]
        return found
      },
      { later: true },
    )
  const offers = Object.fromEntries(levels.map(level => [level.kind, useOffer(level)])) as Record<
    Kind,
    ReturnType<typeof useOffer>
  >

  function offerAnew(kind: Kind) {
    offers[kind].data.value = undefined
    void offers[kind].load()
  }
  for (const { kind, within } of levels)
    watch(
      () => JSON.stringify(within(chosen.value)),
      () => offerAnew(kind),
      { immediate: true },
    )

  function takeBack({ kind, below }: Level) {
    for (const one of [kind, ...(Object.keys(below) as Kind[])]) wanted[one] = undefined
    Object.assign(hints, below)
  }

  return {
    chosen,
    offerOf: ({ kind }: Level): Offer => {
      const { data, loading, failure, load } = offers[kind]
      // What was chosen before comes back once all above it is there.
      const isAwaited = wanted[kind] !== undefined && levels.some(above => offers[above.kind].loading.value)
      return { data: data.value, loading: loading.value || isAwaited, failure: failure.value, load }
    },
    noneOf: ({ kind, none, within }: Level) => (within(chosen.value) ? none : hints[kind]),
    /** It is not known yet whether what was chosen before is still offered. */
    isUnsure: () =>
      levels.some(({ kind }) => wanted[kind] && (offers[kind].loading.value || offers[kind].failure.value)),
    choose(level: Level, value: Value) {
      const now = chosen.value[level.kind]
      if (now && has([now], value)) takeBack(level)
      else wanted[level.kind] = value
    },
    reset() {
      levels.forEach(takeBack)
      offerAnew('COMPANY')
    },
  }
}
