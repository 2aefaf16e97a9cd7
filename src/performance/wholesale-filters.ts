import { reactive, ref, toRaw } from 'vue'
import { uniqueByKeys } from '@/core/texts/format'
import { Refusal, readWithFreshToken } from '@/core/server/request'
import { hasSalesFigures, type CompanyChoice } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { useLoad, type Load } from '@/core/server/work'
import {
  loadFranchiseFilterChoices,
  type Condition,
  type ConditionKind,
  type ChosenConditions,
} from '@/franchise/conditions'
import { toast } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import { pickNamedItems } from '@/popups/lists'
import type { NamedItem } from '@/popups/names/items'
import { includesValue } from '@/ui/filter-row'
import { joinIds } from './filters'

// The filters for the sales to franchise stores. Their values are loaded again whenever the user taps a filter.

interface Row {
  kind: ConditionKind
  label: string
  what: string
  /** Shown if there is nothing to choose. */
  none: string
}

/** The filters, from the company down to the store. A choice clears the filters below it. */
export const wholesaleFilterRows: Row[] = [
  { kind: 'COMPANY', label: '公司', what: '分公司', none: '没有找到公司信息！' },
  { kind: 'MANAGER', label: '管理', what: '零售经理', none: '没有找到零售经理信息！' },
  { kind: 'REGION', label: '区域', what: '区域', none: '没有找到区域信息！' },
  { kind: 'STORE', label: '门店', what: '门店', none: '没有找到门店信息！' },
]

/** Sales that are shipped (`financeSales`), and sales that are paid (`pkSales`). */
export const wholesaleSalesTypes: NamedItem[] = [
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
  const salesType = ref(wholesaleSalesTypes[0]!)
  /** Counts the choices. Each choice loads the figures again, even if it changes nothing. */
  const round = ref(0)

  /** Returns true for flagship stores and false for other stores. Empty if the user has chosen both types or none. */
  const flagshipStore = (): boolean | '' =>
    chosenTypes.value.length === 1 ? chosenTypes.value[0]!.id === 'true' : ''

  function choose(row: Row, values: Condition[]) {
    chosen[row.kind] = values
    for (const { kind } of wholesaleFilterRows.slice(wholesaleFilterRows.indexOf(row) + 1)) chosen[kind] = []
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

  // Loading the values for the filters

  async function find(kind: ConditionKind, within: ChosenConditions) {
    const answer = await loadFranchiseFilterChoices(kind, within, { timeout: settings.longRequestTimeout })
    if (kind !== 'COMPANY') return answer
    return { ...answer, found: answer.found.filter(({ id }) => hasSalesFigures(id, choice)) }
  }

  /**
   * Returns the chosen company and manager, which limit the regions and stores that are offered. If several managers
   * are chosen, only the first one counts.
   */
  const place = () => ({ structureCode: chosen.COMPANY[0]?.id, empIds: chosen.MANAGER[0]?.id })

  const within: Record<ConditionKind, () => ChosenConditions> = {
    COMPANY: () => ({ flagshipStore: flagshipStore() }),
    MANAGER: () => ({ structureCode: place().structureCode }),
    REGION: place,
    STORE: () => ({ ...place(), regions: joinIds(chosen.REGION), flagshipStore: flagshipStore() }),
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
  const lists = Object.fromEntries(wholesaleFilterRows.map(row => [row.kind, listFor(row)])) as Record<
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
    const values = await pickNamedItems(view, question)
    if (!values) return
    choose(
      row,
      list.filter(one => includesValue(values, one)),
    )
    if (row.kind === 'STORE' && !chosen.MANAGER.length) await addManagers()
  }

  /**
   * Also selects the managers of the stores that the user has chosen. This doesn't load the figures again: the managers
   * only limit later requests.
   */
  async function addManagers() {
    const wanted = { ...place(), storeIds: joinIds(chosen.STORE), flagshipStore: flagshipStore() }
    const { linked } = await readWithFreshToken(() => find('MANAGER', wanted))
    chosen.MANAGER = uniqueByKeys(linked, ['id'])
    if (!linked.length && chosen.STORE.length) toast('没有找到您选中门店相关的零售经理！')
  }

  // When the tab opens, the company is chosen automatically if there is only one.

  const companies = useLoad(() => find('COMPANY', within.COMPANY()), { later: true, showsFailure: true })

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
    /** Returns why there is nothing to choose in a row. */
    problemOf: ({ kind }: Row) => lists[kind].failure.value,
    round,
    enter: () => void (entered = chooseSoleCompany()),
    entered: () => entered,
    /**
     * Returns the choices as fields of a request. Vue doesn't track them here: the figures are loaded again when
     * `round` changes.
     */
    fields() {
      const { COMPANY, MANAGER, REGION, STORE } = toRaw(chosen)
      return {
        structureCode: joinIds(COMPANY),
        empIds: joinIds(MANAGER),
        regions: joinIds(REGION) || undefined,
        storeIds: joinIds(STORE),
        flagshipStore: flagshipStore(),
        performanceType: salesType.value.id,
      }
    },
  }
}
