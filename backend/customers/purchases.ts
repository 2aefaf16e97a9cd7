/*
 * Works out from the orders what customers have bought, and keeps no state of its own. A request
 * first picks the buyers, then their paid orders, then those within the dates, and turns the
 * result into either figures or one page of goods. The customer lists filter with the same
 * functions, so both agree on what counts as a purchase.
 */
import type { BoughtGoods, PurchaseFigures } from '../../src/customers/figures'
import { findGoods, goodsFields, sum, types, type Goods } from '../company/catalogue'
import { companyOfProjectManager } from '../company/decoration-companies'
import { orders } from '../orders/orders'
import type { Order } from '../orders/order'
import { returnsOf } from '../orders/returns'
import { dayText, isBetween, momentText, pageOf, type Area, type Fields, type World } from '../world'
import { allCustomers, findCustomer, isDecorationCompany, type BookedCustomer } from './book'

// What customers have bought, according to their orders.

/** Returns the orders that were paid for a customer, whoever placed them. */
export function paidOrdersOf(world: World, customer: Pick<BookedCustomer, 'cusId' | 'type'>) {
  const { cusId } = customer
  // An order without a `customer` was placed by the buyer himself, so `creator` takes that place.
  return orders(world).filter(({ status, creator, customer: buyer = creator }) => {
    if (status === 'UNPAID' || status === 'CANCELED') return false
    // A company buys through its project managers, so the orders of all of them count. For a
    // person the identity type must match as well, since the id alone doesn't tell a person from a
    // manager.
    return isDecorationCompany(customer)
      ? buyer.identityType === 2 && companyOfProjectManager(world, buyer.userId)?.storeId === cusId
      : buyer.identityType === 6 && buyer.userId === cusId
  })
}

export const isPlacedWithin = ({ placedAt }: Order, { startTime, endTime }: Fields) =>
  isBetween(dayText(placedAt), startTime, endTime)

const isPaint = ({ type }: Goods) => types[type].category.includes('漆')
const isLevelling = ({ type }: Goods) => types[type].category === '找平基材'

/**
 * Returns the class of goods by which the app filters customers: `2` is high, `1` middle, `0` low, and `GQ` levelling.
 */
export function goodsClass(goods: Goods) {
  // Levelling is tested first, so it stays `GQ` even if it is special or of the top level.
  if (isLevelling(goods)) return 'GQ'
  if (goods.special || goods.level === '尊享') return '2'
  return isPaint(goods) ? '1' : '0'
}

const costOfLines = (lines: Order['lines']) =>
  sum(lines.map(({ purchasePrice, goodsQty }) => purchasePrice * goodsQty))

/** All figures are missing if there are no purchases. */
function purchaseFigures(world: World, bought: Order[]): PurchaseFigures {
  const lines = bought.flatMap(order => order.lines)
  const high = lines.filter(({ id }) => goodsClass(findGoods(world, id)) === '2')
  // Without orders, `Math.max` gives -Infinity, so these values mean nothing; the return below
  // then keeps just the names.
  const figures: PurchaseFigures = {
    sales: costOfLines(lines),
    highNumber: sum(high.map(({ goodsQty }) => goodsQty)),
    highSales: costOfLines(high),
    shoppingNumber: bought.length,
    returnNumber: returnsOf(world, bought).length,
    justTime: momentText(Math.max(...bought.map(({ placedAt }) => placedAt))),
  }
  return bought.length ? figures : Object.fromEntries(Object.keys(figures).map(name => [name, undefined]))
}

/**
 * Returns one page of the goods that were bought. With the page type `GQ`, these are paint and levelling of the house
 * brand, otherwise all other goods.
 */
function boughtGoods(world: World, bought: Order[], { pageType, page = '1' }: Fields) {
  const lines = bought.flatMap(order => order.lines)
  // Goods bought in several orders make one row, with the quantities added up below: 17 monthly
  // orders of 10 give 170.
  const found = [...new Set(lines.map(({ id }) => id))]
    .map(id => findGoods(world, id))
    .filter(
      goods => (goods.brand === 'Harlund' && (isPaint(goods) || isLevelling(goods))) === (pageType === 'GQ'),
    )
  // Rows are made for this page alone; 14 goods make pages of 10 and 4.
  const { list, ...facts } = pageOf(found, { page, size: '10' }, 'pages')
  const appCusGdsSalesList = list.map((goods): BoughtGoods => {
    const own = lines.filter(({ id }) => id === goods.id)
    const { coverImageUri, skuName, sku, goodsUnit, goodsSpecification } = goodsFields(goods)
    return {
      gid: goods.id,
      coverImageUri,
      skuName,
      sku,
      goodsUnit,
      specificationType: goodsSpecification,
      orderQty: sum(own.map(({ goodsQty }) => goodsQty)),
      financialSales: costOfLines(own),
    }
  })
  return { appCusGdsSalesList, ...facts }
}

export const main: Area = server => {
  const who = ['userId', 'identityType', 'cusId', 'cusType', 'designerId?']
  const what = ['startTime', 'endTime', 'queryType?', 'pageType?', 'page?']
  server.route('/app/user/customer/sales', { fields: [...who, ...what] }, ({ world, fields }) => {
    const { cusId, cusType, designerId } = fields
    const customer = findCustomer(world, cusId, cusType)
    // With a `designerId` the purchases are those of the customers whom he brought, without his
    // own. An empty text counts as no designer. `cusId` must still exist, as it is looked up
    // before.
    const buyers = designerId
      ? allCustomers(world).filter(({ broughtBy }) => broughtBy === Number(designerId))
      : [customer]
    const bought = buyers
      .flatMap(buyer => paidOrdersOf(world, buyer))
      .filter(order => isPlacedWithin(order, fields))
    // Any text in `queryType` except an empty one asks for goods.
    return fields.queryType ? boughtGoods(world, bought, fields) : purchaseFigures(world, bought)
  })
}
