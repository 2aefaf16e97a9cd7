import { ref } from 'vue'
import { post, Refusal } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { me, type User } from '@/core/user'
import { openOrder, openReturn } from '@/orders/open'
import { toast } from '@/platform/dialogs'
import type { Opener } from '@/platform/use-view'
import { barrels, isGrade, levelling, overview, type Figures, type Sales } from './figures'
import { lineOf, noOrders, numberOf, orderHeads, orderLine, ordersAtATime, type Order } from './orders'
import { productLines } from './product-lines'
import type { WholesaleFilters } from './wholesale-filters'

// What franchise stores have bought from the company.

/** Coatings of the other brands are reported in the fields of their work on walls. */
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

/** Whoever looks after franchise stores, leads one, or keeps their books. */
export const seesWholesale = (...otherPositions: User['positionType'][]) =>
  userHas('postType', 'MANAGEMENT_POST', 'SALES_POST_RETAIL') ||
  (userHas('storeType', 'JM') && userHas('sellerType', 'SUPERVISOR', 'MANAGER')) ||
  (userHas('postType', 'FUNCTIONAL_POSITION') &&
    userHas('positionType', 'CWJL', 'DDZY', 'YYZG', 'YYJL', ...otherPositions))

export function useWholesale(filters: WholesaleFilters, { hasLevelling = true } = {}): Sales {
  const { fields, round, enter, entered } = filters
  return {
    fields,
    round,
    enter,
    entered,
    figures: question => askFigures('XL', question),
    barrels: question => askFigures('TS', question),
    sections: [
      overview(lines, word, '（仅含加盟）。'),
      barrels(word),
      ...(hasLevelling ? [levelling(word)] : []),
    ],
    ticked: ref(['TL']),
    orders: { heads: row => orderHeads(row, word), ask: askOrders, none: noOrders },
  }
}

async function askFigures(type: 'XL' | 'TS', question: object) {
  const path = '/app/jms/order/get/performance/filter/condition'
  const answer = await post<{ sellDetailsResponse?: Figures } | undefined>(path, {
    ...me(),
    ...question,
    type,
  })
  if (!answer?.sellDetailsResponse) throw new Refusal({ code: 0 })
  return answer.sellDetailsResponse
}

/** All at once, whatever size is asked for. They are not narrowed by region. */
async function askOrders(question: { performanceType?: string }, row: string, page: number) {
  const line = lineOf(row)
  const path = '/app/jms/order/get/performance/details'
  const asked = {
    ...me(),
    ...question,
    regions: undefined,
    type: isGrade(row) ? 'TS' : 'XL',
    salesSort: isGrade(row) ? '' : reportedAsArt.includes(row) ? 'ART' : 'COMMON',
    goodsGrade: isGrade(row) ? row : '',
    XLProductType: line === 'ZPCL' ? 'ZP' : line,
    page,
    size: ordersAtATime,
  }
  const orders = (await post<WholesaleOrder[] | undefined>(path, asked)) ?? []
  const titleName = question.performanceType === 'pkSales' ? '要货单' : '出货单'
  return orders.map(order => orderLine(order, row, view => open(view, order, titleName)))
}

type WholesaleOrder = Order & {
  /** "APP": ordered as stores' customers do; "JMS": as franchise stores do. */
  source?: string
  orderType?: string
}

function open(view: Opener, order: WholesaleOrder, titleName: '要货单' | '出货单') {
  const { source, orderType } = order
  const orderNo = numberOf(order)
  const kind = `${source} ${orderType}`
  if (kind === 'APP order') openOrder(view, orderNo, { isButton: 'no' })
  else if (kind === 'APP return') openReturn(view, orderNo, { isButton: 'no' })
  else if (kind === 'JMS order')
    view.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo, titleName } })
  else if (kind === 'JMS return') toast('JMS退单开发中，敬请期待！')
  else toast('订单类型异常，请联系客服值班人员检查！')
}
