/*
 * Builds the list of decoration companies and answers a search in it. The list joins the stores of
 * type ZS, a row of companies with ids counted up from 30011, and one that pays monthly. `company`
 * gives them all the same shape and fills in the terms that a caller leaves out. The search route
 * filters this list and returns one page of it.
 */
import { stores } from './company'
import { pageOf, records, type Area } from './world'

// Decoration companies that buy through the stores, with their project managers.

export const decorationCompanies = records(() => [
  ...stores
    .filter(({ type }) => type === 'ZS')
    .map(({ id, name, pays }) => company(id, name, { pays, buyingCoupons: true })),
  ...[
    '青禾装饰',
    '美居工坊',
    '恒筑装饰',
    '木石空间',
    '蓉城家装',
    '云栖设计',
    '拾光装饰',
    '锦绣家装',
    '新筑装饰',
    '合美装饰',
    '南湖设计',
  ].map((name, index) => company(30011 + index, name, { buyingCoupons: index % 3 === 1 })),
  company(30031, '华庭装饰集团', { pays: 'MONTHLY' }),
])

interface Terms {
  pays?: 'CASH' | 'MONTHLY'
  buyingCoupons?: boolean
}

/** Each has the seller "seller" as its customer manager. */
function company(storeId: number, storeName: string, { pays = 'CASH', buyingCoupons = false }: Terms) {
  const seller = { empId: 100, empName: '林晓', empPhone: '13900000100' }
  const managers =
    storeId === 30001
      ? [{ id: 102, name: '周工长', mobile: '13900000102' }]
      : ['刘经理', '杨经理'].map((name, index) => {
          // The id is made from the company's id and so differs between companies: the second
          // manager of 30011 gets 300111 and the number 13700300111.
          const id = storeId * 10 + index
          return { id, name, mobile: `13700${id}` }
        })
  // Manager and seller can share one object because their keys differ (`id`, `name`, `mobile`
  // against `empId`, `empName`, `empPhone`).
  return {
    storeId,
    storeName,
    fitCompayType: pays,
    buyingCoupons,
    isMemberRebate: false,
    employeeVOList: managers.map(manager => ({ ...manager, ...seller })),
  }
}

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'keywords?', 'page?', 'size?', 'storeId?', 'fitCompayType?']
  server.route('/app/employee/find/decorateManager', { fields }, ({ world, fields }) => {
    // Without `page` and `size` the app gets up to 1000 companies at once. An empty or missing
    // filter lets each company through.
    const { keywords = '', storeId, fitCompayType, page = '1', size = '1000' } = fields
    const found = decorationCompanies(world).filter(
      company =>
        company.storeName.includes(keywords) &&
        (!storeId || company.storeId === Number(storeId)) &&
        (!fitCompayType || company.fitCompayType === fitCompayType),
    )
    return pageOf(found, { page, size })
  })
}
