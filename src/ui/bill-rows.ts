import { isText, minus, sum, yuan, type Amount } from '@/core/texts/format'

/** What something costs, or is taken off, as `BillRows.vue` shows it. */
export interface BillRow {
  label: string
  /** Below 0 when it is taken off. */
  amount: number
  /** What stands for an amount that can't be told yet, or could not be loaded. */
  unknown?: string
  /** In small type under the label. */
  note?: string
  /** What it consists of. */
  parts?: BillRow[]
  isTotal?: boolean
}

export const row = (label: string, amount: Amount, more?: Partial<BillRow>): BillRow => ({
  label,
  amount: sum([amount]),
  ...(isText(amount) && { unknown: yuan(amount) }),
  ...more,
})
export const takenOff = (label: string, amount: Amount) =>
  row(label, minus(0, amount), isText(amount) ? { unknown: `-${yuan(amount)}` } : {})
/** Only when there is something to tell. */
export const some = <Row extends BillRow>(one: Row) => (one.amount || one.unknown ? [one] : [])
