import type { User } from '../../src/core/user'
import { debtorOf, sellerOfOrder } from '../arrears/accounts'
import { costOfLines, priceAccount, priceOfOrder, surchargesOf } from '../artpaint/lines'
import { artOrders, isPaid, paidFor } from '../artpaint/orders'
import type { ArtOrder } from '../artpaint/order'
import { findGoods, sum, types, yuan, type Goods } from '../company/catalogue'
import { companyOf, storeOf, stores, type Store } from '../company/company'
import { wallEffects } from '../company/effects'
import { companiesInChargeOf } from '../company/price-lists'
import { sellers, type Seller } from '../company/sellers'
import { findCustomer } from '../customers/book'
import { gradeOf } from '../customers/purchases'
import type { Order } from '../orders/order'
import { orders } from '../orders/orders'
import { debtOf } from '../orders/owed'
import { refundPrice, returnsOf, type Return } from '../orders/returns'
import { dayText, isBetween, type Fields, type World } from '../world'

// What was sold, as the orders, their returns and the work on walls tell it. Nothing of it is kept.

/** Coatings, levelling, work on walls, auxiliary materials, tinting and services. */
export type ProductLine =
  'TL' | 'MVTL' | 'WVTL' | 'ZPCL' | 'MV' | 'QDRXG' | 'WV' | 'SN' | 'YJ' | 'QDR' | 'TSF' | 'FWF'

/** Goods of one product line in an order. Paint is of a grade, "1" or "2". */
interface Part {
  line: ProductLine
  grade?: string
  /** Barrels, bags or square metres. */
  qty: number
  amount: number
}

/** An order, or what came back of one: all of that is below zero. */
export interface Sold {
  number: string
  isReturn: boolean
  /** Milliseconds. */
  time: number
  /** Where it was sold, or to which store. */
  store: Store
  parts: Part[]
  customerName?: string
}

/** Sold by a store. */
export interface Sale extends Sold {
  seller: Seller
  customerType: keyof typeof customerTypes
  deliveryType: string
  /** It is paid in any case. */
  isShipped: boolean
}

export const customerTypes = { MEMBER: '会员', RETAIL: '零售', XZ: '小装', DZ: '大装' }

/** What is sold for walls without the work. */
const materials = { MV: 'MVTL', QDR: 'QDR', SN: 'SN', WV: 'WVTL', YJ: 'QDR', ZP: 'ZPCL' } as const

export function lineOfGoods({ id, type, brand }: Goods): ProductLine | undefined {
  const { category } = types[type]
  const effect = wallEffects.find(one => one.id === id)
  if (effect) return materials[effect.line]
  if (category === '定金') return undefined
  if (category === '涂料调色') return 'TSF'
  if (category === '找平基材' && type !== '辅料工具') return 'ZPCL'
  if (!category.includes('漆')) return 'QDR'
  return brand === 'Harlund' ? 'TL' : brand === 'Westvale' ? 'WVTL' : 'QDR'
}

/** Some goods of an order, at what was paid for them. Coupons were paid for before. */
const partsOf = (world: World, order: Order, quantityOf: (line: Order['lines'][number]) => number) =>
  order.lines.flatMap((one): Part[] => {
    const goods = findGoods(world, one.id)
    const line = lineOfGoods(goods)
    const qty = quantityOf(one)
    const price = one.goodsLineType === 'PRODUCT_COUPON' ? one.purchasePrice : refundPrice(order, one)
    return line && qty
      ? [{ line, grade: isGraded(line) ? gradeOf(goods) : undefined, qty, amount: yuan(price * qty) }]
      : []
  })

export const isGraded = (line?: ProductLine) => line === 'TL' || line === 'WVTL'

const notSold: Order['status'][] = ['UNPAID', 'CANCELED', 'CANCELING', 'REJECTED']

/** Whoever pays on delivery has paid once the goods are his. */
function isPaidInFull(order: Order) {
  if (notSold.includes(order.status) || debtOf(order) || order.shortfall?.state === 'PENDING') return false
  const isHanded = order.status === 'FINISHED' || order.status === 'CLOSED'
  return isHanded || sum(order.payments.map(({ amount }) => amount)) >= order.total
}

/** Who has sold an order, and to whom. */
function partiesOf(world: World, order: Order) {
  const seller = sellerOfOrder(world, order)
  const { customerId, customerType, customerName } = debtorOf(world, order)
  const store = seller && storeOf(seller.storeId)
  return (
    store && {
      seller,
      store,
      customerName,
      // Staff buy over the counter.
      customerType: customerType ? findCustomer(world, customerId, customerType).customerType : 'RETAIL',
      deliveryType: order.delivery.deliveryType,
    }
  )
}

function salesOfOrder(world: World, order: Order, returns: Return[]): Sale[] {
  const parties = partiesOf(world, order)
  if (!parties) return []
  const sold: Sale = {
    ...parties,
    number: order.orderNumber,
    isReturn: false,
    time: order.placedAt,
    isShipped: order.status !== 'PENDING_SHIPMENT',
    parts: partsOf(world, order, ({ goodsQty }) => goodsQty),
  }
  const given = returns.map(({ returnNumber, createTime, quantities }): Sale => ({
    ...sold,
    number: returnNumber,
    isReturn: true,
    time: Date.parse(createTime),
    parts: partsOf(world, order, ({ lineId }) => -(quantities.get(lineId) ?? 0)),
  }))
  return [sold, ...given]
}

