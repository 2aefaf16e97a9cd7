import type { User } from '../../src/core/user'
import { debtorOf, sellerOfOrder } from '../arrears/accounts'
import { costOfLines, priceAccount, artOrderPrice, surchargeTotal } from '../artpaint/lines'
import { artOrders, isPaid, amountPaidFor } from '../artpaint/orders'
import type { ArtOrder } from '../artpaint/order'
import { findGoods, sum, types, yuan, type Goods } from '../company/catalogue'
import { findBranchCompany, findStore, stores, type Store } from '../company/company'
import { wallEffects } from '../company/effects'
import { visibleBranchCompanies } from '../company/price-lists'
import { sellers, type Seller } from '../company/sellers'
import { findCustomer } from '../customers/book'
import { goodsClass } from '../customers/purchases'
import type { Order } from '../orders/order'
import { orders } from '../orders/orders'
import { debtOf } from '../orders/owed'
import { refundPrice, returnsOf, type Return } from '../orders/returns'
import { dayText, isBetween, type Fields, type World } from '../world'

// The sales of the stores. They are always calculated from the orders, returns and finished walls, and never stored.

/**
 * `TL`, `MVTL` and `WVTL` are coatings, `ZPCL` is levelling, `MV` to `YJ` are finished walls, `QDR` is auxiliary
 * materials, `TSF` tinting and `FWF` services.
 */
export type SalesLine =
  'TL' | 'MVTL' | 'WVTL' | 'ZPCL' | 'MV' | 'QDRXG' | 'WV' | 'SN' | 'YJ' | 'QDR' | 'TSF' | 'FWF'

/** The goods of one product line in an order. Paint has a grade, "1" or "2". */
interface SoldPart {
  line: SalesLine
  grade?: string
  /** Barrels, bags or square metres. */
  qty: number
  amount: number
}

/** An order or a return. The quantities and amounts of a return are negative. */
export interface Sold {
  number: string
  isReturn: boolean
  /** Milliseconds. */
  time: number
  /** The store that sold the goods, or the franchise store that bought them. */
  store: Store
  parts: SoldPart[]
  customerName?: string
}

/** What a store has sold to a customer, or taken back. */
export interface Sale extends Sold {
  seller: Seller
  customerType: keyof typeof buyerTypes
  deliveryType: string
  /** All sales are paid, but not all are shipped. */
  isShipped: boolean
}

export const buyerTypes = { MEMBER: '会员', RETAIL: '零售', XZ: '小装', DZ: '大装' }

/**
 * Materials for art paint can be sold without the work. This gives their product line for each line of finished walls.
 */
const materialLines = { MV: 'MVTL', QDR: 'QDR', SN: 'SN', WV: 'WVTL', YJ: 'QDR', ZP: 'ZPCL' } as const

export function lineOfGoods({ id, type, brand }: Goods): SalesLine | undefined {
  const { category } = types[type]
  const effect = wallEffects.find(one => one.id === id)
  if (effect) return materialLines[effect.line]
  if (category === '定金') return undefined
  if (category === '涂料调色') return 'TSF'
  if (category === '找平基材' && type !== '辅料工具') return 'ZPCL'
  if (!category.includes('漆')) return 'QDR'
  return brand === 'Harlund' ? 'TL' : brand === 'Westvale' ? 'WVTL' : 'QDR'
}

/**
 * Returns the goods of an order with what was paid for them. Goods from product coupons count with their full price,
 * which the customer paid earlier.
 */
const partsOfOrder = (world: World, order: Order, quantityOf: (line: Order['lines'][number]) => number) =>
  order.lines.flatMap((one): SoldPart[] => {
    const goods = findGoods(world, one.id)
    const line = lineOfGoods(goods)
    const qty = quantityOf(one)
    const price = one.goodsLineType === 'PRODUCT_COUPON' ? one.purchasePrice : refundPrice(order, one)
    return line && qty
      ? [{ line, grade: isGraded(line) ? goodsClass(goods) : undefined, qty, amount: yuan(price * qty) }]
      : []
  })

export const isGraded = (line?: SalesLine) => line === 'TL' || line === 'WVTL'

const notSold: Order['status'][] = ['UNPAID', 'CANCELED', 'CANCELING', 'REJECTED']

/** An order with payment on delivery is paid once the customer has the goods. */
function isPaidInFull(order: Order) {
  if (notSold.includes(order.status) || debtOf(order) || order.shortfall?.state === 'PENDING') return false
  const isHanded = order.status === 'FINISHED' || order.status === 'CLOSED'
  return isHanded || sum(order.payments.map(({ amount }) => amount)) >= order.total
}

function sellerAndCustomer(world: World, order: Order) {
  const seller = sellerOfOrder(world, order)
  const { customerId, customerType, customerName } = debtorOf(world, order)
  const store = seller && findStore(seller.storeId)
  return (
    store && {
      seller,
      store,
      customerName,
      // Staff count as retail customers.
      customerType: customerType ? findCustomer(world, customerId, customerType).customerType : 'RETAIL',
      deliveryType: order.delivery.deliveryType,
    }
  )
}

function salesOfOrder(world: World, order: Order, returns: Return[]): Sale[] {
  const parties = sellerAndCustomer(world, order)
  if (!parties) return []
  const sold: Sale = {
    ...parties,
    number: order.orderNumber,
    isReturn: false,
    time: order.placedAt,
    isShipped: order.status !== 'PENDING_SHIPMENT',
    parts: partsOfOrder(world, order, ({ goodsQty }) => goodsQty),
  }
  const given = returns.map(({ returnNumber, createTime, quantities }): Sale => ({
    ...sold,
    number: returnNumber,
    isReturn: true,
    time: Date.parse(createTime),
    parts: partsOfOrder(world, order, ({ lineId }) => -(quantities.get(lineId) ?? 0)),
  }))
  return [sold, ...given]
}

