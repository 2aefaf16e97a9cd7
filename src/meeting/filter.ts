import { computed, ref } from 'vue'
import { withoutSpaces } from '@/core/texts/format'
import { holds } from '@/core/entry/search'
import type { User } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { namedByCode, valuesIn } from '@/performance/filters'
import { fact } from '@/ui/facts'
import { has, toggled, type Value } from '@/ui/filter-row'
import { findOrganisation, type Narrowing, type Organisation, type Seller } from './requests'

// What narrows the figures of stores, and the list of their sellers. Without a choice all are meant.

type Kind = 'structureNumber' | 'storeType' | 'storeId'
export type Choice = Record<Kind, Value[]>

interface Section {
  kind: Kind
  label: string
  title: string
  all: string
}

export const sections: Section[] = [
  { kind: 'structureNumber', label: '公司', title: '分公司信息', all: '全部公司' },
  { kind: 'storeType', label: '门店类型', title: '门店类型', all: '全部类型' },
  { kind: 'storeId', label: '门店', title: '门店信息', all: '全部门店' },
]

/** Whether a seller or a store is among what was chosen. */
const isMeant = (choice: Partial<Choice>, one: Partial<Record<Kind, number | string>>) =>
  sections.every(({ kind }) => !choice[kind]?.length || has(choice[kind], { id: one[kind], name: '' }))

/** What can be chosen: stores only of the companies and the types that are chosen. */
export function offersIn(organisation: Organisation, { structureNumber, storeType }: Choice): Choice {
  const { structureCodeList, storeTypeList, storeList } = organisation
  const stores = storeList?.filter(store => isMeant({ structureNumber, storeType }, store))
  return {
    structureNumber: valuesIn(structureCodeList, 'structureNumber', 'structureName') ?? [],
    storeType: namedByCode(storeTypeList) ?? [],
    storeId: valuesIn(stores, 'storeId', 'storeName') ?? [],
  }
}

const noChoice: Choice = { structureNumber: [], storeType: [], storeId: [] }

/** Where a choice begins: whoever sees a single company means that one. */
export function beginWith(organisation: Organisation, choice = noChoice): Choice {
  const { structureNumber } = offersIn(organisation, choice)
  return structureNumber.length === 1 ? { ...choice, structureNumber } : choice
}

/** The choice after a tap on a value, or on the chip that stands for all. */
export function choose(organisation: Organisation, choice: Choice, kind: Kind, value?: Value): Choice {
  const changed = { ...choice, [kind]: value ? toggled(choice[kind], value) : [] }
  const { storeId: stores } = offersIn(organisation, changed)
  return { ...changed, storeId: changed.storeId.filter(store => has(stores, store)) }
}

const codes = (values: Value[]) => values.map(({ id }) => id).join() || undefined

const narrowingOf = ({ structureNumber, storeType, storeId }: Choice): Narrowing => ({
  structureNumber: codes(structureNumber),
  storeType: codes(storeType),
  storeIds: codes(storeId),
})

/** The sellers who are meant and whose name or phone number has the text in it. */
export function findSellers({ employeeList = [] }: Organisation, choice: Choice, text: string): Seller[] {
  const wanted = withoutSpaces(text)
  return employeeList.filter(seller => isMeant(choice, seller) && holds([seller.name, seller.mobile], wanted))
}

/** What the page says above figures or sellers: whose they are. */
export function summaryOf(user: User | undefined, choice: Choice, ofSellers: boolean) {
  const isFiltered = sections.some(({ kind }) => choice[kind].length)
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
    facts: sections
      .filter(({ kind }) => !isOfStores || kind === 'storeId')
      .map(section =>
        fact(section.label, choice[section.kind].map(({ name }) => name).join('、') || allOf(section)),
      ),
  }
}

export type Filter = ReturnType<typeof useFilter>

/** The filter of a page. What can be chosen is asked for once, when it is needed first. */
export function useFilter() {
  const answer = useLoad(findOrganisation, { later: true })
  const isLoaded = computed(() => answer.data.value !== undefined)
  const choice = ref(noChoice)
  let loading: Promise<unknown> | undefined
  return {
    answer,
    isLoaded,
    organisation: computed(() => answer.data.value ?? {}),
    /** Tells whether it is there. */
    async load() {
      if (!isLoaded.value) await (loading ??= answer.load().finally(() => (loading = undefined)))
      return isLoaded.value
    },
    choice,
    /** As at the start: nothing is chosen, and what can be chosen is asked for anew. */
    reset() {
      choice.value = noChoice
      answer.data.value = undefined
    },
    narrowing: computed(() => narrowingOf(choice.value)),
  }
}