const effectLines = { MV: 'MV', QDR: 'QDRXG', SN: 'SN', WV: 'WV', YJ: 'YJ', ZP: 'ZPCL' } as const

/** Work on walls stands under the payment that made it whole. */
function salesOfWork(world: World, order: ArtOrder): Sale[] {
  const payment = order.payments.findLast(isPaid)
  const paid = paidFor(order, 'DEPOSIT_ORDER', 'FIRST_ORDER', 'TAIL_ORDER')
  if (!payment || order.status === 'CANCELED' || paid < priceOfOrder(world, order)) return []
  const parties = partiesOf(world, payment)
  const flags = unique(order.lines.flatMap(({ companyFlag }) => companyFlag ?? []))
  const parts = flags.map((flag): Part => {
    const own = order.lines.filter(({ companyFlag }) => companyFlag === flag)
    return {
      line: effectLines[flag],
      qty: sum(own.map(({ baseInspectAcreage }) => baseInspectAcreage)),
      amount: costOfLines(world, priceAccount(order), own).total,
    }
  })
  const services = surchargesOf(order)
  if (services) parts.push({ line: 'FWF', qty: 0, amount: services })
  const isShipped = order.status === 'COMPLETED' || order.status === 'FINISHED'
  const { orderNumber: number, placedAt: time } = payment
  return parties && parts.length ? [{ ...parties, number, isReturn: false, time, isShipped, parts }] : []
}

/** All that the stores have sold and got paid, the newest first. */
export function salesOf(world: World) {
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
    ...artOrders(world).flatMap(order => salesOfWork(world, order)),
  ].toSorted((one, other) => other.time - one.time)
}

// Periods

/** The first and the last day, "2026-01-05". */
export interface Period {
  from: string
  to: string
}

/** A request names either the days or a month. */
export const periodFields = ({ year }: Fields) => (year ? ['year', 'month'] : ['startTime', 'endTime'])

/** Those days, or all of the month. */
export function periodOf({ startTime = '', endTime = '', year, month }: Fields): Period {
  if (!year) return { from: startTime, to: endTime }
  const day = (date: Date) => dayText(date.getTime())
  return {
    from: day(new Date(Number(year), Number(month) - 1, 1)),
    to: day(new Date(Number(year), Number(month), 0)),
  }
}

export const within = <One extends { time: number }>(all: One[], { from, to }: Period) =>
  all.filter(({ time }) => isBetween(dayText(time), from, to))

const dayLength = 24 * 3_600_000

/** What is expected of a period: a tenth more than in as many days of the year before it. */
export function targetFor(sales: Sold[], period: Period, amountOf: (sales: Sold[]) => number) {
  const [begin, end] = [period.from, period.to].map(day => Date.parse(`${day} 00:00`)) as [number, number]
  const days = Math.round((end - begin) / dayLength) + 1
  const before = { from: dayText(begin - 365 * dayLength), to: dayText(begin - dayLength) }
  return Math.ceil((amountOf(within(sales, before)) / 365) * days * 1.1)
}

// Who sees what

const isSalesman = ({ sellerType }: Pick<Seller, 'sellerType'>) =>
  ['SELLER', 'DESIGNER', 'SUPERVISOR', 'MANAGER'].includes(sellerType)

/** The stores whose figures somebody sees: store staff their own, others those of the companies in their charge. */
export function storesFor(user: User) {
  const inCharge: string[] = companiesInChargeOf(user).map(({ number }) => number)
  const isStores = isSalesman({ sellerType: user.sellerType ?? '' }) && user.postType === 'SALES_POST_STORE'
  return stores.filter(
    ({ id, type, company }) => type !== 'ZS' && (isStores ? id === user.storeId : inCharge.includes(company)),
  )
}

export const sellersAt = (world: World, from: Store[]) =>
  sellers(world).filter(one => isSalesman(one) && from.some(({ id }) => id === one.storeId))

export const cityOf = ({ company }: Store) => companyOf(company).cityId

// What can be chosen

export const unique = <One>(all: One[]) => [...new Set(all)]

/** The companies to which stores belong. */
export const companiesAmong = (all: Store[]) =>
  unique(all.map(({ company }) => company)).map(number => ({
    number,
    structureName: companyOf(number).name,
  }))

export const storeTypes = { ZY: '直营', JM: '加盟', FX: '分销', ZS: '装饰公司', FXCK: '分销仓库' }

/** Each comes as a record of its own, which has nothing but the name under the code. */
export const named = (codes: string[], names: Record<string, string>) =>
  unique(codes).flatMap(code => {
    // Plain records would all be given the same fields.
    const entry: Record<string, string> = Object.create(null)
    return names[code] ? [Object.assign(entry, { [code]: names[code] })] : []
  })
