import { sum } from '../company/catalogue'
import { targetFor, inPeriod, type Period, type SalesLine, type Sold } from './sales'

// The fields of the sales figures, and how these figures are added up.

/** The fields of a product line: its target, its amount, and its amount in an order. */
export const lineFields: Record<SalesLine, [target: string, amount: string, ordered: string]> = {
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

/** Selects goods by product lines, by grade, or by both. */
export interface SalesSelection {
  lines?: SalesLine[]
  grade?: string
}

export const matchingParts = ({ parts }: Sold, { lines, grade }: SalesSelection) =>
  parts.filter(part => (!lines || lines.includes(part.line)) && (!grade || part.grade === grade))
export const soldAmount = (sales: Sold[], wanted: SalesSelection) =>
  sum(sales.flatMap(sale => matchingParts(sale, wanted).map(({ amount }) => amount)))
export const soldQuantity = (sales: Sold[], wanted: SalesSelection) =>
  sum(sales.flatMap(sale => matchingParts(sale, wanted).map(({ qty }) => qty)))

/**
 * Returns the targets and the sales of product lines. Some reports show one line under the name of another: `rows`
 * names the line to count for each line that is shown.
 */
export const salesFigures = (sales: Sold[], period: Period, rows: Partial<Record<SalesLine, SalesLine>>) => {
  const sold = inPeriod(sales, period)
  return {
    ...Object.fromEntries(
      Object.entries(rows).flatMap(([row, line]) => {
        const [target, amount] = lineFields[row as SalesLine]
        const wanted = { lines: [line] }
        return [
          [target, targetFor(sales, period, some => soldAmount(some, wanted))],
          [amount, soldAmount(sold, wanted)],
        ]
      }),
    ),
    zpQty: soldQuantity(sold, { lines: ['ZPCL'] }),
  }
}

export function barrelFigures(sales: Sold[], period: Period) {
  const sold = inPeriod(sales, period)
  return Object.fromEntries(
    Object.entries(gradeFields).flatMap(([grade, [target, finished, amount, rate]]) => {
      const expected = targetFor(sales, period, some => soldQuantity(some, { grade }))
      const qty = soldQuantity(sold, { grade })
      return [
        [target, expected],
        [finished, qty],
        [amount, soldAmount(sold, { grade })],
        [rate, expected ? qty / expected : 0],
      ]
    }),
  )
}
