import type { ArrearsMember, ArrearsSeller, TotalField } from '../../src/arrears/people'
import { findCustomer, customerSeller } from '../customers/book'
import { isStoreStaff } from '../cart/material-list'
import { sum } from '../company/catalogue'
import { companyOfProjectManager } from '../company/decoration-companies'
import { callerOf } from '../company/people'
import type { Order } from '../orders/order'
import { orders } from '../orders/orders'
import { personContact } from '../orders/records'
import { pageOf, refuse, type Call, type World } from '../world'

// Finds who owes money for an order and which customer manager is in charge, and sums up debts and repayments.

/** An amount that is owed for an order, or was repaid. */
export interface OrderAmount {
  order: Order
  amount: number
}

/** Returns the buyer of an order: a decoration company, a member or an employee. */
export function debtorOf(world: World, { creator, customer = creator }: Order) {
  const company = companyOfProjectManager(world, customer.userId)
  const { name, mobile } = personContact(world, customer)
  if (customer.identityType === 2 && company)
    return { customerId: company.storeId, customerType: 'XZ', customerName: company.storeName, phone: mobile }
  const customerType = customer.identityType === 6 ? 'HY' : ''
  return { customerId: customer.userId, customerType, customerName: name, phone: mobile }
}

/**
 * Returns the customer manager of an order: the employee who placed the order, or the one in charge of the customer.
 */
export function sellerOfOrder(world: World, { creator }: Order) {
  const { userId, identityType } = creator
  const ofFirm = companyOfProjectManager(world, userId)?.employeeVOList[0]?.empId
  const empId =
    identityType === 6 ? findCustomer(world, userId, '6').empId : identityType === 2 ? ofFirm : userId
  return customerSeller(world, { empId })
}

/** True if the caller is in charge of the buyer, or if the buyer is an employee. */
export function isOwnCustomer({ world, session }: Call, order: Order) {
  const { customerId, customerType } = debtorOf(world, order)
  return !customerType || findCustomer(world, customerId, customerType).empId === session.userId
}

/**
 * Returns the orders of which the caller is in charge: a customer manager's own, or for higher staff all orders of the
 * store.
 */
export function ordersManagedBy(call: Call) {
  const { world, session } = call
  if (!isStoreStaff(session)) refuse('您没有权限查看欠款！')
  const { user } = callerOf(call)
  return orders(world).filter(order => {
    const seller = sellerOfOrder(world, order)
    return user.sellerType === 'SELLER' ? seller?.empId === user.userId : seller?.storeId === user.storeId
  })
}

export const amountsOfSeller = <One extends OrderAmount>(world: World, entries: One[], userId?: string) =>
  entries.filter(({ order }) => sellerOfOrder(world, order)?.empId === Number(userId))

export const amountsOfMember = <One extends OrderAmount>(
  world: World,
  entries: One[],
  { customerId, customerType }: Call['fields'],
) =>
  entries.filter(({ order }) => {
    const debtor = debtorOf(world, order)
    return debtor.customerId === Number(customerId) && debtor.customerType === customerType
  })

/**
 * Returns a row for each customer or seller, with the total of their amounts. `rowOf` finds the row of an order; orders
 * without a row are left out.
 */
function sumByRow<Row>(entries: OrderAmount[], rowOf: (order: Order) => Row | undefined, total: TotalField) {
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

export const totalsByMember = (world: World, entries: OrderAmount[], total: TotalField) =>
  sumByRow(
    entries,
    (order): ArrearsMember => {
      const { customerId, customerType, customerName } = debtorOf(world, order)
      return { customerId, customerType, customerName }
    },
    total,
  )

export const totalsBySeller = (world: World, entries: OrderAmount[], total: TotalField) =>
  sumByRow(
    entries,
    (order): ArrearsSeller | undefined => {
      const seller = sellerOfOrder(world, order)
      return seller && { sellerId: seller.empId, sellerName: seller.name, sellerMobile: seller.mobile }
    },
    total,
  )

/**
 * Returns one page of rows, with the page's number and size. The server sends both for lists of people, and for the
 * orders of one person.
 */
export const numberedPage = <Row>(rows: Row[], fields: Call['fields']) => ({
  ...pageOf(rows, fields, 'total', 'pages'),
  pageNum: Number(fields.page),
  pageSize: Number(fields.size),
})
