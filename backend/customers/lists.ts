import type { SearchedCustomer } from '../../src/popups/people/members'
import { isStoreStaff } from '../cart/material-list'
import { findGoods } from '../company/catalogue'
import { callerOf } from '../company/people'
import { sellers } from '../company/sellers'
import { matchesFilter, pageOf, refuse, type Area, type Call, type Fields, type World } from '../world'
import {
  allCustomers,
  individualCustomers,
  customerSeller,
  standingAtSellersStore,
  type BookedCustomer,
} from './book'
import { goodsClass, isPlacedWithin, paidOrdersOf } from './purchases'

// Lists of customers: a seller's own, those without a seller, and all for whom staff can order.

type CustomerFilter = (customer: BookedCustomer, world: World) => boolean

const hasNoOrder: CustomerFilter = (customer, world) => !paidOrdersOf(world, customer).length
const hasType =
  (type: BookedCustomer['customerType']): CustomerFilter =>
  ({ customerType }) =>
    customerType === type

/** The customers in each tab. For the tab of new customers, the app asks for all (`''`) and filters them itself. */
const tabs: Record<string, CustomerFilter> = {
  '': () => true,
  ALL: () => true,
  MEMBER: hasType('MEMBER'),
  RETAIL: hasType('RETAIL'),
  FZG: hasType('RETAIL'),
  XZ: hasType('XZ'),
  DZ: hasType('DZ'),
  ZHY: hasNoOrder,
}

/**
 * Returns whether a customer's purchases match the filters. An `endTime` without a `startTime` finds customers who have
 * bought nothing since then.
 */
function matchesPurchases(world: World, customer: BookedCustomer, fields: Fields) {
  const { goodsGrade, startTime, endTime = '', startBuyNumber, endBuyNumber } = fields
  const bought = paidOrdersOf(world, customer).filter(
    ({ lines }) =>
      !goodsGrade || lines.some(({ id }) => matchesFilter(goodsGrade, goodsClass(findGoods(world, id)))),
  )
  const within = bought.filter(order => isPlacedWithin(order, fields))
  if (endTime && !startTime && within.length < bought.length) return false
  const least = Number(startBuyNumber) || (goodsGrade || startTime ? 1 : 0)
  return within.length >= least && within.length <= (Number(endBuyNumber) || Infinity)
}

/** Returns the ids of the sellers whose customers the user asks for: the user, one colleague, or all colleagues. */
function sellerIdsFor(call: Call) {
  const { world, session, fields } = call
  if (!isStoreStaff(session)) refuse('无权查看顾客！')
  if (fields.type !== 'A') return [session.userId]
  const { storeId } = callerOf(call).user
  const colleagues = sellers(world)
    .filter(one => one.storeId === storeId && one.empId !== session.userId)
    .map(({ empId }) => empId)
  if (!fields.sellerId) return colleagues
  return colleagues.filter(empId => empId === Number(fields.sellerId))
}

const matchesKeywords = ({ name, mobile }: BookedCustomer, keywords = '') =>
  [name, mobile].some(text => text.includes(keywords))

const customerRow = (world: World, customer: BookedCustomer) => {
  const { levelName } = standingAtSellersStore(world, customer)
  return {
    ...customer,
    sellerName: customerSeller(world, customer)?.name,
    levelName,
    attendIntegral: Boolean(levelName),
    memberTypes: hasNoOrder(customer, world) ? 'ZHY' : undefined,
  }
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const filters = ['goodsGrade', 'startTime', 'endTime', 'startBuyNumber', 'endBuyNumber', 'memberType']
  const whole = [...who, 'storeId', 'cityId', 'page', 'size', ...filters, 'type?', 'sellerId?', 'keywords?']
  // The screen with tabs for the customers sends filters. Another screen asks for all customers, page by page.
  const names = (sent: Fields) => ('memberType' in sent ? whole : [...who, 'page', 'size'])
  server.route('/app/user/customer/list', { fields: names }, call => {
    const { world, fields } = call
    const isInTab = tabs[fields.memberType ?? ''] ?? refuse('顾客类型错误！')
    const own = sellerIdsFor(call)
    const found = allCustomers(world)
      .filter(({ empId }) => empId && own.includes(empId))
      .filter(one => matchesKeywords(one, fields.keywords) || one.cusLabel?.includes(fields.keywords!))
      .filter(one => isInTab(one, world) && matchesPurchases(world, one, fields))
      .toSorted((one, other) => (other.createTime! > one.createTime! ? 1 : -1))
      .map(one => customerRow(world, one))
    // The screen with tabs counts the customers in each tab itself, so it needs all of them at once. All other requests
    // get single pages.
    const isForTabs = 'memberType' in fields && !('keywords' in fields)
    return pageOf(found, isForTabs ? { page: '1', size: '1000' } : fields, 'pages')
  })

  // Without keywords, lists the customers who have no seller. With keywords, also finds the user's own customers.
  server.route(
    '/app/user/getCustomersListByKeywords',
    { fields: [...who, 'keywords'] },
    ({ world, session, fields: { keywords } }) =>
      individualCustomers(world)
        .filter(({ empId }) => !empId || (keywords && empId === session.userId))
        .filter(one => matchesKeywords(one, keywords))
        .map(one => customerRow(world, one)),
  )

  server.route(
    '/app/user/search/customer',
    { fields: [...who, 'keywords', 'orderType?'] },
    ({ world, fields: { keywords } }) =>
      individualCustomers(world)
        .filter(one => matchesKeywords(one, keywords))
        .map((customer): SearchedCustomer => {
          const { cusId, name, mobile, customerType, memberType } = customer
          const seller = customerSeller(world, customer)
          return {
            cusId,
            cusName: name,
            cusPhone: mobile,
            /** For members with special supply (专供), the server sends their price type here. */
            customerType: memberType === 'ZG' ? 'A' : customerType,
            empId: seller?.empId,
            empName: seller?.name,
            empPhone: seller?.mobile,
            storeId: seller?.storeId,
            storeName: seller?.storeName,
          }
        }),
  )
}
