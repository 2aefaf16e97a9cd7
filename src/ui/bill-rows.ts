import { isNonNumeric, minus, sum, yuan, type Amount } from '@/core/texts/format'

/** A row of a bill, as `BillRows.vue` shows it: a price or a deduction. */
export interface BillRow {
  label: string
  /** Negative for a deduction. */
  amount: number
  /** Shown in place of an amount that is unknown or can't be read. */
  unknown?: string
  /** Shown in small type under the label. */
  note?: string
  /** The rows that make up the amount. A tap on "明细" shows them. */
  parts?: BillRow[]
  isTotal?: boolean
}

/** Returns a row of a bill. An amount that can't be read, such as "700元", is shown as the server sent it. */
export const billRow = (label: string, amount: Amount, more?: Partial<BillRow>): BillRow => ({
  label,
  amount: sum([amount]),
  ...(isNonNumeric(amount) && { unknown: yuan(amount) }),
  ...more,
})
/** Returns a row whose amount is subtracted from the bill. */
export const deductionRow = (label: string, amount: Amount) =>
  billRow(label, minus(0, amount), isNonNumeric(amount) ? { unknown: `-${yuan(amount)}` } : {})
/** Returns a list with the row, or an empty list if its amount is 0. A row whose amount is unknown stays. */
export const rowUnlessZero = <Row extends BillRow>(one: Row) => (one.amount || one.unknown ? [one] : [])
