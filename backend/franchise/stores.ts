import type { Answer, Company, Manager, Region, Store } from '../../src/franchise/conditions'
import { companyOf, storeOf } from '../company/company'
import { companiesInChargeOf } from '../company/price-lists'
import { callerOf } from '../company/people'
import { isAmong, refuse, type Area, type Call, type Fields } from '../world'

// The stores that buy from the company, and the retail managers who look after them.

const store = (id: number, empId: number, managerName: string, region: string, receiver: string) => ({
  ...storeOf(id)!,
  manager: { empId, name: managerName } satisfies Manager,
  region,
  isFlagship: id === 20011,
  receiver,
})

export const franchiseStores = [
  store(20011, 1701, '谭立', '成都东区', '沈老板'),
  store(20012, 1702, '覃芳', '成都北区', '钱掌柜'),
  store(20071, 1703, '彭凯', '成都南区', '邓老板'),
  store(20052, 112, '蒋渠道', '黔北区', '龙老板'),
]

export type FranchiseStore = (typeof franchiseStores)[number]

/** Store staff see their own store, others those of the companies in their charge. */
export function storesInSight(call: Call) {
  const { user } = callerOf(call)
  const companies: string[] = companiesInChargeOf(user).map(({ number }) => number)
  return franchiseStores.filter(({ id, company }) =>
    user.postType === 'SALES_POST_STORE' ? id === user.storeId : companies.includes(company),
  )
}

/** Those that a filter leaves; what it doesn't name leaves all. */
export const narrowed = (
  stores: FranchiseStore[],
  { structureCode, empIds, regions, storeIds, flagshipStore = '' }: Fields,
) =>
  stores.filter(
    ({ id, company, manager, region, isFlagship }) =>
      isAmong(structureCode, company) &&
      isAmong(empIds, manager.empId) &&
      isAmong(regions, region) &&
      isAmong(storeIds, id) &&
      isAmong(flagshipStore, isFlagship),
  )

/** What one of their properties is, each value once. */
const valuesOf = <Name extends keyof FranchiseStore>(stores: FranchiseStore[], name: Name) => [
  ...new Set(stores.map(store => store[name])),
]

const answers: Record<string, (stores: FranchiseStore[], linked: FranchiseStore[]) => Answer> = {
  COMPANY: (stores): Answer => ({
    structureList: valuesOf(stores, 'company').map((number): Company => ({
      number,
      structureName: companyOf(number).name,
    })),
  }),
  MANAGER: (stores, linked): Answer => ({
    employeeList: valuesOf(stores, 'manager'),
    storeManagerEmployeeList: valuesOf(linked, 'manager'),
  }),
  REGION: (stores): Answer => ({
    structureRegionlist: valuesOf(stores, 'region').map((firstRegion): Region => ({ firstRegion })),
  }),
  STORE: (stores): Answer => ({
    appStoreList: stores.map(({ id, name, isFlagship }): Store => ({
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
    const { conditionType = '', storeIds, ...rest } = call.fields
    const answer = answers[conditionType] ?? refuse('筛选类型错误')
    const stores = narrowed(storesInSight(call), rest)
    return answer(stores, storeIds ? narrowed(stores, { storeIds }) : [])
  })
}
