import { computed, reactive, watch } from 'vue'
import { useLoad } from '@/core/server/work'
import { includesValue, type FilterOffer, type FilterValue } from '@/ui/filter-row'
import { loadFranchiseFilterChoices, type ChosenConditions } from './conditions'

// The filter for orders of franchise stores. Each choice limits the next one: a company has its retail managers, and a
// manager has his stores.

type Kind = 'COMPANY' | 'MANAGER' | 'STORE'

export type ChosenOrderFilters = Partial<Record<Kind, FilterValue>>

interface Level {
  kind: Kind
  name: string
  title: string
  /** The text if there is nothing to choose. */
  none: string
  /** The hints that the lower levels show after the user has removed the choice on this level. */
  below: Partial<Record<Kind, string>>
  /**
   * Returns what the user has chosen above this level, as fields of a request. Returns nothing while a choice is
   * missing there.
   */
  within: (chosen: ChosenOrderFilters) => ChosenConditions | undefined
}

export const orderFilterLevels: Level[] = [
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
export function useFranchiseOrderFilter(before: ChosenOrderFilters) {
  /**
   * What the user has tapped last on each level. It only counts while the server offers it: after a change of the
   * company, for example, the old manager isn't offered.
   */
  const wanted = reactive<ChosenOrderFilters>({ ...before })
  const hints = reactive<Level['below']>({ MANAGER: '请先选择分公司', STORE: '请先选择零售经理' })

  const chosen = computed(() => {
    const held: ChosenOrderFilters = {}
    for (const { kind } of orderFilterLevels) {
      const value = wanted[kind]
      held[kind] = value && offers[kind].data.value?.find(one => includesValue([value], one))
      if (!held[kind]) break
    }
    return held
  })

  const useOffer = ({ kind, within }: Level) =>
    useLoad(
      async () => {
        const place = within(chosen.value)
        const found = place && (await loadFranchiseFilterChoices(kind, place)).found
        // If the user may see only one company, this company is chosen automatically.
        if (kind === 'COMPANY' && found?.length === 1) wanted.COMPANY = found[0]
        return found
      },
      { later: true },
    )
  const offers = Object.fromEntries(orderFilterLevels.map(level => [level.kind, useOffer(level)])) as Record<
    Kind,
    ReturnType<typeof useOffer>
  >

  function reloadOffer(kind: Kind) {
    offers[kind].data.value = undefined
    void offers[kind].load()
  }
  for (const { kind, within } of orderFilterLevels)
    watch(
      () => JSON.stringify(within(chosen.value)),
      () => reloadOffer(kind),
      { immediate: true },
    )

  function takeBack({ kind, below }: Level) {
    for (const one of [kind, ...(Object.keys(below) as Kind[])]) wanted[one] = undefined
    Object.assign(hints, below)
  }

  return {
    chosen,
    levelOffer: ({ kind }: Level): FilterOffer => {
      const { data, loading, failure, load } = offers[kind]
      // The user has chosen something on this level before. While any level is loading, the app doesn't know whether
      // this choice is still offered, so this level is shown as loading, too.
      const isAwaited =
        wanted[kind] !== undefined && orderFilterLevels.some(above => offers[above.kind].loading.value)
      return { data: data.value, loading: loading.value || isAwaited, failure: failure.value, load }
    },
    emptyText: ({ kind, none, within }: Level) => (within(chosen.value) ? none : hints[kind]),
    /** Returns true while the app doesn't know whether the user's earlier choices are still offered. */
    isUnsure: () =>
      orderFilterLevels.some(
        ({ kind }) => wanted[kind] && (offers[kind].loading.value || offers[kind].failure.value),
      ),
    choose(level: Level, value: FilterValue) {
      const now = chosen.value[level.kind]
      if (now && includesValue([now], value)) takeBack(level)
      else wanted[level.kind] = value
    },
    reset() {
      orderFilterLevels.forEach(takeBack)
      reloadOffer('COMPANY')
    },
  }
}
