import { parseList } from '@/core/server/answers'
import { postForEnvelope, Refusal, type RequestOptions } from '@/core/server/request'
import { me } from '@/core/user'
import type { NamedItem } from '@/popups/names/items'

// The conditions by which the user filters the orders of franchise stores: branch company, retail manager, region or
// store.

/**
 * A company, manager, region or store that the user can choose. Requests use its `id`. The id of a region is its name.
 */
export interface Condition extends NamedItem {
  isFlagship?: boolean
}

export type ConditionKind = 'COMPANY' | 'MANAGER' | 'REGION' | 'STORE'

/** The ids of what the user has already chosen. Several ids are joined by commas. */
export interface ChosenConditions {
  structureCode?: NamedItem['id']
  empIds?: NamedItem['id']
  storeIds?: NamedItem['id']
  regions?: string
  flagshipStore?: boolean | ''
}

export interface ConditionAnswer {
  structureList?: (ConditionCompany | undefined)[]
  employeeList?: (ConditionManager | undefined)[]
  storeManagerEmployeeList?: (ConditionManager | undefined)[]
  structureRegionlist?: (ConditionRegion | undefined)[]
  appStoreList?: (ConditionStore | undefined)[]
}

export interface ConditionCompany {
  number?: string
  structureName?: string
}

export interface ConditionRegion {
  firstRegion?: string
}

export interface ConditionStore {
  storeId?: number
  storeName?: string
  flagshipStore?: boolean
}

export interface ConditionManager {
  empId?: number
  name?: string
}

/**
 * Asks the server what the user can choose of one kind. `within` limits the answer to what fits the earlier choices.
 * `regions` and `flagshipStore` are sent only if the caller sets them.
 */
export async function loadFranchiseFilterChoices(
  kind: ConditionKind,
  within: ChosenConditions = {},
  options?: RequestOptions,
) {
  const { structureCode = '', empIds = '', storeIds = '', ...rest } = within
  const fields = { ...me(), conditionType: kind, structureCode, empIds, storeIds, ...rest }
  const path = '/app/jms/order/get/filter/condition'
  const envelope = await postForEnvelope<ConditionAnswer | undefined>(path, fields, options)
  if (!envelope.content) throw new Refusal(envelope)
  const { message = '', content } = envelope
  return {
    found: readers[kind](content),
    /** The managers of the stores that the user has already chosen. */
    linked: readManagers(content.storeManagerEmployeeList),
    /** The server's reason if nothing was found. */
    message,
  }
}

const readManagers = (managers: ConditionAnswer['employeeList']) =>
  toConditions(managers, ({ empId, name }) => ({ id: empId, name }))

const readers: Record<ConditionKind, (content: ConditionAnswer) => Condition[]> = {
  COMPANY: ({ structureList }) =>
    toConditions(structureList, ({ number, structureName }) => ({ id: number, name: structureName })),
  MANAGER: ({ employeeList }) => readManagers(employeeList),
  REGION: ({ structureRegionlist }) =>
    toConditions(structureRegionlist, ({ firstRegion }) => ({ id: firstRegion, name: firstRegion })),
  STORE: ({ appStoreList }) =>
    toConditions(appStoreList, ({ storeId, storeName, flagshipStore }) => ({
      id: storeId,
      name: storeName,
      isFlagship: flagshipStore === true,
    })),
}

/** Leaves out records without a name or an id. */
const toConditions = <T>(all: (T | undefined)[] | undefined, name: (one: T) => Partial<Condition>) =>
  parseList(all ?? []).flatMap(one => {
    const condition = one && name(one)
    return condition?.id && condition.name ? [condition as Condition] : []
  })