const effectLines = { MV: 'MV', QDR: 'QDRXG', SN: 'SN', WV: 'WV', YJ: 'YJ', ZP: 'ZPCL' } as const

/**
 * Returns the sale of an art-paint order that is completely paid. It has the number and the time of the last payment.
 */
function salesOfFinishedWalls(world: World, order: ArtOrder): Sale[] {
  const payment = order.payments.findLast(isPaid)
  const paid = amountPaidFor(order, 'DEPOSIT_ORDER', 'FIRST_ORDER', 'TAIL_ORDER')
  if (!payment || order.status === 'CANCELED' || paid < artOrderPrice(world, order)) return []
  const parties = sellerAndCustomer(world, payment)
  const flags = unique(order.lines.flatMap(({ companyFlag }) => companyFlag ?? []))
  const parts = flags.map((flag): SoldPart => {
    const own = order.lines.filter(({ companyFlag }) => companyFlag === flag)
    return {
      line: effectLines[flag],
      qty: sum(own.map(({ baseInspectAcreage }) => baseInspectAcreage)),
      amount: costOfLines(world, priceAccount(order), own).total,
    }
  })
  const services = surchargeTotal(order)
  if (services) parts.push({ line: 'FWF', qty: 0, amount: services })
  const isShipped = order.status === 'COMPLETED' || order.status === 'FINISHED'
  const { orderNumber: number, placedAt: time } = payment
  return parties && parts.length ? [{ ...parties, number, isReturn: false, time, isShipped, parts }] : []
}

/** Returns only paid sales, the newest first. */
export function storeSales(world: World) {
  const sold = orders(world).filter(order => !order.buysCoupons && !order.artPayment && isPaidInFull(order))
  const returned = returnsOf(world, sold).filter(({ status }) => status === 'FINISHED')
  return [
    ...sold.flatMap(order =>
      salesOfOrder(
        world,
        order,
        returned.filter(({ orderNumber }) => orderNumber === order.orderNumber),
      ),
    ),
    ...artOrders(world).flatMap(order => salesOfFinishedWalls(world, order)),
  ].toSorted((one, other) => other.time - one.time)
}

// Periods

/** The first and the last day, such as "2026-01-05". */
export interface Period {
  from: string
  to: string
}

/** Returns the names of the fields for a period: the request has the first and the last day, or a month. */
export const periodFields = ({ year }: Fields) => (year ? ['year', 'month'] : ['startTime', 'endTime'])

export function requestedPeriod({ startTime = '', endTime = '', year, month }: Fields): Period {
  if (!year) return { from: startTime, to: endTime }
  const day = (date: Date) => dayText(date.getTime())
  return {
    from: day(new Date(Number(year), Number(month) - 1, 1)),
    to: day(new Date(Number(year), Number(month), 0)),
  }
}

export const inPeriod = <One extends { time: number }>(all: One[], { from, to }: Period) =>
  all.filter(({ time }) => isBetween(dayText(time), from, to))

const dayLength = 24 * 3_600_000

/** Returns the target for a period: 10 % more than the average of as many days in the year before. */
export function targetFor(sales: Sold[], period: Period, amountOf: (sales: Sold[]) => number) {
  const [begin, end] = [period.from, period.to].map(day => Date.parse(`${day} 00:00`)) as [number, number]
  const days = Math.round((end - begin) / dayLength) + 1
  const before = { from: dayText(begin - 365 * dayLength), to: dayText(begin - dayLength) }
  return Math.ceil((amountOf(inPeriod(sales, before)) / 365) * days * 1.1)
}

// Visible stores and sellers

const isSalesman = ({ sellerType }: Pick<Seller, 'sellerType'>) =>
  ['SELLER', 'DESIGNER', 'SUPERVISOR', 'MANAGER'].includes(sellerType)

/** Store staff see their own store, others those of the companies in their charge. */
export function visibleStores(user: User) {
  const inCharge: string[] = visibleBranchCompanies(user).map(({ number }) => number)
  const isStores = isSalesman({ sellerType: user.sellerType ?? '' }) && user.postType === 'SALES_POST_STORE'
  return stores.filter(
    ({ id, type, company }) => type !== 'ZS' && (isStores ? id === user.storeId : inCharge.includes(company)),
  )
}

export const sellersAt = (world: World, from: Store[]) =>
  sellers(world).filter(one => isSalesman(one) && from.some(({ id }) => id === one.storeId))

export const cityIdOf = ({ company }: Store) => findBranchCompany(company).cityId

// Values of filters

export const unique = <One>(all: One[]) => [...new Set(all)]

export const companiesOfStores = (all: Store[]) =>
  unique(all.map(({ company }) => company)).map(number => ({
    number,
    structureName: findBranchCompany(number).name,
  }))

export const storeTypes = { ZY: '直营', JM: '加盟', FX: '分销', ZS: '装饰公司', FXCK: '分销仓库' }

/** Returns each code with its name, as a record such as `{ ZY: '直营' }`. */
export const namesByCode = (codes: string[], names: Record<string, string>) =>
  unique(codes).flatMap(code => {
    // The server gives all records in a list the same fields (`fillMissingFields`). It skips records without a
    // prototype, so each of these keeps its single field.
    const entry: Record<string, string> = Object.create(null)
    return names[code] ? [Object.assign(entry, { [code]: names[code] })] : []
  })
