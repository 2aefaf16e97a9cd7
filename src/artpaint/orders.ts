import { post, type Page } from '@/core/request'
import { is, me } from '@/core/user'
import { userHas } from '@/core/rules'
import type { useView } from '@/platform/use-view'
import { lineOf, readableRow, type ListedOrder } from './order-card'
import type { ListQuestion, OrderListing, TabCounts } from './order-list'
import { dispatches, dispatchesLine, sightOf, type OrderOpener, type Sight } from './order'

// The lists of art-paint orders: what they ask for, and what they have in common.

/** What staff of the delivery centre find who don't dispatch: their own work, or all that the centre does. */
export const sightInLists = (opener: OrderOpener) =>
  sightOf(opener, is('artCentre') && opener.parentTitle !== '我的工单' ? 3 : 1)

/** Carries out the work. Those who lead it or hand it out see orders as the sellers do. */
export const isArtWorker = () => is('artCentre') && !userHas('positionType', 'JFZX_ZJ', 'XMJL', 'JFZX_DDY')

export const workerTabs = { PENDING_INSPECTION: '基检中', UNDER_CONSTRUCTION: '施工中', '-1': '全部' }

const path = '/app/artLacquer/page/condition'

export const orderListing = (opener: OrderOpener, type: Sight) =>
  ({
    path,
    fields: ({ status, keywords }: ListQuestion): object => ({
      ...me(),
      companyFlag: '',
      orderStatus: status,
      type,
      keywords: keywords || undefined,
    }),
    read: order => readableRow(order, opener.configArtInfo),
    key: ({ fwOrderNo }) => fwOrderNo,
    placeholder: '单号/地址/门店名称/客户经理/会员姓名或电话',
    empty: '用尽洪荒之力，没有找到相关效果订单哦！',
    withoutList: dispatches(opener) ? '未开通调度权限，如需开通请联系信息部值班人员！' : undefined,
  }) satisfies Partial<OrderListing<ListedOrder>>

/** Counting takes the server its time. */
const slow = { timeout: 70_000 }

/** How many orders are in each state, for the tabs of a list. */
export async function countOrders(tabs: Record<string, string>, type: Sight): Promise<TabCounts> {
  const answer = await post<{ status?: string; qty?: number }[] | undefined>(
    '/app/artLacquer/getGroupByStatusQty',
    { ...me(), type },
    slow,
  )
  const count = (states?: string[]) =>
    (answer ?? [])
      .filter(({ status }) => status && (!states || states.includes(status)))
      .reduce((total, { qty = 0 }) => total + Number(qty), 0)
  const groups: Partial<Record<string, string[]>> = { CLOSURE: ['FINISHED', 'CANCELED'] }
  return Object.fromEntries(
    Object.keys(tabs).map(tab => [tab, count(tab === '-1' ? undefined : (groups[tab] ?? [tab]))]),
  )
}

/** How many orders a single tab would show. */
export async function countListed(
  fields: OrderListing<ListedOrder>['fields'],
  status: string,
): Promise<TabCounts> {
  const question = { ...fields({ status, keywords: '' }), page: 1, size: 1 }
  const found = await post<Page<ListedOrder> | undefined>(path, question, slow)
  return { [status]: found?.total ?? 0 }
}

export const openOrder = (view: ReturnType<typeof useView>, order: ListedOrder, opener: OrderOpener) =>
  view.open({
    view: 'page/artPaint/artPaintDetail',
    extrasobj: {
      ...opener,
      isDispatcher: dispatchesLine(lineOf(order), opener.configArtInfo),
      artLacquerNo: order.fwOrderNo,
      orderNo: order.orderNo,
      identityType: order.identityType,
    },
  })
