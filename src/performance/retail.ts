/*
 * Connects the filters, the requests and the tables for sales of stores into one `SalesModel`. The
 * model turns the chosen values into request fields, loads sales and barrels separately, and hands
 * the offered values in an answer back to the filters. Orders are asked for by row and page, and
 * limited by the viewer's role if the row is a grade. `loadRetailFigures` also serves the count of
 * members.
 */
import { ref } from 'vue'
import { moneyText, numberWithCommas, roundTo, sum, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { me, type User } from '@/core/user'
import { openOrderOrReturn } from '@/orders/open'
import { toast } from '@/platform/dialogs'
import type { Opener } from '@/platform/use-view'
import {
  salesByGradeSection,
  isGoodsGrade,
  levellingSalesSection,
  salesByProductLineSection,
  type SalesFigures,
  type SalesProductLine,
  type SalesModel,
  type SalesSection,
} from './figures'
import { chosenFilterFields, type FigureFilters } from './filters'
import {
  productLineCode,
  noOrdersInMonthText,
  figureOrderNumber,
  orderColumnHeads,
  salesOrderRow,
  ordersAtATime,
  type FigureOrder,
} from './orders'
import { productLines } from './product-lines'
import { isStoreHead } from './retail-filters'

// Loads the sales of stores to their customers, and the orders behind them.

interface RetailSalesSettings {
  /** `old` counts sales as finance does. `new` counts them as sellers are assessed. */
  version?: 'old' | 'new'
  lines?: SalesProductLine[]
  /** Shows a separate table for levelling compound. */
  hasLevelling?: boolean
}

const word = '财务销量'

export function useRetailSales(
  filters: FigureFilters,
  viewer: User | undefined,
  { version, lines = productLines, hasLevelling = true }: RetailSalesSettings,
): SalesModel {
  const isAssessment = version === 'new'

  async function askOrders(fields: object, row: string, page: number) {
    const asked = isGoodsGrade(row)
      ? { flag: 'TS', gradeType: row, ...barrelScope() }
      : { flag: 'XL', XLProductType: productLineCode(row) }
    // Later fields win: the scope for barrels must come after `fields`, or an empty `empId` from
    // the filters would replace the seller's own.
    const all = { ...sender(), ...fields, ...asked, page, size: ordersAtATime }
    // An answer without a list counts as a page without orders.
    const list = (await post<FigureOrder[] | undefined>('/app/statistics/personal/XLDetail', all)) ?? []
    return list.map(order => salesOrderRow(order, row, view => open(view, order)))
  }

  /** The head of a store sees the barrels of the whole store, a seller only his own. */
  function barrelScope() {
    // The row of stores is hidden from heads, but `take` fills it all the same, so their store can
    // be read here. Before the first answer the id is empty.
    if (isStoreHead(viewer)) return { storeId: filters.offered.storeId![0]?.id ?? '' }
    // For other roles nothing is added, so the chosen filters alone limit the barrels.
    return viewer?.sellerType === 'SELLER' ? { empId: me().userId } : {}
  }

  function open(view: Opener, order: FigureOrder) {
    // Ids come as numbers or texts, so both are compared as text. An order without `empId` counts
    // as someone else's.
    const isOthers = String(order.empId) !== String(me().userId)
    if (isOthers && isStoreHead(viewer)) toast('店长不能查看他人订单详情!')
    else openOrderOrReturn(view, figureOrderNumber(order), { isButton: 'no' })
  }

  return {
    filters,
    round: filters.round,
    // Read anew for each request, so the fields follow the current choices.
    fields: () => ({ ...chosenFilterFields(filters.chosen), meberType: '', dzUserId: '', version }),
    figures: fields => loadRetailFigures('XL', fields),
    barrels: fields => loadRetailFigures('TS', fields),
    take: filters.take,
    sections: [
      salesByProductLineSection(
        lines,
        word,
        '（1、不含加盟批发销量及运费；2、直营效果销量未扣除设计师返佣金额。)。',
        isAssessment,
      ),
      salesByGradeSection(word, isAssessment),
      ...(hasLevelling ? [levellingSalesSection(word)] : []),
      effects,
    ],
    ticked: ref(['TL']),
    orders: {
      heads: row => orderColumnHeads(row, word),
      ask: askOrders,
      size: ordersAtATime,
      none: noOrdersInMonthText,
    },
  }
}

/** Loads figures of stores: sales (`XL`), barrels by grade (`TS`) or the number of members (`HYS`). */
export async function loadRetailFigures<Answer extends object = SalesFigures>(
  flag: 'XL' | 'TS' | 'HYS',
  fields: object,
) {
  // `flag` comes last, so no field can change which figures are loaded.
  const answer = await post<Answer | undefined>('/app/statistics/personal/new', {
    ...sender(),
    ...fields,
    flag,
  })
  // An empty answer becomes a failure. Otherwise it would look like figures of 0.
  if (!answer) throw new Refusal({ code: 0 })
  return answer
}

/**
 * Asks `me()` at each request, so a changed user isn't missed.
 */
function sender() {
  const { userId: sellerId, identityType } = me()
  return { sellerId, identityType }
}

// Finished walls (效果), counted in orders and square metres

const works = [
  { code: 'MV', title: '效果-Morvane艺术漆', orders: 'mvOrderNum', area: 'mvQty' },
  { code: 'QDRXG', title: '效果-公装艺术漆', orders: 'qdrxgOrderNum', area: 'qdrxgQty' },
  { code: 'WV', title: '效果-Westvale', orders: 'wvOrderNum', area: 'wvQty' },
  { code: 'SN', title: '效果-主题墙绘', orders: 'snOrderNum', area: 'snQty' },
  { code: 'YJ', title: '效果-原浆', orders: 'yjOrderNum', area: 'yjQty' },
]

/**
 * Cuts off decimals and counts a missing value as 0: '9' gives 9, and 2.7 gives 2.
 */
const whole = (value: Amount) => Math.trunc(Number(value ?? 0))
const areaText = (value: Amount) => moneyText(roundTo(value))

/**
 * The total of orders comes from `allOrderNum` if the answer has this field, even if it is null,
 * which gives 0. Only without the field are the orders of the lines added up.
 */
const effects: SalesSection = {
  title: '效果产品销售数据',
  totals: [
    {
      label: '实际订单数量',
      unknown: '-',
      // An order can be for several product lines, so the sum can be larger than `allOrderNum`.
      text: figures =>
        numberWithCommas(
          'allOrderNum' in figures
            ? whole(figures.allOrderNum)
            : sum(works.map(({ orders }) => whole(figures[orders]))),
        ),
    },
    {
      label: '面积平数',
      unknown: '-M²',
      // Adds the raw areas and rounds once: 12.3456 and 7.5 give 19.85.
      text: figures => `${areaText(sum(works.map(({ area }) => figures[area])))}M²`,
      aside: () => '。',
    },
  ],
  note: '（面积平数不含补单面积。若有问题，请随时来电询问）',
  heads: ['产品名称', '产品线订单数', '面积平数(M²)'],
  rows: works.map(({ code, title, orders, area }) => ({
    code: `${code}-area`,
    title,
    // Each cell is worked out from its own fields, so a line missing from the answer shows 0
    // orders.
    cells: figures => [numberWithCommas(whole(figures[orders])), areaText(figures[area])],
  })),
}
