import { ref } from 'vue'
import { post, Refusal } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { me, type User } from '@/core/user'
import { openOrderDetail, openReturnDetail } from '@/orders/open'
import { toast } from '@/platform/dialogs'
import type { Opener } from '@/platform/use-view'
import {
  salesByGradeSection,
  isGoodsGrade,
  levellingSalesSection,
  salesByProductLineSection,
  type SalesFigures,
  type SalesModel,
} from './figures'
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
import type { WholesaleFilters } from './wholesale-filters'

// Loads the sales of the company to franchise stores, and the orders behind them.

/**
 * The titles of the product lines. For franchise stores, the server reports the coatings of Westvale and Morvane in the
 * fields for their finished walls.
 */
const titles = {
  TL: 'Harlund漆-涂料',
  WV: 'Westvale-涂料',
  MV: 'Morvane-涂料',
  ZPCL: 'Harlund漆-找平',
  SN: '效果-主题墙绘',
  QDR: 'Quendry-辅料',
}
const lines = Object.entries(titles).map(([code, title]) => ({
  ...productLines.find(line => line.code === code)!,
  title,
}))
const reportedAsArt = ['MV', 'SN', 'WV']

const word = '考核销量'

/**
 * Returns whether the user may see the sales to franchise stores: only users who look after these stores, lead one, or
 * keep their books.
 */
export const userMaySeeWholesale = (...alsoAllowed: User['positionType'][]) =>
  userHas('postType', 'MANAGEMENT_POST', 'SALES_POST_RETAIL') ||
  (userHas('storeType', 'JM') && userHas('sellerType', 'SUPERVISOR', 'MANAGER')) ||
  (userHas('postType', 'FUNCTIONAL_POSITION') &&
    userHas('positionType', 'CWJL', 'DDZY', 'YYZG', 'YYJL', ...alsoAllowed))

export function useWholesaleSales(filters: WholesaleFilters, { hasLevelling = true } = {}): SalesModel {
  const { fields, round, enter, entered } = filters
  return {
    fields,
    round,
    enter,
    entered,
    figures: question => askFigures('XL', question),
    barrels: question => askFigures('TS', question),
    sections: [
      salesByProductLineSection(lines, word, '（仅含加盟）。'),
      salesByGradeSection(word),
      ...(hasLevelling ? [levellingSalesSection(word)] : []),
    ],
    ticked: ref(['TL']),
    orders: { heads: row => orderColumnHeads(row, word), ask: askOrders, none: noOrdersInMonthText },
  }
}

async function askFigures(type: 'XL' | 'TS', question: object) {
  const path = '/app/jms/order/get/performance/filter/condition'
  const answer = await post<{ sellDetailsResponse?: SalesFigures } | undefined>(path, {
    ...me(),
    ...question,
    type,
  })
  if (!answer?.sellDetailsResponse) throw new Refusal({ code: 0 })
  return answer.sellDetailsResponse
}

/**
 * Loads the orders behind a figure. The server sends all orders at once, whatever `size` is. The chosen regions don't
 * limit the orders.
 */
async function askOrders(question: { performanceType?: string }, row: string, page: number) {
  const line = productLineCode(row)
  const path = '/app/jms/order/get/performance/details'
  const asked = {
    ...me(),
    ...question,
    regions: undefined,
    type: isGoodsGrade(row) ? 'TS' : 'XL',
    salesSort: isGoodsGrade(row) ? '' : reportedAsArt.includes(row) ? 'ART' : 'COMMON',
    goodsGrade: isGoodsGrade(row) ? row : '',
    XLProductType: line === 'ZPCL' ? 'ZP' : line,
    page,
    size: ordersAtATime,
  }
  const orders = (await post<WholesaleOrder[] | undefined>(path, asked)) ?? []
  const titleName = question.performanceType === 'pkSales' ? '要货单' : '出货单'
  return orders.map(order => salesOrderRow(order, row, view => open(view, order, titleName)))
}

type WholesaleOrder = FigureOrder & {
  /** `APP` means ordered as the customers of stores do, `JMS` as franchise stores do. */
  source?: string
  orderType?: string
}

function open(view: Opener, order: WholesaleOrder, titleName: '要货单' | '出货单') {
  const { source, orderType } = order
  const orderNo = figureOrderNumber(order)
  const kind = `${source} ${orderType}`
  if (kind === 'APP order') openOrderDetail(view, orderNo, { isButton: 'no' })
  else if (kind === 'APP return') openReturnDetail(view, orderNo, { isButton: 'no' })
  else if (kind === 'JMS order')
    view.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo, titleName } })
  else if (kind === 'JMS return') toast('JMS退单开发中，敬请期待！')
  else toast('订单类型异常，请联系客服值班人员检查！')
}
