/*
 * Holds the franchise stores and decides which of them a caller sees and which match the chosen
 * filters. Other code uses the same two steps, first visibility and then filters, to narrow its
 * own records. The route applies them as well and turns the remaining stores into the choices for
 * one kind of filter.
 */
import type {
  ConditionAnswer,
  ConditionCompany,
  ConditionManager,
  ConditionRegion,
  ConditionStore,
} from '../../src/franchise/conditions'
import { findBranchCompany, findStore } from '../company/company'
import { visibleBranchCompanies } from '../company/price-lists'
import { callerOf } from '../company/people'
import { matchesFilter, refuse, type Area, type Call, type Fields } from '../world'

// The stores that buy from the company, and the retail managers who look after them.

const franchiseStore = (
  id: number,
  empId: number,
  managerName: string,
  region: string,
  receiver: string,
) => ({
  ...findStore(id)!,
  manager: { empId, name: managerName } satisfies ConditionManager,
  region,
  isFlagship: id === 20011,
  receiver,
})

/**
 * Built once when the module loads, so the same objects are shared and can be compared by
 * identity. Every id has to be known to findStore.
 */
export const franchiseStores = [
  franchiseStore(20011, 1701, '谭立', '成都东区', '沈老板'),
  franchiseStore(20012, 1702, '覃芳', '成都北区', '钱掌柜'),
  franchiseStore(20071, 1703, '彭凯', '成都南区', '邓老板'),
  franchiseStore(20052, 112, '蒋渠道', '黔北区', '龙老板'),
]

export type FranchiseStore = (typeof franchiseStores)[number]

/** Store staff see their own store, others all stores of their branch companies. */
export function visibleFranchiseStores(call: Call) {
  const { user } = callerOf(call)
  const companies: string[] = visibleBranchCompanies(user).map(({ number }) => number)
  // A user in a store post is matched by store id alone; the branch companies count just for the
  // others.
  return franchiseStores.filter(({ id, company }) =>
    user.postType === 'SALES_POST_STORE' ? id === user.storeId : companies.includes(company),
  )
}

/** A missing filter matches all stores. */
export const filterStores = (
  stores: FranchiseStore[],
  { structureCode, empIds, regions, storeIds, flagshipStore = '' }: Fields,
) =>
  stores.filter(
    ({ id, company, manager, region, isFlagship }) =>
      matchesFilter(structureCode, company) &&
      matchesFilter(empIds, manager.empId) &&
      matchesFilter(regions, region) &&
      matchesFilter(storeIds, id) &&
      matchesFilter(flagshipStore, isFlagship),
  )

/**
 * A Set compares objects by identity, and every store builds its own manager object. The manager
 * lists are free of repeats because each store here has a different empId.
 */
const distinctValues = <Name extends keyof FranchiseStore>(stores: FranchiseStore[], name: Name) => [
  ...new Set(stores.map(store => store[name])),
]

/**
 * One entry for each filter type. The first argument holds the stores that fit the other filters,
 * the second those that also fit the chosen store ids; only MANAGER uses the second.
 */
const answers: Record<string, (stores: FranchiseStore[], linked: FranchiseStore[]) => ConditionAnswer> = {
  COMPANY: (stores): ConditionAnswer => ({
    structureList: distinctValues(stores, 'company').map((number): ConditionCompany => ({
      number,
      structureName: findBranchCompany(number).name,
    })),
  }),
  MANAGER: (stores, linked): ConditionAnswer => ({
    employeeList: distinctValues(stores, 'manager'),
    storeManagerEmployeeList: distinctValues(linked, 'manager'),
  }),
  REGION: (stores): ConditionAnswer => ({
    structureRegionlist: distinctValues(stores, 'region').map((firstRegion): ConditionRegion => ({
      firstRegion,
    })),
  }),
  STORE: (stores): ConditionAnswer => ({
    appStoreList: stores.map(({ id, name, isFlagship }): ConditionStore => ({
      storeId: id,
      storeName: name,
      flagshipStore: isFlagship,
    })),
  }),
}

export const main: Area = server => {
  const chosen = ['structureCode', 'empIds', 'storeIds', 'regions?', 'flagshipStore?']
  const fields = ['userId', 'identityType', 'conditionType', ...chosen]
  server.route('/app/jms/order/get/filter/condition', { fields }, call => {
    // The store ids are left out of the general filters, so that choosing a store does not shrink
    // the lists on offer.
    const { conditionType = '', storeIds, ...rest } = call.fields
    const answer = answers[conditionType] ?? refuse('筛选类型错误')
    const stores = filterStores(visibleFranchiseStores(call), rest)
    // Without chosen stores the linked list is empty. Calling filterStores with the filter missing
    // would give all stores instead.
    return answer(stores, storeIds ? filterStores(stores, { storeIds }) : [])
  })
}
