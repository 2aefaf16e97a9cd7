import { computed, ref } from 'vue'
import { withoutSpaces } from '@/core/texts/format'
import { matchesSearch } from '@/core/entry/search'
import type { User } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { codesToFilterValues, toFilterValues } from '@/performance/filters'
import { fact } from '@/ui/facts'
import { includesValue, toggleValue, type FilterValue } from '@/ui/filter-row'
import {
  findOverseenSellersAndStores,
  type Narrowing,
  type Organisation,
  type OverseenSeller,
} from './requests'

// Limits the figures of stores, and the list of their sellers. Without a choice, the page shows all stores.

type Kind = 'structureNumber' | 'storeType' | 'storeId'
export type StoreChoice = Record<Kind, FilterValue[]>

interface Section {
  kind: Kind
  label: string
  title: string
  all: string
}

export const filterSections: Section[] = [
  { kind: 'structureNumber', label: '公司', title: '分公司信息', all: '全部公司' },
  { kind: 'storeType', label: '门店类型', title: '门店类型', all: '全部类型' },
  { kind: 'storeId', label: '门店', title: '门店信息', all: '全部门店' },
]

const matchesChoice = (choice: Partial<StoreChoice>, sellerOrStore: Partial<Record<Kind, number | string>>) =>
  filterSections.every(
    ({ kind }) => !choice[kind]?.length || includesValue(choice[kind], { id: sellerOrStore[kind], name: '' }),
  )

/** Returns the options of the filter. The stores are only those of the chosen companies and store types. */
export function storeFilterOptions(
  organisation: Organisation,
  { structureNumber, storeType }: StoreChoice,
): StoreChoice {
  const { structureCodeList, storeTypeList, storeList } = organisation
  const stores = storeList?.filter(store => matchesChoice({ structureNumber, storeType }, store))
  return {
    structureNumber: toFilterValues(structureCodeList, 'structureNumber', 'structureName') ?? [],
    storeType: codesToFilterValues(storeTypeList) ?? [],
    storeId: toFilterValues(stores, 'storeId', 'storeName') ?? [],
  }
}

const noChoice: StoreChoice = { structureNumber: [], storeType: [], storeId: [] }

/** If the user sees only one company, this company is chosen. */
export function initialChoice(organisation: Organisation, choice = noChoice): StoreChoice {
  const { structureNumber } = storeFilterOptions(organisation, choice)
  return structureNumber.length === 1 ? { ...choice, structureNumber } : choice
}

/** Without a value, the user has tapped "all". Stores that don't match the companies and store types are removed. */
export function storeChoiceAfterTap(
  organisation: Organisation,
  choice: StoreChoice,
  kind: Kind,
  value?: FilterValue,
): StoreChoice {
  const changed = { ...choice, [kind]: value ? toggleValue(choice[kind], value) : [] }
  const { storeId: stores } = storeFilterOptions(organisation, changed)
  return { ...changed, storeId: changed.storeId.filter(store => includesValue(stores, store)) }
}

const joinedCodes = (values: FilterValue[]) => values.map(({ id }) => id).join() || undefined

const narrowingOf = ({ structureNumber, storeType, storeId }: StoreChoice): Narrowing => ({
  structureNumber: joinedCodes(structureNumber),
  storeType: joinedCodes(storeType),
  storeIds: joinedCodes(storeId),
})

/** Returns the sellers who match the choice, and whose name or phone number contains the text. */
export function searchSellers(
  { employeeList = [] }: Organisation,
  choice: StoreChoice,
  text: string,
): OverseenSeller[] {
  const wanted = withoutSpaces(text)
  return employeeList.filter(
    seller => matchesChoice(choice, seller) && matchesSearch([seller.name, seller.mobile], wanted),
  )
}

/** Returns the heading and the facts that tell the user whose figures or sellers the page shows. */
export function filterSummary(user: User | undefined, choice: StoreChoice, ofSellers: boolean) {
  const isFiltered = filterSections.some(({ kind }) => choice[kind].length)
  const isOfCompany = user?.sellerType === 'BRANCH_GENERAL_MANAGER'
  const isOfStores = user?.postType === 'SALES_POST_RETAIL'
  const heading = isOfStores
    ? '门店统计信息如下：'
    : isFiltered
      ? '筛选信息如下：'
      : `${isOfCompany ? '公司' : '集团'}${ofSellers ? '客户经理' : '统计'}信息如下：`
  const allOf = ({ kind, all }: Section) =>
    kind === 'structureNumber' && isOfCompany && !isFiltered ? user.structureName || '当前公司' : all
  return {
    heading,
    facts: filterSections
      .filter(({ kind }) => !isOfStores || kind === 'storeId')
      .map(section =>
        fact(section.label, choice[section.kind].map(({ name }) => name).join('、') || allOf(section)),
      ),
  }
}

export type StoreFilter = ReturnType<typeof useStoreFilter>

/** Loads the companies and stores only once, when the user needs them. */
export function useStoreFilter() {
  const answer = useLoad(findOverseenSellersAndStores, { later: true })
  const isLoaded = computed(() => answer.data.value !== undefined)
  const choice = ref(noChoice)
  let loading: Promise<unknown> | undefined
  return {
    answer,
    isLoaded,
    organisation: computed(() => answer.data.value ?? {}),
    /** Returns whether the companies and stores are loaded. */
    async load() {
      if (!isLoaded.value) await (loading ??= answer.load().finally(() => (loading = undefined)))
      return isLoaded.value
    },
    choice,
    /** Removes the choice, and also the loaded companies and stores: they are loaded again when the user needs them. */
    reset() {
      choice.value = noChoice
      answer.data.value = undefined
    },
    narrowing: computed(() => narrowingOf(choice.value)),
  }
}
