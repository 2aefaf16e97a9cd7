import { numberText, sum, yuan, type Amount } from '@/core/texts/format'

/** What one group of orders came to in a period. */
export interface Sales {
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
] as const satisfies { label: string; field: keyof Sales; isMoney?: boolean }[]

/** Where the server doesn't count them, it leaves them out, or sends nothing in their place. */
export const hasHighSales = ({ highSales }: Sales) => highSales != null

/** Each figure of a member: in all, of his own orders, of the customers whom he brought. */
export const salesFigures = (own: Sales, brought: Sales) =>
  figures
    .filter(({ field }) => field !== 'highSales' || [own, brought].some(hasHighSales))
    .map(({ label, field, ...figure }) => {
      const show = (value: Amount) => ('isMoney' in figure ? yuan(value) : numberText(value))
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
  salesCustomerData?: Sales
  /** Of the customers whom he brought. */
  salesDesignerData?: Sales
}
