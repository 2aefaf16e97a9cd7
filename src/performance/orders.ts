import { yuan, type Amount } from '@/core/texts/format'
import { isGoodsGrade, levellingRow, type FigureOrderRow } from './figures'
import { productLines } from './product-lines'

// The orders and returns behind a figure.

export type FigureOrder = {
  /** The number of a return begins with "T". */
  ordNo?: string
  orderNo?: string
  date?: string
  /** The day of shipment. Barrels are counted on this day. */
  shipmentTime?: string
  qty?: number
  empId?: number | string
} & Partial<Record<string, Amount>>

export const figureOrderNumber = ({ ordNo, orderNo }: FigureOrder) => ordNo || orderNo || ''

export const ordersAtATime = 5

export const productLineCode = (row: string) => (row === levellingRow ? 'ZPCL' : row)

export const orderColumnHeads = (row: string, word: string) => [
  '订单/退单日期',
  '订单/退单号',
  isGoodsGrade(row) ? '销售桶数' : word,
]

/** Returns the text for a figure without orders. Names the month if the user has chosen a whole month. */
export const noOrdersInMonthText = ({ year, month }: { year?: number; month?: number }) =>
  `${year ? `${year}年${month}月，` : ''}没有相关订单数据，请更换日期查询！`

/** Returns an order for the list below a row: the date, the number, and what the order adds to the row's figure. */
export function salesOrderRow(order: FigureOrder, row: string, open: FigureOrderRow['open']): FigureOrderRow {
  const { date, shipmentTime, qty } = order
  const ordNo = order.ordNo || '-'
  const amount = productLines.find(({ code }) => code === productLineCode(row))?.order ?? ''
  return {
    cells: [
      String(shipmentTime || date || '-').slice(0, 10),
      ordNo.length > 8 ? `${ordNo.slice(0, 4)}***${ordNo.slice(-5)}` : ordNo,
      isGoodsGrade(row) ? String(qty || 0) : yuan(order[amount]),
    ],
    isReturn: ordNo.startsWith('T'),
    open,
  }
}
