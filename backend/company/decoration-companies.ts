import type { DecorationCompany, ProjectManager } from '../../src/popups/decoration-companies'
import { pageOf, records, type Area, type World } from '../world'
import { deliveryNoteStore, stores, type Store } from './company'
import { people } from './people'
import { sellers } from './sellers'

// Decoration companies that buy through the stores, with their project managers.

export const decorationCompanies = records(world =>
  stores.filter(({ type }) => type === 'ZS').map(store => decorationCompany(world, store)),
)

/**
 * The customer managers of some companies, by store id. The others belong to the account `seller` or to a colleague.
 */
const sellerIds: Record<number, number> = { 30021: 116, 30031: 120, [deliveryNoteStore]: 120 }
/** The customer manager of most small companies. */
const colleagueId = 1201

function decorationCompany(world: World, { id: storeId, name: storeName, pays }: Store) {
  const empId = sellerIds[storeId] ?? (storeId > 30011 ? colleagueId : 100)
  const { name: empName, mobile: empPhone } = sellers(world).find(one => one.empId === empId)!
  const seller = { empId, empName, empPhone } satisfies Partial<ProjectManager>
  const employees =
    storeId === 30001
      ? [{ id: 102, name: '周工长', mobile: '13900000102' }]
      : ['刘经理', '杨经理'].map((name, index) => {
          const id = storeId * 10 + index
          return { id, name, mobile: `137${String(id).padStart(8, '0')}` }
        })
  return {
    storeId,
    storeName,
    fitCompayType: pays,
    buyingCoupons: [30001, 30002, 30012, 30015, 30018, 30021].includes(storeId),
    isMemberRebate: false,
    employeeVOList: employees.map(manager => ({ ...manager, ...seller }) satisfies ProjectManager),
  } satisfies Omit<DecorationCompany, 'fitCompayType'> & { fitCompayType?: Store['pays'] }
}

export const companyOfProjectManager = (world: World, managerId: number | string) =>
  decorationCompanies(world).find(({ employeeVOList }) =>
    employeeVOList.some(({ id }) => id === Number(managerId)),
  )

/** Returns whether someone with this phone number has an account, as staff or for a decoration company. */
export const hasAccount = (world: World, phone?: string) =>
  people(world).some(({ user, account }) => account && user.mobile === phone) ||
  decorationCompanies(world).some(({ employeeVOList }) => employeeVOList.some(one => one.mobile === phone))

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'keywords?', 'page?', 'size?', 'storeId?', 'fitCompayType?']
  server.route('/app/employee/find/decorateManager', { fields }, ({ world, fields }) => {
    const { keywords = '', storeId, fitCompayType, page = '1', size = '1000' } = fields
    const found = decorationCompanies(world).filter(
      company =>
        company.storeName.includes(keywords) &&
        (!storeId || company.storeId === Number(storeId)) &&
        (!fitCompayType || company.fitCompayType === fitCompayType),
    )
    return pageOf(found, { page, size }, 'total')
  })
}
