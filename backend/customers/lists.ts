import type { Member } from '../../src/popups/people/members'
import { isStoreStaff } from '../cart/material-list'
import { findGoods } from '../company/catalogue'
import { callerOf } from '../company/people'
import { sellers } from '../company/sellers'
import { isAmong, pageOf, refuse, type Area, type Call, type Fields, type World } from '../world'
import { book, persons, sellerOf, standingOf, type BookedCustomer } from './book'
import { gradeOf, isWithin, purchasesOf } from './purchases'

// The customers of a seller, those who wait for one, and all for whom staff can order.

type Wanted = (customer: BookedCustomer, world: World) => boolean

const hasNoOrder: Wanted = (customer, world) => !purchasesOf(world, customer).length
const isOf =
  (type: BookedCustomer['customerType']): Wanted =>
  ({ customerType }) =>
    customerType === type

/** What each tab shows. The newly registered are all that the app doesn't leave out. */
const tabs: Record<string, Wanted> = {
  '': () => true,
  ALL: () => true,
  MEMBER: isOf('MEMBER'),
  RETAIL: isOf('RETAIL'),
  FZG: isOf('RETAIL'),
  XZ: isOf('XZ'),
  DZ: isOf('DZ'),
  ZHY: hasNoOrder,
}

/** Whether somebody's purchases are those asked for. With an end alone, he has bought nothing since. */
function hasBought(world: World, customer: BookedCustomer, fields: Fields) {
  const { goodsGrade, startTime, endTime = '', startBuyNumber, endBuyNumber } = fields
  const bought = purchasesOf(world, customer).filter(
    ({ lines }) => !goodsGrade || lines.some(({ id }) => isAmong(goodsGrade, gradeOf(findGoods(world, id)))),
  )
  const within = bought.filter(order => isWithin(order, fields))
  if (endTime && !startTime && within.length < bought.length) return false
  const least = Number(startBuyNumber) || (goodsGrade || startTime ? 1 : 0)
  return within.length >= least && within.length <= (Number(endBuyNumber) || Infinity)
}

/** The sellers whose customers are asked for: the caller himself, a colleague, or all his colleagues. */
function sellersFor(call: Call) {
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

const isFound = ({ name, mobile }: BookedCustomer, keywords = '') =>
  [name, mobile].some(text => text.includes(keywords))

const rowOf = (world: World, customer: BookedCustomer) => {
  const { levelName } = standingOf(world, customer)
  return {
    ...customer,
    sellerName: sellerOf(world, customer)?.name,
    levelName,
    attendIntegral: Boolean(levelName),
    memberTypes: hasNoOrder(customer, world) ? 'ZHY' : undefined,
  }
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const filters = ['goodsGrade', 'startTime', 'endTime', 'startBuyNumber', 'endBuyNumber', 'memberType']
  const whole = [...who, 'storeId', 'cityId', 'page', 'size', ...filters, 'type?', 'sellerId?', 'keywords?']
  // Without filters it is the plain list of all, page by page.
  const names = (sent: Fields) => ('memberType' in sent ? whole : [...who, 'page', 'size'])
  server.route('/app/user/customer/list', { fields: names }, call => {
    const { world, fields } = call
    const isInTab = tabs[fields.memberType ?? ''] ?? refuse('顾客类型错误！')
    const own = sellersFor(call)
    const found = book(world)
      .filter(({ empId }) => empId && own.includes(empId))
      .filter(one => isFound(one, fields.keywords) || one.cusLabel?.includes(fields.keywords!))
      .filter(one => isInTab(one, world) && hasBought(world, one, fields))
      .toSorted((one, other) => (other.createTime! > one.createTime! ? 1 : -1))
      .map(one => rowOf(world, one))
    // The book counts its customers by itself, and needs all of them.
    const isBook = 'memberType' in fields && !('keywords' in fields)
    return pageOf(found, isBook ? { page: '1', size: '1000' } : fields, 'pages')
  })

  // Without keywords those who wait for a seller; with them his own, too.
  server.route(
    '/app/user/getCustomersListByKeywords',
    { fields: [...who, 'keywords'] },
    ({ world, session, fields: { keywords } }) =>
      persons(world)
        .filter(({ empId }) => !empId || (keywords && empId === session.userId))
        .filter(one => isFound(one, keywords))
        .map(one => rowOf(world, one)),
  )

  server.route(
    '/app/user/search/customer',
    { fields: [...who, 'keywords', 'orderType?'] },
    ({ world, fields: { keywords } }) =>
      persons(world)
        .filter(one => isFound(one, keywords))
        .map((customer): Member => {
          const { cusId, name, mobile, customerType, memberType } = customer
          const seller = sellerOf(world, customer)
          return {
            cusId,
            cusName: name,
            cusPhone: mobile,
            /** The price rank of special-supply members stands in its place. */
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
