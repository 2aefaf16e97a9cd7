import type { Ref } from 'vue'
import { inYuan, minus, roundTo, sum, times, yuan, type Amount } from '@/core/texts/format'
import type { Opener } from '@/platform/use-view'
import type { FigureFilters } from './filters'

// Tables of sales figures, with a row for each product line or grade. A row can show the orders behind its figures.

/** The figures in an answer, by field. A missing figure counts as 0. */
export type SalesFigures = Partial<Record<string, Amount>>

/** What a tab with sales figures asks the server for, and what the tab shows. */
export interface SalesModel<Answer = SalesFigures> {
  filters?: FigureFilters
  /** Returns the user's choices as fields of a request. SalesTab.vue adds the period. */
  fields: () => object
  /** Counts the user's choices. Each choice loads the figures again, even if the fields stay the same. */
  round?: Ref<number>
  /** Called when the user opens the tab or pulls it down. */
  enter?: () => void
  /** Returns a promise if `enter` chooses filters for the user. The figures are loaded only after this choice. */
  entered?: () => Promise<unknown> | undefined
  figures: (fields: object) => Promise<Answer>
  /** Loads the figures by grade, if the server sends them in a separate answer. */
  barrels?: (fields: object) => Promise<Answer>
  /** Uses other parts of the answer, such as values for the filters. */
  take?: (answer: Answer) => void
  sections: SalesSection<Answer>[]
  /** The codes of the rows that the headline adds up. */
  ticked: Ref<string[]>
  orders: FigureOrders
}

/** A table with a headline. */
export interface SalesSection<Answer = SalesFigures> {
  title: string
  /** `barrels`: the table shows the figures by grade, which the server sends in a separate answer. */
  of?: 'barrels'
  /** The figures in the headline. `unknown` is shown until they are loaded. */
  totals: {
    label: string
    unknown: string
    text: (figures: Answer, ticked: string[]) => string
    /** Shown after the highlighted figure, as plain text. */
    aside?: (figures: Answer) => string
  }[]
  note?: string
  /** The headings of the columns. The first one belongs to the titles of the rows. */
  heads: string[]
  /** The rows, or a function if the rows depend on the figures. */
  rows: FigureRow<Answer>[] | ((figures: Answer) => FigureRow<Answer>[])
  /** The user ticks the rows that the headline adds up. With `all`, the user can also tick all rows with one tap. */
  canTick?: boolean | 'all'
  /** A tap on a row shows the orders behind its figures. */
  hasOrders?: boolean
}

export interface FigureRow<Answer = SalesFigures> {
  code: string
  title: string
  cells: (figures: Answer) => string[]
}

/** How the orders behind a row are loaded and shown. */
export interface FigureOrders {
  heads: (row: string) => string[]
  ask: (fields: object, row: string, page: number) => Promise<FigureOrderRow[]>
  /**
   * The number of orders in a full page. After a full page, another one may follow. Without this number, all orders
   * come at once.
   */
  size?: number
  /** Returns the text for a row without orders. */
  none: (fields: object) => string
}

export interface FigureOrderRow {
  cells: string[]
  isReturn?: boolean
  /** Missing if the order can't be opened. */
  open?: (view: Opener) => unknown
}

/** A product line, with the names of its fields in the figures and in each order. */
export interface SalesProductLine {
  code: string
  title: string
  target: string
  amount: string
  order: string
  /** The product line has no sales target, so the table always shows a rate of 0%. */
  noRate?: boolean
  /** The field with the part of the amount that goes to workers. */
  workers?: string
}

/**
 * Returns the amount that a row shows. If the sales are used to assess staff, the workers' part is subtracted from this
 * amount, but not from totals and rates.
 */
function rowAmount(
  figures: SalesFigures,
  { amount, workers = '' }: { amount: string; workers?: string },
  isAssessment: boolean,
) {
  const share = isAssessment && Number(figures[workers])
  return share ? roundTo(minus(figures[amount], share)) : figures[amount]
}

