import { sum } from '../company/catalogue'
import { targetFor, within, type Period, type ProductLine, type Sold } from './sales'

// How the figures are called, and how they are added up.

/** The fields of a product line: its target, its amount, and its amount in an order. */
export const lineFields: Record<ProductLine, [target: string, amount: string, ordered: string]> = {
  TL: ['targetSales', 'finishSales', 'price'],
  MVTL: ['mvtltargetSales', 'mvtlfinancialSales', 'mvtlfPrice'],
  WVTL: ['wvtltargetSales', 'wvtlfinancialSales', 'wvtlfPrice'],
  ZPCL: ['zpTargetSales', 'zpFinishSales', 'zpPrice'],
  MV: ['mvTargetSales', 'mvFinishSales', 'mvPrice'],
  QDRXG: ['qdrxgTargetSales', 'qdrxgFinishSales', 'qdrxgPrice'],
  WV: ['wvTargetSales', 'wvFinishSales', 'wvPrice'],
  SN: ['snTargetSales', 'snFinishSales', 'snPrice'],
  YJ: ['yjTargetSales', 'yjFinishSales', 'yjPrice'],
  QDR: ['qdrTargetSales', 'qdrFinishSales', 'qdrPrice'],
  TSF: ['tsfTargetSales', 'tsfFinishSales', 'tsfPrice'],
  FWF: ['fwfTargetSales', 'fwfFinishSales', 'fwfPrice'],
}

const gradeFields = {
  1: ['middleTargetQty', 'middleFinishQty', 'zdBarrelsSales', 'middleFinishChance'],
  2: ['targetQty', 'finishQty', 'gdBarrelsSales', 'finishChance'],
} as const

/** Goods of some product lines, of a grade, or both. */
export interface Wanted {
  lines?: ProductLine[]
  grade?: string
}

export const partsOf = ({ parts }: Sold, { lines, grade }: Wanted) =>
  parts.filter(part => (!lines || lines.includes(part.line)) && (!grade || part.grade === grade))
export const amountOf = (sales: Sold[], wanted: Wanted) =>
  sum(sales.flatMap(sale => partsOf(sale, wanted).map(({ amount }) => amount)))
export const quantityOf = (sales: Sold[], wanted: Wanted) =>
  sum(sales.flatMap(sale => partsOf(sale, wanted).map(({ qty }) => qty)))

/** What was sold of product lines. Some reports call a line by the name of another. */
export const salesFigures = (
  sales: Sold[],
  period: Period,
  rows: Partial<Record<ProductLine, ProductLine>>,
) => {
  const sold = within(sales, period)
  return {
    ...Object.fromEntries(
      Object.entries(rows).flatMap(([row, line]) => {
        const [target, amount] = lineFields[row as ProductLine]
        const wanted = { lines: [line] }
        return [
          [target, targetFor(sales, period, some => amountOf(some, wanted))],
          [amount, amountOf(sold, wanted)],
        ]
      }),
    ),
    zpQty: quantityOf(sold, { lines: ['ZPCL'] }),
  }
}

export function barrelFigures(sales: Sold[], period: Period) {
  const sold = within(sales, period)
  return Object.fromEntries(
    Object.entries(gradeFields).flatMap(([grade, [target, finished, amount, rate]]) => {
      const expected = targetFor(sales, period, some => quantityOf(some, { grade }))
      const qty = quantityOf(sold, { grade })
      return [
        [target, expected],
        [finished, qty],
        [amount, amountOf(sold, { grade })],
        [rate, expected ? qty / expected : 0],
      ]
    }),
  )
}
