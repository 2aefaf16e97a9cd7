import { records, type Area, type World } from '../world'
import { storeOf } from './company'
import { addedCustomers } from './customers'
import { people } from './people'

interface WalkInCustomer {
  cusId: number
  name: string
  mobile: string
  customerType: string
  /** Another customer, who told him of the store. */
  broughtBy?: number
}

/** Customers who have no account in the app. */
export const walkInCustomers = records((): WalkInCustomer[] => [
  { cusId: 4001, name: '王女士', mobile: '13800004001', customerType: 'MEMBER' },
  { cusId: 4002, name: '王建国', mobile: '13800004002', customerType: 'RETAIL' },
  { cusId: 4003, name: '张设计', mobile: '13800004003', customerType: 'MEMBER' },
  { cusId: 4004, name: '李小龙', mobile: '13800004004', customerType: 'A' },
  { cusId: 4005, name: '赵敏', mobile: '13800004005', customerType: 'RETAIL', broughtBy: 4001 },
])

/** Who looks after all of them at home. */
export const customerManager = { empId: 100, empName: '林晓', empPhone: '13900000100', storeId: 301 }

export function allCustomers(world: World): WalkInCustomer[] {
  const members = people(world).flatMap(({ user: { userId, name = '', mobile = '', type } }) =>
    type === undefined && mobile ? { cusId: userId, name, mobile, customerType: 'MEMBER' } : [],
  )
  return [...members, ...walkInCustomers(world), ...addedCustomers(world)]
}

export const main: Area = server =>
  server.route(
    '/app/user/search/customer',
    { fields: ['userId', 'identityType', 'keywords', 'orderType?'] },
    ({ world, fields: { keywords = '' } }) =>
      allCustomers(world)
        .filter(({ name, mobile }) => `${name} ${mobile}`.includes(keywords))
        .map(({ cusId, name, mobile, customerType }) => ({
          cusId,
          cusName: name,
          cusPhone: mobile,
          customerType,
          ...customerManager,
          storeName: storeOf(customerManager.storeId)!.name,
        })),
  )
