import { numberWithCommas, sum, yuan, type Amount } from '@/core/texts/format'

export interface SalesTotals {
  sales?: Amount
  highNumber?: Amount
  highSales?: Amount
  shoppingNumber?: Amount
  returnNumber?: Amount
}

const figures = [
  { label: '销量', field: 'sales', isMoney: true },
  { label: '高端数量', field: 'highNumber' },
  { label: '高端销量', field: 'highSales', isMoney: true },
  { label: '购买次数', field: 'shoppingNumber' },
  { label: '退货次数', field: 'returnNumber' },
] as const satisfies { label: string; field: keyof SalesTotals; isMoney?: boolean }[]

/** Returns whether the server counts sales of high-end goods. If it doesn't, the field is missing or `null`. */
export const hasHighEndSalesFigure = ({ highSales }: SalesTotals) => highSales != null

/**
 * Returns each sales figure of a member: the total, the part of the member's own orders, and the part of customers whom
 * the member has brought.
 */
export const memberSalesFigures = (own: SalesTotals, brought: SalesTotals) =>
  figures
    .filter(({ field }) => field !== 'highSales' || [own, brought].some(hasHighEndSalesFigure))
    .map(({ label, field, ...figure }) => {
      const show = (value: Amount) => ('isMoney' in figure ? yuan(value) : numberWithCommas(value))
      return {
        field,
        label,
        total: show(sum([own[field], brought[field]])),
        own: show(own[field]),
        brought: show(brought[field]),
      }
    })

export interface SalesQuestion {
  doType: 'showCustomerSales'
  title?: string
  salesCustomerData?: SalesTotals
  /** The orders of customers whom the member has brought. */
  salesDesignerData?: SalesTotals
}
