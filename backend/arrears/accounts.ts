import type { Member, Seller, Total } from '../../src/arrears/people'
import { findCustomer, sellerOf } from '../customers/book'
import { isStoreStaff } from '../cart/material-list'
import { sum } from '../company/catalogue'
import { companyOfManager } from '../company/decoration-companies'
import { callerOf } from '../company/people'
import type { Order } from '../orders/order'
import { orders } from '../orders/orders'
import { namedPerson } from '../orders/records'
import { pageOf, refuse, type Call, type World } from '../world'

// Who owes, and who looks after it. Debts and repayments are added up alike.

/** An amount of an order that somebody owes or has repaid. */
export interface Entry {
  order: Order
  amount: number
}

/** Who has bought. Staff buy for themselves, too. */
export function debtorOf(world: World, { creator, customer = creator }: Order) {
  const company = companyOfManager(world, customer.userId)
  const { name, mobile } = namedPerson(world, customer)
  if (customer.identityType === 2 && company)
    return { customerId: company.storeId, customerType: 'XZ', customerName: company.storeName, phone: mobile }
  const customerType = customer.identityType === 6 ? 'HY' : ''
  return { customerId: customer.userId, customerType, customerName: name, phone: mobile }
}

/** The customer manager of an order: whoever has placed it, or looks after the customer. */
export function sellerOfOrder(world: World, { creator }: Order) {
  const { userId, identityType } = creator
  const ofFirm = companyOfManager(world, userId)?.employeeVOList[0]?.empId
  const empId =
    identityType === 6 ? findCustomer(world, userId, '6').empId : identityType === 2 ? ofFirm : userId
  return sellerOf(world, { empId })
}

/** The customer belongs to whoever asks. */
export function isOwnCustomer({ world, session }: Call, order: Order) {
  const { customerId, customerType } = debtorOf(world, order)
  return !customerType || findCustomer(world, customerId, customerType).empId === session.userId
}

/** The orders that somebody looks after: a customer manager his own, whoever stands above him those of the store. */
export function ordersInCare(call: Call) {
  const { world, session } = call
  if (!isStoreStaff(session)) refuse('您没有权限查看欠款！')
  const { user } = callerOf(call)
  return orders(world).filter(order => {
    const seller = sellerOfOrder(world, order)
    return user.sellerType === 'SELLER' ? seller?.empId === user.userId : seller?.storeId === user.storeId
  })
}

export const ofSeller = <One extends Entry>(world: World, entries: One[], userId?: string) =>
  entries.filter(({ order }) => sellerOfOrder(world, order)?.empId === Number(userId))

export const ofMember = <One extends Entry>(
  world: World,
  entries: One[],
  { customerId, customerType }: Call['fields'],
) =>
  entries.filter(({ order }) => {
    const debtor = debtorOf(world, order)
    return debtor.customerId === Number(customerId) && debtor.customerType === customerType
  })

/** Adds up what belongs together, in the order of the entries. */
function added<Row>(entries: Entry[], rowOf: (order: Order) => Row | undefined, total: Total) {
  const groups = new Map<string, { row: Row; amounts: number[] }>()
  for (const { order, amount } of entries) {
    const row = rowOf(order)
    if (!row) continue
    const key = JSON.stringify(row)
    const group = groups.get(key) ?? { row, amounts: [] }
    group.amounts.push(amount)
    groups.set(key, group)
  }
  return [...groups.values()].map(({ row, amounts }) => ({ ...row, [total]: sum(amounts) }))
}

export const byMember = (world: World, entries: Entry[], total: Total) =>
  added(
    entries,
    (order): Member => {
      const { customerId, customerType, customerName } = debtorOf(world, order)
      return { customerId, customerType, customerName }
    },
    total,
  )

export const bySeller = (world: World, entries: Entry[], total: Total) =>
  added(
    entries,
    (order): Seller | undefined => {
      const seller = sellerOfOrder(world, order)
      return seller && { sellerId: seller.empId, sellerName: seller.name, sellerMobile: seller.mobile }
    },
    total,
  )

/** The lists that unfold go by the place of a page, not by how many there are. */
export const unfoldedPage = <Row>(rows: Row[], fields: Call['fields']) => ({
  ...pageOf(rows, fields, 'total', 'pages'),
  pageNum: Number(fields.page),
  pageSize: Number(fields.size),
})
