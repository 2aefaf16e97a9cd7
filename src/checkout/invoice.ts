import { sentMoney, sum, times, type Amount } from '@/core/texts/format'
import { isSold, type PricedLine } from './priced-order'

/** In percent. */
export const highestRate = 13

/** A line of an order, and whether and how it is invoiced. */
export interface InvoiceLine extends PricedLine {
  invoiceStatus?: boolean
  /** The tax rate in percent. */
  invoice?: string
  /** The prices with the tax; empty when there is none. */
  markPrice2?: string
  vipPrice2?: string
  retailPrice2?: string
}

/** The lines of an order, invoiced as the user chose before. */
export const invoiceLines = (lines: PricedLine[], earlier: InvoiceLine[] = []) =>
  lines.map((line): InvoiceLine => {
    if (!isSold(line)) return line
    const chosen = earlier.find(({ id, invoiceStatus }) => id === line.id && invoiceStatus)
    return { ...line, invoiceStatus: Boolean(chosen), invoice: chosen?.invoice ?? '' }
  })

/** A line as the order takes it over: with its tax, and without any when it is not invoiced. */
export function taxed(line: InvoiceLine): InvoiceLine {
  if (!isSold(line)) return line
  const rate = line.invoiceStatus ? (line.invoice ?? '') : ''
  const withTax = (price: Amount) => rate && sentMoney(times(price, times(sum([100, rate]), 0.01)))
  return {
    ...line,
    invoice: String(Number(rate) || 0),
    markPrice2: withTax(line.markPrice),
    vipPrice2: withTax(line.vipPrice),
    retailPrice2: withTax(line.retailPrice),
  }
}

/** What the invoice adds to the price of the lines chosen for it. */
export const taxOf = (lines: InvoiceLine[]) =>
  sum(
    lines
      .filter(line => isSold(line) && line.invoiceStatus)
      .map(({ invoice, markPrice, goodsQty }) => times(times(invoice, 0.01), times(markPrice, goodsQty))),
  )
