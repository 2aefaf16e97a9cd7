/*
 * Checks that the performance reports agree with each other: a total must equal the sum of the
 * orders, staff, stores or product lines beneath it. Each test starts its own backend with example
 * data, so changing an order in one doesn't affect the others. Requests go through `answer` as a
 * seller, a head of a store or somebody from operations, because the person decides which sales
 * are visible.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import { sum } from '../company/catalogue'
import { orders } from '../orders/orders'
import { dayText, type Session } from '../world'

const seller = { userId: 100, identityType: 0 }
const head = { userId: 104, identityType: 4 }
const operations = { userId: 111, identityType: 0 }

/**
 * Starts the stand-in. `ask` requests the figures of the last 60 days, with all filters empty but those in `fields`.
 */
function startPerformance() {
  const backend = startBackend()
  // The period is counted from the clock of the backend's world, the same one that dates its
  // orders.
  const now = backend.world.now().getTime()
  const period = (days: number) => ({ startTime: dayText(now - days * 86_400_000), endTime: dayText(now) })
  // `fields` is spread last, so a test can replace any default, such as an empty `storeId` or the
  // period of 60 days.
  const ask = (person: Session, path: string, fields: object) =>
    backend.answer(person, `/app/statistics/personal/${path}`, {
      userId: undefined,
      sellerId: person.userId,
      ...Object.fromEntries(
        'cityId structureCode storeType storeId empId'.split(' ').map(name => [name, '']),
      ),
      ...Object.fromEntries('cusTypes deliveryTypes meberType dzUserId'.split(' ').map(name => [name, ''])),
      ...period(60),
      ...fields,
    })
  return { ...backend, period, ask }
}

/**
 * The page is large so that the list isn't cut off. A sum over part of the orders would fall short
 * of the figure.
 */
const wholeList = { page: 1, size: 1000 }

// The field names are written out instead of taken from `lineFields`, so a wrong name there makes
// a row fail.
test.each([
  ['TL', 'finishSales', 'price'],
  ['WVTL', 'wvtlfinancialSales', 'wvtlfPrice'],
  ['ZPCL', 'zpFinishSales', 'zpPrice'],
  ['MV', 'mvFinishSales', 'mvPrice'],
  ['TSF', 'tsfFinishSales', 'tsfPrice'],
  ['FWF', 'fwfFinishSales', 'fwfPrice'],
])('what was sold of %s is the sum of the orders beneath', async (XLProductType, figure, amount) => {
  const { ask } = startPerformance()
  // Runs once without a choice and once for one company and store type, because the figures and
  // the list must narrow in the same way.
  for (const choice of [{}, { structureCode: 'ASC001', storeType: 'ZY' }]) {
    const figures = await ask(operations, 'new', { ...choice, flag: 'XL' })
    const list = await ask(operations, 'XLDetail', { ...choice, flag: 'XL', XLProductType, ...wholeList })
    // Without this check, an empty list would pass too, since its sum 0 equals a figure of 0.
    expect(figures[figure]).toBeGreaterThan(0)
    expect(sum(list.map((one: Record<string, number>) => one[amount]))).toBe(figures[figure])
  }
})

test('an order adds to its grade, and to the orders beneath, once it is shipped; the assessment has it before', async () => {
  const { ask, world } = startPerformance()
  // Fetches the order numbers for one `version`, and on each call also checks that their
  // quantities add up to the figure of grade 1.
  const find = async (version: string) => {
    const figures = await ask(seller, 'new', { flag: 'TS', version })
    const list = await ask(seller, 'XLDetail', { flag: 'TS', gradeType: '1', version, ...wholeList })
    expect(sum(list.map(({ qty }: { qty: number }) => qty))).toBe(figures.middleFinishQty)
    return list.map(({ ordNo }: { ordNo: string }) => ordNo)
  }
  const order = orders(world).find(
    ({ status, lines }) => status === 'UNPAID' && Number(lines[0]!.id) === 1010,
  )!
  // Goods 1001 replace 1010 so that the order counts for grade 1. The order is changed in place,
  // so the next request already sees it.
  order.lines[0]!.id = 1001
  expect(await find('new')).not.toContain(order.orderNumber)
  // Payment and status are set by hand to go through the states one at a time: unpaid, paid but
  // not shipped, then shipped.
  order.payments.push({ payType: 'WECHAT', amount: order.total, time: order.placedAt })
  order.status = 'PENDING_SHIPMENT'
  expect(await find('new')).toContain(order.orderNumber)
  // `old` stands for any version but `new`: the order is paid, but it counts only after it is
  // shipped.
  expect(await find('old')).not.toContain(order.orderNumber)
  order.status = 'PENDING_RECEIVE'
  expect(await find('old')).toContain(order.orderNumber)
})

