import { amountWithoutCommas, sum, times, type Amount } from '@/core/texts/format'
import { isSoldForMoney, type PricedLine } from './priced-order'

/** In percent. */
export const highestTaxRate = 13

export interface InvoiceLine extends PricedLine {
  invoiceStatus?: boolean
  /** The tax rate in percent. */
  invoice?: string
  /** The price with tax. Empty if there is no tax. */
  markPrice2?: string
  vipPrice2?: string
  retailPrice2?: string
}

/** Returns the order's lines for choosing which goods are invoiced. Keeps the user's earlier choices. */
export const invoiceLines = (lines: PricedLine[], earlier: InvoiceLine[] = []) =>
  lines.map((line): InvoiceLine => {
    if (!isSoldForMoney(line)) return line
    const chosen = earlier.find(({ id, invoiceStatus }) => id === line.id && invoiceStatus)
    return { ...line, invoiceStatus: Boolean(chosen), invoice: chosen?.invoice ?? '' }
  })

/** Adds the prices with tax to a line. A line without an invoice has no tax. */
export function withInvoiceTax(line: InvoiceLine): InvoiceLine {
  if (!isSoldForMoney(line)) return line
  const rate = line.invoiceStatus ? (line.invoice ?? '') : ''
  const withTax = (price: Amount) => rate && amountWithoutCommas(times(price, times(sum([100, rate]), 0.01)))
  return {
    ...line,
    invoice: String(Number(rate) || 0),
    markPrice2: withTax(line.markPrice),
    vipPrice2: withTax(line.vipPrice),
    retailPrice2: withTax(line.retailPrice),
  }
}

export const invoiceTax = (lines: InvoiceLine[]) =>
  sum(
    lines
      .filter(line => isSoldForMoney(line) && line.invoiceStatus)
      .map(({ invoice, markPrice, goodsQty }) => times(times(invoice, 0.01), times(markPrice, goodsQty))),
  )
