/*
 * Turns the paid requisitions of franchise stores into records of the shape `Sold` and answers two
 * requests with them: one for the figures of a period, one for the orders behind a single figure.
 * `wholesaleSales` derives the records from the requisitions, `applyFilters` keeps those of the
 * stores that the caller sees and has chosen, and the requested period comes in last. The
 * performance type decides whether a record stands for a shipment or for a whole requisition.
 */
import type { OrderState } from '../../src/franchise/states'
import {
  franchiseGoodsLine,
  requisitionGoodsTotal,
  requisitions,
  type RequisitionLine,
} from '../franchise/orders'
import { filterStores, visibleFranchiseStores, type FranchiseStore } from '../franchise/stores'
import { momentText, refuse, type Area, type Call, type World } from '../world'
import { soldAmount, barrelFigures, lineFields, matchingParts, soldQuantity, salesFigures } from './figures'
import {
  isGraded,
  lineOfGoods,
  periodFields,
  requestedPeriod,
  inPeriod,
  type SalesLine,
  type Sold,
} from './sales'

// What franchise stores buy from the company: the figures, and the orders of each figure.

interface Wholesale extends Sold {
  store: FranchiseStore
}

const gradeCodes: Record<string, string> = { 高端: '2', 中端: '1', 低端: '0', 超低端: '7' }

/**
 * Goods without a product line, such as deposits, drop out, so a sale can end up with no parts.
 */
const partsOfLines = (lines: RequisitionLine[]) =>
  lines.flatMap(one => {
    const line = lineOfGoods(one.goods)
    // A grade name that is missing from `gradeCodes` leaves the part without a grade; its quantity
    // and amount still count for the product line.
    const grade = isGraded(line) ? gradeCodes[franchiseGoodsLine(one).goodsGrade ?? ''] : undefined
    return line ? [{ line, grade, qty: one.orderQty, amount: requisitionGoodsTotal([one]) }] : []
  })

/**
 * This list excludes and the next one admits: a status in neither counts as paid, but not as
 * shipped.
 */
const notPaid: OrderState[] = ['DRAFT', 'UNPAID', 'AUDIT_WAIT', 'CANCELING', 'CANCELED']
const shipped: OrderState[] = ['CONTAINED', 'PENDING_RECEIVED', 'FINISHED']

/** Returns the shipments that have left the warehouse, or all paid requisitions, the newest first. */
export const wholesaleSales = (world: World, areShipped: boolean): Wholesale[] =>
  requisitions(world)
    .filter(({ orderType, status }) => orderType === '要货单' && !notPaid.includes(status))
    .flatMap(main => {
      // With `areShipped`, a requisition with three shipments of which two have left gives two
      // sales, each with its own number and split time. Otherwise it gives one sale with the
      // number and time of the requisition.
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

/** The product line that each row shows. The rows `WV` and `MV` are coatings here, not finished walls. */
const rows = { TL: 'TL', WV: 'WVTL', MV: 'MVTL', ZPCL: 'ZPCL', SN: 'SN', QDR: 'QDR' } as const

function applyFilters(call: Call) {
  const { performanceType } = call.fields
  if (performanceType !== 'financeSales' && performanceType !== 'pkSales') refuse('销量类型错误')
  // `includes` below compares objects, not ids, so the requisitions must refer to the very store
  // objects in this list; copies would match nothing.
  const stores = filterStores(visibleFranchiseStores(call), call.fields)
  return wholesaleSales(call.world, performanceType === 'financeSales').filter(({ store }) =>
    stores.includes(store),
  )
}

function ordersOfFigure(call: Call) {
  const { fields } = call
  const { type, salesSort = '', goodsGrade, XLProductType = '' } = fields
  if (type === 'XL' && !['ART', 'COMMON'].includes(salesSort)) refuse('销量分类错误')
  // The cast checks nothing: an unknown product type gives no `line`, which is refused below for
  // `XL`.
  const row = XLProductType === 'ZP' ? 'ZPCL' : (XLProductType as keyof typeof rows)
  const line: SalesLine | undefined = rows[row]
  if (type === 'XL' && !line) refuse('产品线错误')
  const wanted = type === 'TS' ? { grade: goodsGrade } : { lines: [line!] }
  // The name of the amount field depends on the row; without a product line it is `price`.
  const amount = line ? lineFields[row][2] : 'price'
  return inPeriod(applyFilters(call), requestedPeriod(fields))
    .filter(one => matchingParts(one, wanted).length)
    .map(one => ({
      ordNo: one.number,
      date: momentText(one.time),
      source: 'JMS',
      orderType: 'order',
      qty: soldQuantity([one], wanted),
      [amount]: soldAmount([one], wanted),
    }))
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const chosen = ['structureCode', 'storeIds', 'empIds', 'flagshipStore', 'performanceType', 'type']

  server.route(
    '/app/jms/order/get/performance/filter/condition',
    { fields: sent => [...who, ...chosen, 'regions?', ...periodFields(sent)] },
    call => {
      const period = requestedPeriod(call.fields)
      // The sales go on uncut, with the period beside them, whereas `ordersOfFigure` cuts its list
      // to the period itself.
      const sales = applyFilters(call)
      const isOfBarrels = call.fields.type === 'TS'
      return {
        sellDetailsResponse: isOfBarrels ? barrelFigures(sales, period) : salesFigures(sales, period, rows),
      }
    },
  )

  // The server sends all orders at once, whatever size of a page the request names.
  const row = ['salesSort', 'goodsGrade', 'XLProductType', 'page', 'size']
  server.route(
    '/app/jms/order/get/performance/details',
    { fields: sent => [...who, ...chosen, ...row, ...periodFields(sent)] },
    ordersOfFigure,
  )
}