export const percentText = (percent: number) => `${roundTo(percent).toFixed(2)}%`

function achievementRate({ target, amount, noRate }: SalesProductLine, figures: SalesFigures) {
  const aim = Number(figures[target] ?? 0)
  return aim && !noRate ? percentText(times(figures[amount], 100) / aim) : '0%'
}

/**
 * Returns the figure for a headline: the total sales of the ticked product lines. `word` is the name of these sales,
 * such as "财务销量".
 */
export const tickedProductLinesHeadline = (
  lines: Pick<SalesProductLine, 'code' | 'amount'>[],
  word: string,
): SalesSection['totals'][number] => ({
  label: `合计${word}`,
  unknown: '-元',
  text: (figures, ticked) => {
    const counted = lines.filter(({ code }) => ticked.includes(code))
    return inYuan(roundTo(sum(counted.map(({ amount }) => figures[amount]))))
  },
})

/** Returns the table with the sales of each product line. */
export const salesByProductLineSection = (
  lines: SalesProductLine[],
  word: string,
  note: string,
  isAssessment = false,
): SalesSection => ({
  title: '销售概况',
  totals: [tickedProductLinesHeadline(lines, word)],
  note,
  heads: ['产品名称', '目标销量', word, '达成率'],
  rows: lines.map(line => ({
    code: line.code,
    title: line.title,
    cells: figures => [
      yuan(roundTo(figures[line.target])),
      yuan(roundTo(rowAmount(figures, line, isAssessment))),
      achievementRate(line, figures),
    ],
  })),
  canTick: true,
  hasOrders: true,
})

const grades = {
  1: {
    title: '中端',
    target: 'middleTargetQty',
    barrels: 'middleFinishQty',
    amount: 'zdBarrelsSales',
    workers: 'zdPrimaryTessaryMoney',
    rate: 'middleFinishChance',
  },
  2: {
    title: '高端',
    target: 'targetQty',
    barrels: 'finishQty',
    amount: 'gdBarrelsSales',
    workers: 'gdPrimaryTessaryMoney',
    rate: 'finishChance',
  },
}

export const isGoodsGrade = (code: string) => code in grades

export const salesByGradeSection = (word: string, isAssessment = false): SalesSection => ({
  title: 'Harlund产品中高端销售数据',
  of: 'barrels',
  totals: [
    {
      label: `合计${word}`,
      unknown: '¥-',
      text: figures => yuan(sum(Object.values(grades).map(({ amount }) => figures[amount]))),
    },
  ],
  note: '(仅统计Harlund涂料和Westvale数据，不含效果单主材桶数，部份档次未确认，若有问题，请随时来电询问)。',
  heads: ['类型', '目标桶数', '销售桶数', word, '达成率'],
  rows: Object.entries(grades).map(([code, { title, ...fields }]) => ({
    code,
    title,
    cells: figures => [
      String(figures[fields.target] ?? 0),
      String(figures[fields.barrels] ?? 0),
      yuan(rowAmount(figures, fields, isAssessment)),
      percentText(times(figures[fields.rate], 100)),
    ],
  })),
  hasOrders: true,
})

/**
 * The code of the row in the table for levelling compound. The compound also has a row among the product lines, with
 * another code.
 */
export const levellingRow = 'ZPCL-TS'

export const levellingSalesSection = (word: string): SalesSection => ({
  title: '找平产品销售数据',
  totals: [{ label: `合计${word}`, unknown: '-元', text: ({ zpFinishSales }) => yuan(zpFinishSales) }],
  note: '(仅统计找平数据，若有问题，请随时来电询问)。',
  heads: ['产品名称', '销售袋数', word],
  rows: [
    {
      code: levellingRow,
      title: 'Harlund漆-找平',
      cells: ({ zpQty = 0, zpFinishSales }) => [String(zpQty), yuan(zpFinishSales)],
    },
  ],
  hasOrders: true,
})
