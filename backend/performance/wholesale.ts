import type { OrderState } from '../../src/franchise/states'
import { goodsLine, goodsTotal, requisitions, type Line } from '../franchise/orders'
import { narrowed, storesInSight, type FranchiseStore } from '../franchise/stores'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import { amountOf, barrelFigures, lineFields, partsOf, quantityOf, salesFigures } from './figures'
import { isGraded, lineOfGoods, periodFields, periodOf, within, type ProductLine, type Sold } from './sales'

// What franchise stores buy from the company. They are told as its stores' own sales are, with the orders beneath.

interface Wholesale extends Sold {
  store: FranchiseStore
}

const gradeCodes: Record<string, string> = { 高端: '2', 中端: '1', 低端: '0', 超低端: '7' }

const partsOfLines = (lines: Line[]) =>
  lines.flatMap(one => {
    const line = lineOfGoods(one.goods)
    const grade = isGraded(line) ? gradeCodes[goodsLine(one).goodsGrade ?? ''] : undefined
    return line ? [{ line, grade, qty: one.orderQty, amount: goodsTotal([one]) }] : []
  })

const notPaid: OrderState[] = ['DRAFT', 'UNPAID', 'AUDIT_WAIT', 'CANCELING', 'CANCELED']
const shipped: OrderState[] = ['CONTAINED', 'PENDING_RECEIVED', 'FINISHED']

/** The shipments that have left, or all requisitions that are paid; the newest first. */
export const wholesaleOf = (world: World, areShipped: boolean): Wholesale[] =>
  requisitions(world)
    .filter(({ orderType, status }) => orderType === '要货单' && !notPaid.includes(status))
    .flatMap(main => {
      const orders = areShipped
        ? main.shipments
            .filter(({ status }) => shipped.includes(status))
            .map(({ number, splitAt, lines }) => ({ number, time: splitAt, lines }))
        : [{ number: main.number, time: main.placedAt, lines: main.lines }]
      const { store } = main
      return orders.map(({ lines, ...order }) => ({
        ...order,
        isReturn: false,
        store,
        customerName: store.name,
        parts: partsOfLines(lines),
      }))
    })
    .toSorted((one, other) => other.time - one.time)

/** Coatings of the other brands stand here in the place of their work on walls. */
const rows = { TL: 'TL', WV: 'WVTL', MV: 'MVTL', ZPCL: 'ZPCL', SN: 'SN', QDR: 'QDR' } as const

function choose(call: Call) {
  const { performanceType } = call.fields
  if (performanceType !== 'financeSales' && performanceType !== 'pkSales') refuse('销量类型错误')
  const stores = narrowed(storesInSight(call), call.fields)
  return wholesaleOf(call.world, performanceType === 'financeSales').filter(({ store }) =>
    stores.includes(store),
  )
}

function ordersBeneath(call: Call) {
  const { fields } = call
  const { type, salesSort = '', goodsGrade, XLProductType = '' } = fields
  if (type === 'XL' && !['ART', 'COMMON'].includes(salesSort)) refuse('销量分类错误')
  const row = XLProductType === 'ZP' ? 'ZPCL' : (XLProductType as keyof typeof rows)
  const line: ProductLine | undefined = rows[row]
  if (type === 'XL' && !line) refuse('产品线错误')
  const wanted = type === 'TS' ? { grade: goodsGrade } : { lines: [line!] }
  const amount = line ? lineFields[row][2] : 'price'
  return within(choose(call), periodOf(fields))
    .filter(one => partsOf(one, wanted).length)
    .map(one => ({
      ordNo: one.number,
      date: momentText(one.time),
      source: 'JMS',
      orderType: 'order',
      qty: quantityOf([one], wanted),
      [amount]: amountOf([one], wanted),
    }))
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const chosen = ['structureCode', 'storeIds', 'empIds', 'flagshipStore', 'performanceType', 'type']

  server.route(
    '/app/jms/order/get/performance/filter/condition',
    { fields: sent => [...who, ...chosen, 'regions?', ...periodFields(sent)] },
    call => {
      const period = periodOf(call.fields)
      const sales = choose(call)
      const isOfBarrels = call.fields.type === 'TS'
      return {
        sellDetailsResponse: isOfBarrels ? barrelFigures(sales, period) : salesFigures(sales, period, rows),
      }
    },
  )

  // All of them come at once, whatever size of a page is asked for.
  const row = ['salesSort', 'goodsGrade', 'XLProductType', 'page', 'size']
  server.route(
    '/app/jms/order/get/performance/details',
    { fields: sent => [...who, ...chosen, ...row, ...periodFields(sent)] },
    ordersBeneath,
  )
}
