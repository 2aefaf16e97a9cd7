import type { PriceList } from '@/core/user/staff'
import { post } from '@/core/server/request'
import { currentUser, me } from '@/core/user'

/**
 * A branch company of the user. The user can see the price lists of its stores, and of the decoration companies that
 * buy through these stores.
 */
export type BranchCompany = NonNullable<PriceList['structure']>
export type PricedStore = NonNullable<PriceList['store']>

export interface PriceListChoices {
  structureNameList?: BranchCompany[]
  /** The stores of a branch company, or the decoration companies of a store. */
  storeNameList?: PricedStore[]
}

const loadJurisdiction = (visitType: 'init' | 'store' | 'xz', of: object = {}) =>
  post<PriceListChoices | undefined>('/app/employee/getJurisdictionList', { ...me(), visitType, ...of })

/** Loads the branch companies whose stores the user may see. */
export const findBranchCompanies = async () =>
  ((await loadJurisdiction('init'))?.structureNameList ?? []).filter(one => one.number && one.structureName)

export const findStores = async (company?: BranchCompany) =>
  completeStores(await loadJurisdiction('store', { structureNumber: company?.number ?? '' }))

export const findDecorationCompaniesOfStore = async (store: PricedStore) =>
  completeStores(await loadJurisdiction('xz', { storeId: store.storeId }))

const completeStores = (reply?: PriceListChoices) =>
  (reply?.storeNameList ?? []).filter(one => one.storeId && one.storeName)

export function ownStorePriceList(): PriceList {
  const { number, structureName, storeId, storeName } = currentUser() ?? {}
  return {
    structure: number && structureName ? { number, structureName } : undefined,
    store: storeId && storeName ? { storeId, storeName } : undefined,
  }
}
