import type { Ref } from 'vue'
import { inYuan, minus, roundTo, sum, times, yuan, type Amount } from '@/core/texts/format'
import type { Opener } from '@/platform/use-view'
import type { Filters } from './filters'

// Figures in tables, a row for each product line or grade, and the orders behind them.

/** An answer with figures; one that is missing counts as 0. */
export type Figures = Partial<Record<string, Amount>>

/** What a tab with sales asks for, and shows. */
export interface Sales<Answer = Figures> {
  filters?: Filters
  /** What the choices come to in requests; SalesTab.vue adds the period. */
  fields: () => object
  /** Grows with each choice that asks for the figures anew, even if it changes none of the fields. */
  round?: Ref<number>
  /** Whenever the user comes to the tab, or pulls it down, this is found out first: the figures wait for it. */
  enter?: () => void
  entered?: () => Promise<unknown> | undefined
  figures: (fields: object) => Promise<Answer>
  /** Where grades come in an answer of their own. */
  barrels?: (fields: object) => Promise<Answer>
  /** What else the figures bring, such as the values of filters. */
  take?: (answer: Answer) => void
  sections: Section<Answer>[]
  /** The rows that the headline adds up. */
  ticked: Ref<string[]>
  orders: Orders
}

/** A table under its headline. */
export interface Section<Answer = Figures> {
  title: string
  /** Which of a tab's two answers its figures come in. */
  of?: 'barrels'
  /** What the headline tells: a figure each, and how it reads before it is known. */
  totals: {
    label: string
    unknown: string
    text: (figures: Answer, ticked: string[]) => string
    /** What else belongs to it, less prominent. */
    aside?: (figures: Answer) => string
  }[]
  note?: string
  /** What the columns are called; the first is that of the rows' titles. */
  heads: string[]
  /** Some come only with the figures. */
  rows: FigureRow<Answer>[] | ((figures: Answer) => FigureRow<Answer>[])
  /** The user ticks the rows that the headline adds up; somewhere all at once, too. */
  canTick?: boolean | 'all'
  /** A row opens into its orders. */
  hasOrders?: boolean
}

export interface FigureRow<Answer = Figures> {
  code: string
  title: string
  cells: (figures: Answer) => string[]
}

/** How the orders behind a row are asked for and shown. */
export interface Orders {
  /** What the columns are called. */
  heads: (row: string) => string[]
  ask: (fields: object, row: string, page: number) => Promise<OrderLine[]>
  /** How many a full page has, after which another may follow. Without it all come at once. */
  size?: number
  /** Said of a row without orders. */
  none: (fields: object) => string
}

export interface OrderLine {
  cells: string[]
  isReturn?: boolean
  /** Some lead no further. */
  open?: (view: Opener) => unknown
}

/** A product line, by the fields that tell of it: in the figures, and in each of its orders. */
export interface ProductLine {
  code: string
  title: string
  target: string
  amount: string
  order: string
  /** It is sold without a target. */
  noRate?: boolean
  /** What of the amount goes to workers. */
  workers?: string
}

/** Assessments take off what goes to workers: only in the rows, neither in totals nor in rates. */
function rowAmount(
  figures: Figures,
  { amount, workers = '' }: { amount: string; workers?: string },
  isAssessment: boolean,
) {
  const share = isAssessment && Number(figures[workers])
  return share ? roundTo(minus(figures[amount], share)) : figures[amount]
}

export const percent = (value: number) => `${roundTo(value).toFixed(2)}%`

function rateOf({ target, amount, noRate }: ProductLine, figures: Figures) {
  const aim = Number(figures[target] ?? 0)
  return aim && !noRate ? percent(times(figures[amount], 100) / aim) : '0%'
}

/** What was sold of the lines that are ticked. `word` is what the sales are called. */
export const tickedTotal = (
  lines: Pick<ProductLine, 'code' | 'amount'>[],
  word: string,
): Section['totals'][number] => ({
  label: `合计${word}`,
  unknown: '-元',
  text: (figures, ticked) => {
    const counted = lines.filter(({ code }) => ticked.includes(code))
    return inYuan(roundTo(sum(counted.map(({ amount }) => figures[amount]))))
  },
})

/** What was sold of each product line, and of those ticked together. */
export const overview = (
  lines: ProductLine[],
  word: string,
  note: string,
  isAssessment = false,
): Section => ({
  title: '销售概况',
  totals: [tickedTotal(lines, word)],
  note,
  heads: ['产品名称', '目标销量', word, '达成率'],
  rows: lines.map(line => ({
    code: line.code,
    title: line.title,
    cells: figures => [
      yuan(roundTo(figures[line.target])),
      yuan(roundTo(rowAmount(figures, line, isAssessment))),
      rateOf(line, figures),
    ],
  })),
  canTick: true,
  hasOrders: true,
})

/** Grades by their code. */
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

export const isGrade = (code: string) => code in grades

export const barrels = (word: string, isAssessment = false): Section => ({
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
      percent(times(figures[fields.rate], 100)),
    ],
  })),
  hasOrders: true,
})

/** Levelling compound has a row among the product lines, and a table of its own. */
export const levellingRow = 'ZPCL-TS'

export const levelling = (word: string): Section => ({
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
