import { post, type Page, type RequestOptions } from '@/core/request'
import { is, me } from '@/core/user'
import type { useView } from '@/platform/use-view'
import { fire } from '@/platform/views'
import { lineOf } from './lines'
import { dispatches, dispatchesLine, sightOf, type OrderOpener, type Sight } from './order'
import { readableRow, type ListedOrder } from './order-card'

// Lists of art-paint orders, and of what belongs to them: OrderList.vue shows them.

/** What a list of art-paint orders asks for: those of a tab, perhaps those that a search finds. */
export interface ListQuestion {
  status: string
  keywords: string
}

/** By the status of the tab; what is not known counts as nothing. */
export type TabCounts = Record<string, number | undefined>

/** What tells one list of art-paint orders from another. */
export interface OrderListing<Row> {
  title: string
  /** By the status that each asks for; the first is open at the start. Without any, all rows are in one list. */
  tabs: Record<string, string>
  path: string
  /** "query" where the path takes no form. */
  as?: RequestOptions['as']
  /** What is sent beside the page. */
  fields: (question: ListQuestion) => object
  /** Makes of a row what this user may read. */
  read?: (row: Row) => Row
  /** What tells that a page follows: the total unless it is said otherwise. */
  end?: 'pages'
  /** What tells the rows apart. */
  key: (row: Row) => string
  /** What can be searched for. */
  placeholder: string
  /** The search is always in sight, or says what it finds before it opens. */
  search?: 'inSight' | 'explained'
  /** Asks how many rows the tabs have; each answer tells it of some. */
  counts?: (() => Promise<TabCounts>)[]
  /** The open tab counts what a search finds, too. */
  countsFound?: boolean
  empty: string
  /** Said when there is no answer, or the server names no reason. */
  failed?: string
  /** Said when the server sends no list at all, not even an empty one. */
  withoutList?: string
}

const lists = ['artPaintManager', 'artPaintManagerIntent', 'artPaintWorkSchedule', 'proofingDetail']

/** What shows art-paint orders side by side loads anew. */
export function listsChanged() {
  for (const id of lists) fire(id, 'refreshList')
}

// The orders themselves

/** What staff of the delivery centre find who don't dispatch: their own work, or all that the centre does. */
export const sightInLists = (opener: OrderOpener) =>
  sightOf(opener, is('artCentre') && opener.parentTitle !== '我的工单' ? 3 : 1)

export const workerTabs = { PENDING_INSPECTION: '基检中', UNDER_CONSTRUCTION: '施工中', '-1': '全部' }

/** What lists of orders and of their repairs say alike. */
export const commonTexts = (opener: OrderOpener) => ({
  placeholder: '单号/地址/门店名称/客户经理/会员姓名或电话',
  withoutList: dispatches(opener) ? '未开通调度权限，如需开通请联系信息部值班人员！' : undefined,
})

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
    ...commonTexts(opener),
    empty: '用尽洪荒之力，没有找到相关效果订单哦！',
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
