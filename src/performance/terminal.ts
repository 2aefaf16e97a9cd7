import { ref } from 'vue'
import { withNumbers } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { moneyText, sum, yuan, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { isAtWestvaleStore, userHas } from '@/core/rules'
import { me, type User } from '@/core/user'
import { openOrderDetail, openReturnDetail } from '@/orders/open'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import type { Opener } from '@/platform/use-view'
import {
  tickedProductLinesHeadline,
  type SalesFigures,
  type FigureOrderRow,
  type SalesModel,
  type SalesSection,
} from './figures'
import { joinIds } from './filters'
import { useSalesSourceFilters, type SalesSource } from './terminal-filters'

// Loads the sales of stores to customers (终端销量) or the sales of the company (考核销量), and the orders behind them.

const ordersAtATime = 10

export function useSalesBySource(
  source: SalesSource,
  viewer: User | undefined,
): SalesModel & { reset: () => void } {
  const filters = useSalesSourceFilters(source, viewer)
  const path = `/app/new/sales/get/${source}Sales`
  const isTerminal = source === 'terminal'
  const salesType = () => filters.chosen.salesType![0]!

  let newest: object | undefined
  async function askFigures(fields: object) {
    newest = fields
    await findValues(fields)
    const figures = await post<SalesFigures | undefined>(`${path}/data`, all(fields))
    if (isTerminal && isDirectStoreStaff())
      throw new Refusal({ code: 0, message: '非常抱歉,您没有权限查看此数据！' })
    if (!figures) throw new Refusal({ code: 0 })
    return figures
  }

  /**
   * Loads the values for the filters. This must come before the request for the figures, which contains the values that
   * are fixed by the user's role.
   */
  async function findValues(fields: object) {
    const customerType = isTerminal ? { customerType: undefined } : {}
    const offers = await post<object | undefined>(`${path}/condition`, {
      ...all(fields),
      ...customerType,
    }).catch((failure: unknown) => {
      if (failure instanceof Refusal && !failure.message) return undefined
      throw failure
    })
    if (fields !== newest) throw new ActionEnded()
    if (!offers) throw new Refusal({ code: 0, message: '获取业绩筛选条件失败，请下拉刷新重试！' })
    filters.take(offers)
  }

  const all = (fields: object) => ({ ...me(), ...fields, ...filters.givenFields() })

  async function askOrders(fields: object, row: string, page: number) {
    const sellers = isTerminal ? {} : { empId: undefined, empIds: joinIds(filters.chosen.empId!) }
    const wanted = isGrade(row) ? { findType: 'TS', goodsGrade: row } : { findType: 'XL', goodsType: row }
    const asked = { ...all(fields), ...sellers, ...wanted, page, size: ordersAtATime }
    const sent = await post<SalesSourceOrder[] | undefined>(`${path}OrderList/data`, asked)
    const orders = withNumbers(sent ?? [], ['orderType'])
    const isRequisition = salesType().id === 'PK_SALES'
    return orders.map(order => orderLine(order, row, view => open(view, order, isRequisition)))
  }

  return {
    filters,
    round: filters.round,
    reset: filters.reset,
    fields: filters.fields,
    figures: askFigures,
    get sections() {
      const word = salesType().name
      const note = isTerminal ? '（不含加盟批发销量及运费）。' : ''
      return [overview(word, note, linesFor(viewer)), barrels(word, viewer?.postType === 'SALES_POST_STORE')]
    },
    ticked: ref(['TL']),
    orders: {
      heads: row => ['会员/装饰公司', '日期', ...(isGrade(row) ? ['销售桶数'] : []), salesType().name],
      ask: askOrders,
      size: ordersAtATime,
      none: noOrdersInPeriodText,
    },
  }
}

/**
 * Returns whether the user works in a direct store, whose staff only see 考核销量. Renewing the login can change this while
 * the page is open.
 */
const isDirectStoreStaff = () =>
  userHas('postType', 'SALES_POST_STORE') &&
  userHas('storeType', 'ZY') &&
  userHas('sellerType', 'SELLER', 'SUPERVISOR', 'MANAGER')

export const noOrdersInPeriodText = ({ startTime, endTime }: { startTime?: string; endTime?: string }) =>
  `${startTime}~${endTime}，没有订单列表数据，请更换日期查询！`

const lines = [
  { code: 'TL', title: 'Harlund漆-涂料', amount: 'tlfinancialSales' },
  { code: 'ZP', title: 'Harlund漆-找平', amount: 'zpFinancialSales' },
  { code: 'MV_MM', title: '主材-艺术漆', amount: 'mvMainMaterialPrice' },
  { code: 'MV_XG', title: '效果-艺术漆', amount: 'mvPrice' },
  { code: 'SN_MM', title: '主材-主题墙绘', amount: 'snMainMaterialPrice' },
  { code: 'SN_XG', title: '效果-主题墙绘', amount: 'snPrice' },
  { code: 'WV_MM', title: '主材-Westvale', amount: 'wvMainMaterialPrice' },
  { code: 'WV_XG', title: '效果-Westvale', amount: 'wvPrice' },
  { code: 'YJ_MM', title: '主材-原浆', amount: 'yjMainMaterialPrice' },
  { code: 'YJ_XG', title: '效果-原浆', amount: 'yjPrice' },
  { code: 'QDR', title: 'Quendry-辅料', amount: 'qdrFinancialSales' },
  { code: 'TSF', title: '调色费', amount: 'tsPrice' },
  { code: 'FWF', title: '服务费', amount: 'fwPrice' },
]

/**
 * Returns the product lines that the user sees. Only a few stores sell Westvale, so the staff of other stores don't see
 * it.
 */
function linesFor(viewer?: User) {
  const isOfStore = ['SUPERVISOR', 'SELLER', 'MANAGER', 'DESIGNER'].includes(viewer?.sellerType ?? '')
  const sellsWestvale = !isOfStore || isAtWestvaleStore()
  return sellsWestvale ? lines : lines.filter(({ code }) => !code.startsWith('WV'))
}

/**
 * Returns the table with the sales of each product line. It shows no targets, because these product lines have none.
 */
const overview = (word: string, note: string, rows: typeof lines): SalesSection => ({
  title: '销售概况',
  // The headline ends with a full stop if no note follows.
  totals: [{ ...tickedProductLinesHeadline(rows, word), aside: () => (note ? '' : '。') }],
  note,
  heads: ['产品名称', '目标销量', word, '达成率'],
  rows: rows.map(({ code, title, amount }) => ({
    code,
    title,
    cells: figures => ['¥-', yuan(figures[amount]), '-%'],
  })),
  canTick: 'all',
  hasOrders: true,
})

const grades = [
  { code: '2', title: '高端', barrels: 'gdQty', materials: 'zcGdQty', amount: 'gdPrice' },
  { code: '1', title: '中端', barrels: 'zdQty', materials: 'zcZdQty', amount: 'zdPrice' },
  { code: '0', title: '低端', barrels: 'ddQty', materials: 'zcDdQty', amount: 'ddPrice' },
  { code: '7', title: '超低端', barrels: 'cddQty', materials: 'zcCddQty', amount: 'cddPrice' },
  { code: '6', title: '未定义', barrels: 'wdyQty', materials: 'zcWdyQty', amount: 'wdyPrice' },
]

const isGrade = (row: string) => grades.some(({ code }) => code === row)

/** Returns the table with the sales by grade. Stores don't see how many of the barrels are main material. */
function barrels(word: string, isForStore: boolean): SalesSection {
  const total = (figures: SalesFigures, field: 'barrels' | 'materials' | 'amount') =>
    moneyText(sum(grades.map(grade => figures[grade[field]])))
  const materials = (figures: SalesFigures) => (isForStore ? '' : `，主材${total(figures, 'materials')}桶`)
  return {
    title: '档次桶数销售概况',
    totals: [
      {
        label: `合计${word}`,
        unknown: '-元',
        text: figures => `${total(figures, 'amount')}元`,
        aside: figures => `（合计销售${total(figures, 'barrels')}桶${materials(figures)}）`,
      },
    ],
    note: isForStore ? '(若有问题，请随时来电询问。)' : '（若有问题，请随时来电询问。主材明细不显示。）',
    heads: ['类型', '销售桶数', ...(isForStore ? [] : ['主材桶数']), word],
    rows: grades.map(({ code, title, amount, ...counts }) => ({
      code,
      title,
      cells: figures => [
        String(figures[counts.barrels] ?? 0),
        ...(isForStore ? [] : [String(figures[counts.materials] ?? 0)]),
        yuan(figures[amount]),
      ],
    })),
    hasOrders: true,
  }
}

// The orders behind a figure

export interface SalesSourceOrder {
  orderNumber?: string
  date?: number | string
  customerName?: string
  price?: Amount
  qty?: number
  /** `-1` means that the order is a return. */
  orderType?: number
  /** Sold by a store (`零售`), sold to a franchise store (`批发`), or used by the company itself (`领用`). */
  sourceType?: '零售' | '批发' | '领用'
  manageId?: number | string
}

function orderLine(order: SalesSourceOrder, row: string, open: FigureOrderRow['open']): FigureOrderRow {
  const { customerName, date, qty = 0, price, orderType } = order
  return {
    cells: [
      maskedCustomerName(customerName),
      dateOnly(date) || '-',
      ...(isGrade(row) ? [String(qty)] : []),
      yuan(price),
    ],
    isReturn: orderType === -1,
    open,
  }
}

/**
 * Hides the beginning and the end of a customer's name. Of more than six characters, only the third to the fifth are
 * shown.
 */
export function maskedCustomerName(name = '') {
  const letters = [...name]
  if (letters.length < 2) return name || '-'
  if (letters.length === 2) return `*${letters[1]}`
  const hidden = letters.length > 4 ? 2 : 1
  const stars = '*'.repeat(hidden)
  return `${stars}${letters.slice(hidden, letters.length > 6 ? 5 : -hidden).join('')}${stars}`
}

function open(view: Opener, order: SalesSourceOrder, isRequisition: boolean) {
  const { orderNumber: orderNo, orderType, sourceType, manageId } = order
  if (orderNo?.includes('RE') || sourceType === '领用') return toast('暂不能查看领用订单详情')
  if (!orderNo) return toast('无订单号信息，不能查看订单详情')
  if (sourceType !== '批发')
    return (orderType === -1 ? openReturnDetail : openOrderDetail)(view, orderNo, {
      manageId,
      isButton: 'no',
    })
  if (orderNo.includes('T')) return toast('暂不能查看退单详情')
  const titleName = isRequisition ? '要货单' : '出货单'
  return view.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo, titleName } })
}
