import type { PriceList } from '@/core/user/staff'
import { post } from '@/core/server/request'
import { currentUser, me } from '@/core/user'

// The price lists that the user may look at: stores of the branch companies in his charge, and the decoration companies
// that buy through them.

export type BranchCompany = NonNullable<PriceList['structure']>
export type PricedStore = NonNullable<PriceList['store']>

export interface Jurisdiction {
  structureNameList?: BranchCompany[]
  /** For a store, its decoration companies. */
  storeNameList?: PricedStore[]
}

const ask = (visitType: 'init' | 'store' | 'xz', of: object = {}) =>
  post<Jurisdiction | undefined>('/app/employee/getJurisdictionList', { ...me(), visitType, ...of })

export const findBranchCompanies = async () =>
  ((await ask('init'))?.structureNameList ?? []).filter(one => one.number && one.structureName)

export const findStores = async (company?: BranchCompany) =>
  complete(await ask('store', { structureNumber: company?.number ?? '' }))

export const findCompaniesOf = async (store: PricedStore) =>
  complete(await ask('xz', { storeId: store.storeId }))

const complete = (reply?: Jurisdiction) =>
  (reply?.storeNameList ?? []).filter(one => one.storeId && one.storeName)

/** The price list of the store that the user works in. */
export function ownPriceList(): PriceList {
  const { number, structureName, storeId, storeName } = currentUser() ?? {}
  return {
    structure: number && structureName ? { number, structureName } : undefined,
    store: storeId && storeName ? { storeId, storeName } : undefined,
  }
}
