import { yuan, type Amount } from '@/core/texts/format'
import { isGrade, levellingRow, type OrderLine } from './figures'
import { productLines } from './product-lines'

// The orders and returns behind a figure.

export type Order = {
  /** That of a return begins with a T. */
  ordNo?: string
  orderNo?: string
  date?: string
  /** Barrels are counted on the day they leave. */
  shipmentTime?: string
  qty?: number
  empId?: number | string
} & Partial<Record<string, Amount>>

export const numberOf = ({ ordNo, orderNo }: Order) => ordNo || orderNo || ''

export const ordersAtATime = 5

export const lineOf = (row: string) => (row === levellingRow ? 'ZPCL' : row)

export const orderHeads = (row: string, word: string) => [
  '订单/退单日期',
  '订单/退单号',
  isGrade(row) ? '销售桶数' : word,
]

/** Said of a row without orders; where months are chosen, of which one. */
export const noOrders = ({ year, month }: { year?: number; month?: number }) =>
  `${year ? `${year}年${month}月，` : ''}没有相关订单数据，请更换日期查询！`

/** An order under a row: when it was, which one, and what of the row's figure is its own. */
export function orderLine(order: Order, row: string, open: OrderLine['open']): OrderLine {
  const { date, shipmentTime, qty } = order
  const ordNo = order.ordNo || '-'
  const amount = productLines.find(({ code }) => code === lineOf(row))?.order ?? ''
  return {
    cells: [
      String(shipmentTime || date || '-').slice(0, 10),
      ordNo.length > 8 ? `${ordNo.slice(0, 4)}***${ordNo.slice(-5)}` : ordNo,
      isGrade(row) ? String(qty || 0) : yuan(order[amount]),
    ],
    isReturn: ordNo.startsWith('T'),
    open,
  }
}
