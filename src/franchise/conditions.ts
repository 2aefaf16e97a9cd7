import { listIn } from '@/core/server/answers'
import { postForEnvelope, Refusal, type RequestOptions } from '@/core/server/request'
import { me } from '@/core/user'
import type { NamedItem } from '@/popups/names/items'

// What narrows the orders of franchise stores: their branch company, retail manager, region or the store itself.

/** One to choose; its `id` is what requests name it by. A region has no other than its name. */
export interface Condition extends NamedItem {
  /** Of a store. */
  isFlagship?: boolean
}

export type ConditionKind = 'COMPANY' | 'MANAGER' | 'REGION' | 'STORE'

/** What is chosen already, by its ids, several joined by commas. */
export interface Within {
  structureCode?: NamedItem['id']
  empIds?: NamedItem['id']
  storeIds?: NamedItem['id']
  regions?: string
  flagshipStore?: boolean | ''
}

export interface Answer {
  structureList?: (Company | undefined)[]
  employeeList?: (Manager | undefined)[]
  storeManagerEmployeeList?: (Manager | undefined)[]
  structureRegionlist?: (Region | undefined)[]
  appStoreList?: (Store | undefined)[]
}

export interface Company {
  number?: string
  structureName?: string
}

export interface Region {
  firstRegion?: string
}

export interface Store {
  storeId?: number
  storeName?: string
  flagshipStore?: boolean
}

export interface Manager {
  empId?: number
  name?: string
}

/** What there is to choose of one kind. `regions` and `flagshipStore` are sent only by who names them. */
export async function loadConditions(kind: ConditionKind, within: Within = {}, options?: RequestOptions) {
  const { structureCode = '', empIds = '', storeIds = '', ...rest } = within
  const fields = { ...me(), conditionType: kind, structureCode, empIds, storeIds, ...rest }
  const path = '/app/jms/order/get/filter/condition'
  const envelope = await postForEnvelope<Answer | undefined>(path, fields, options)
  if (!envelope.content) throw new Refusal(envelope)
  const { message = '', content } = envelope
  return {
    found: readers[kind](content),
    /** The managers of the stores that were named. */
    linked: readManagers(content.storeManagerEmployeeList),
    /** Why there is nothing, if the server says so. */
    message,
  }
}

const readManagers = (managers: Answer['employeeList']) =>
  read(managers, ({ empId, name }) => ({ id: empId, name }))

const readers: Record<ConditionKind, (content: Answer) => Condition[]> = {
  COMPANY: ({ structureList }) =>
    read(structureList, ({ number, structureName }) => ({ id: number, name: structureName })),
  MANAGER: ({ employeeList }) => readManagers(employeeList),
  REGION: ({ structureRegionlist }) =>
    read(structureRegionlist, ({ firstRegion }) => ({ id: firstRegion, name: firstRegion })),
  STORE: ({ appStoreList }) =>
    read(appStoreList, ({ storeId, storeName, flagshipStore }) => ({
      id: storeId,
      name: storeName,
      isFlagship: flagshipStore === true,
    })),
}

/** Without those that lack a name, or by which nothing could be found. */
const read = <T>(all: (T | undefined)[] | undefined, name: (one: T) => Partial<Condition>) =>
  listIn(all ?? []).flatMap(one => {
    const condition = one && name(one)
    return condition?.id && condition.name ? [condition as Condition] : []
  })
