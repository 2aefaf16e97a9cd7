import { reactive, ref, toRaw } from 'vue'
import { uniqueByKeys } from '@/core/texts/format'
import { Refusal, withFreshToken } from '@/core/server/request'
import { hasFigures, type CompanyChoice } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { useLoad, type Load } from '@/core/server/work'
import { loadConditions, type Condition, type ConditionKind, type Within } from '@/franchise/conditions'
import { toast } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import { pickByName } from '@/popups/lists'
import type { NamedItem } from '@/popups/names/items'
import { has } from '@/ui/filter-row'
import { idsOf } from './filters'

// What narrows the sales to franchise stores. What there is to choose is asked for at a tap, anew each time.

interface Row {
  kind: ConditionKind
  label: string
  what: string
  /** Said when there is nothing to choose. */
  none: string
}

/** From the whole to its parts: a choice takes back those below it. */
export const rows: Row[] = [
  { kind: 'COMPANY', label: '公司', what: '分公司', none: '没有找到公司信息！' },
  { kind: 'MANAGER', label: '管理', what: '零售经理', none: '没有找到零售经理信息！' },
  { kind: 'REGION', label: '区域', what: '区域', none: '没有找到区域信息！' },
  { kind: 'STORE', label: '门店', what: '门店', none: '没有找到门店信息！' },
]

/** What is shipped, and what is paid. */
export const salesTypes: NamedItem[] = [
  { id: 'financeSales', name: '财务销量' },
  { id: 'pkSales', name: 'PK销量' },
]

export type WholesaleFilters = ReturnType<typeof useWholesaleFilters>

export function useWholesaleFilters(choice?: CompanyChoice) {
  const chosen = reactive<Record<ConditionKind, Condition[]>>({
    COMPANY: [],
    MANAGER: [],
    REGION: [],
    STORE: [],
  })
  const chosenTypes = ref<NamedItem[]>([])
  const salesType = ref(salesTypes[0]!)
  /** Counts the choices: each asks for the figures, also one that changes nothing. */
  const round = ref(0)

  /** Both types are as good as none. */
  const flagshipStore = (): boolean | '' =>
    chosenTypes.value.length === 1 ? chosenTypes.value[0]!.id === 'true' : ''

  function choose(row: Row, values: Condition[]) {
    chosen[row.kind] = values
    for (const { kind } of rows.slice(rows.indexOf(row) + 1)) chosen[kind] = []
    for (const { failure } of Object.values(lists)) failure.value = ''
    round.value++
  }

  function chooseTypes(types: NamedItem[] = []) {
    chosenTypes.value = types
    const wanted = flagshipStore()
    if (wanted !== '') chosen.STORE = chosen.STORE.filter(({ isFlagship }) => isFlagship === wanted)
    round.value++
  }

  function chooseSales(type: NamedItem) {
    salesType.value = type
    round.value++
  }

  // What there is to choose

  async function find(kind: ConditionKind, within: Within) {
    const answer = await loadConditions(kind, within, { timeout: settings.isLongTimeOut })
    if (kind !== 'COMPANY') return answer
    return { ...answer, found: answer.found.filter(({ id }) => hasFigures(id, choice)) }
  }

  /** Only the first of several managers counts here. */
  const place = () => ({ structureCode: chosen.COMPANY[0]?.id, empIds: chosen.MANAGER[0]?.id })

  const within: Record<ConditionKind, () => Within> = {
    COMPANY: () => ({ flagshipStore: flagshipStore() }),
    MANAGER: () => ({ structureCode: place().structureCode }),
    REGION: place,
    STORE: () => ({ ...place(), regions: idsOf(chosen.REGION), flagshipStore: flagshipStore() }),
  }

  const listFor = ({ kind, none }: Row) =>
    useLoad(
      async () => {
        const { found, message } = await find(kind, { regions: '', flagshipStore: '', ...within[kind]() })
        if (!found.length) throw new Refusal({ code: 0, message: message || none })
        return found
      },
      { later: true },
    )
  const lists = Object.fromEntries(rows.map(row => [row.kind, listFor(row)])) as Record<
    ConditionKind,
    Load<Condition[]>
  >

  async function pick(view: Asker, row: Row) {
    await entered
    if (row.kind !== 'COMPANY' && !chosen.COMPANY.length) return toast('请先选择分公司！')
    const { load, data, failure } = lists[row.kind]
    await load()
    const list = failure.value ? undefined : data.value
    if (!list) return
    const several = row.kind !== 'COMPANY'
    const question = { title: `${row.what}信息`, list, chosen: chosen[row.kind], several }
    const values = await pickByName(view, question)
    if (!values) return
    choose(
      row,
      list.filter(one => has(values, one)),
    )
    if (row.kind === 'STORE' && !chosen.MANAGER.length) await addManagers()
  }

  /** Those of the chosen stores. They narrow only what is asked for next. */
  async function addManagers() {
    const wanted = { ...place(), storeIds: idsOf(chosen.STORE), flagshipStore: flagshipStore() }
    const { linked } = await withFreshToken(() => find('MANAGER', wanted))
    chosen.MANAGER = uniqueByKeys(linked, ['id'])
    if (!linked.length && chosen.STORE.length) toast('没有找到您选中门店相关的零售经理！')
  }

  // Coming to the tab

  const companies = useLoad(() => find('COMPANY', within.COMPANY()), { later: true, showsFailure: true })

  /** Whoever sees a single company need not choose it. */
  async function chooseSoleCompany() {
    await companies.load()
    const { found = [] } = (!companies.failure.value && companies.data.value) || {}
    if (found.length !== 1) return
    Object.assign(chosen, { COMPANY: found, MANAGER: [], STORE: [] })
    round.value++
  }
  let entered: Promise<void> | undefined

  return {
    chosen,
    chosenTypes,
    salesType,
    choose,
    chooseTypes,
    chooseSales,
    pick,
    /** Why there is nothing to choose in a row. */
    problemOf: ({ kind }: Row) => lists[kind].failure.value,
    round,
    enter: () => void (entered = chooseSoleCompany()),
    entered: () => entered,
    /** Not tracked: figures are asked for anew when `round` says so. */
    fields() {
      const { COMPANY, MANAGER, REGION, STORE } = toRaw(chosen)
      return {
        structureCode: idsOf(COMPANY),
        empIds: idsOf(MANAGER),
        regions: idsOf(REGION) || undefined,
        storeIds: idsOf(STORE),
        flagshipStore: flagshipStore(),
        performanceType: salesType.value.id,
      }
    },
  }
}