test('a head sees his store, whoever works there, and can look at one of them', async () => {
  const { ask } = startPerformance()
  const figures = await ask(head, 'new', { flag: 'XL' })
  expect(figures.storeList).toEqual([{ storeId: 301, storeName: '高新旗舰店' }])
  const ofAll = await Promise.all(
    figures.employeeList.map(({ empId }: { empId: number }) => ask(head, 'new', { flag: 'XL', empId })),
  )
  // The sums agree only if each sale belongs to exactly one of the listed employees. A sale of
  // somebody missing from the list would show up as a difference.
  expect(sum(ofAll.map(one => one.finishSales))).toBe(figures.finishSales)
  expect(figures.storeTypeList).toEqual([{ ZY: '直营' }])
  // Each entry has its code as the key, so the keys show which store type is offered. Operations
  // also gets franchise stores, which the head doesn't.
  expect(Object.keys((await ask(operations, 'new', { flag: 'XL' })).storeTypeList[1])).toEqual(['JM'])
})

test.each([
  ['financeSales', 'sub', 'TL', 'finishSales', 'price'],
  ['financeSales', 'sub', 'WV', 'wvFinishSales', 'wvPrice'],
  ['pkSales', 'main', 'ZP', 'zpFinishSales', 'zpPrice'],
])('%s to franchise stores are the sum of %s orders that can be opened: %s', async (...row) => {
  const { answer, period } = startPerformance()
  const [performanceType, kind, XLProductType, figure, amount] = row
  const choice = { structureCode: 'PCC001', storeIds: '', empIds: '', flagshipStore: '' }
  const common = { ...choice, ...period(365), performanceType, type: 'XL' }
  const ask = (path: string, fields: object) =>
    answer(operations, `/app/jms/order/get/${path}`, { ...common, ...fields })
  const { sellDetailsResponse } = await ask('performance/filter/condition', {})
  const rest = { salesSort: 'COMMON', goodsGrade: '', XLProductType, page: 1, size: 5 }
  const list = await ask('performance/details', rest)
  expect(sellDetailsResponse[figure]).toBeGreaterThan(0)
  expect(sum(list.map((one: Record<string, number>) => one[amount]))).toBe(sellDetailsResponse[figure])
  // Builds the field name from the kind, such as `subPurchaseNo`. The same object is the request
  // and the part expected in the reply, so the detail must be of the order that was asked for.
  const order = { [`${kind}PurchaseNo`]: list[0].ordNo }
  expect(await answer(operations, `/app/jms/order/get/${kind}/order/detail`, order)).toMatchObject(order)
})

test.each([
  ['terminal', 'zdPrice', 'ASC001', 'TL', 'tlfinancialSales'],
  ['terminal', 'zdPrice', 'ASC001', 'MV_XG', 'mvPrice'],
  ['examine', 'khPrice', 'PCC001', 'TL', 'tlfinancialSales'],
])('the %s sales stand under the same companies, stores and orders: %s of %s in %s', async (...row) => {
  const { answer, period } = startPerformance()
  const [kind, price, structureCode, goodsType, field] = row
  const common = { ...period(60), flagshipStore: '', salesType: 'FINANCE_SALES' }
  // Each filter is sent under two names, such as `storeId` and `storeIds`, all empty.
  // `structureCode` comes last in `choice` and so replaces its empty value.
  const pairs = ['structureCode', 'managerId', 'storeType', 'storeId', 'empId'].flatMap(one => [
    one,
    `${one}s`,
  ])
  const choice = { ...Object.fromEntries(pairs.map(name => [name, ''])), customerType: '', structureCode }
  const ask = (path: string, fields: object) =>
    answer(operations, `/app/new/sales/${path}`, { ...common, ...fields })

  const figures = await ask(`get/${kind}Sales/data`, choice)
  // Only requests for the orders of `terminal` sales have the field `empId`.
  const ofOrders = { ...choice, empId: kind === 'terminal' ? '' : undefined, findType: 'XL', goodsType }
  const list = await ask(`get/${kind}SalesOrderList/data`, { ...ofOrders, ...wholeList })
  expect(figures[field]).toBeGreaterThan(0)
  // The orders carry their amount in `price` whatever the goods type, while the figure has a field
  // for each product line.
  expect(sum(list.map((one: { price: number }) => one.price))).toBe(figures[field])

  const companies = await ask('find/sales/statistical/structure', { productLines: '' })
  const company = companies.find((one: { structureCode: string }) => one.structureCode === structureCode)
  // Picks the amounts of the product lines by name: `tlfinancialSales` fits the first part of the
  // pattern and `mvPrice` the second. A name such as `zdPrice` fits neither, so a total under that
  // name isn't added to its own parts.
  const amounts = Object.entries(figures).filter(([name]) => /Sales$|^(mv|sn|wv|yj|ts|fw).*Price$/.test(name))
  // The product lines must add up to the company's total, and the stores below must add up to the
  // same total.
  expect(sum(amounts.map(([, amount]) => Number(amount)))).toBe(company[price])
  const ofStores = { productLines: '', structureCode, ...wholeList }
  const stores = await ask('find/sales/statistical/store', ofStores)
  expect(sum(stores.map((one: Record<string, number>) => one[price]))).toBe(company[price])
})
