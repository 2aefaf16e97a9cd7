import { openArtOrder } from '@/core/trade/art-paint'
import { post, type Page } from '@/core/server/request'
import { is, me } from '@/core/user'
import type { useView } from '@/platform/use-view'
import type { Listing, ListQuestion, TabCounts } from '@/ui/record-list'
import { dispatches, sightOf, type OrderOpener, type Sight } from './order'
import { orderCard, readableRow, type ListedOrder } from './order-card'

// Lists of art-paint orders, and of what belongs to them.

// The orders themselves

/** What staff of the delivery centre find who don't dispatch: their own work, or all that the centre does. */
export const sightInLists = (opener: OrderOpener) =>
  sightOf(opener, is('artCentre') && opener.parentTitle !== '我的工单' ? 3 : 1)

export const workerTabs = { PENDING_INSPECTION: '基检中', UNDER_CONSTRUCTION: '施工中', '-1': '全部' }

/** Counting takes the server its time. */
const slow = { timeout: 70_000 }

/** How lists of art-paint orders, and of what belongs to them, are asked for. */
export const artRequest = (path: string, fields: object) => ({ path, fields, size: 6, ...slow })

/** What they have in common. */
export const artListing = {
  end: 'total',
  failed: '没有获取到艺术漆订单哦!',
  kind: 'artOrder',
} as const

/** What can be searched for in orders and their repairs. */
export const searched = '单号/地址/门店名称/客户经理/会员姓名或电话'

/** What a list says that has nothing to show. Dispatchers who may not see it learn so. */
export const nothingFound = (empty: string, opener?: OrderOpener) => ({
  empty,
  refused: opener && dispatches(opener) ? '未开通调度权限，如需开通请联系信息部值班人员！' : empty,
})

export const orderPath = '/app/artLacquer/page/condition'

export const orderFields = (type: Sight, { tab, keywords }: ListQuestion) => ({
  ...me(),
  companyFlag: '',
  orderStatus: tab,
  type,
  keywords: keywords || undefined,
})

export const orderListing = (opener: OrderOpener, type: Sight) =>
  ({
    ...artListing,
    request: question => artRequest(orderPath, orderFields(type, question)),
    read: order => readableRow(order, opener.configArtInfo),
    key: ({ fwOrderNo }) => fwOrderNo,
    card: order => orderCard(order),
    ...nothingFound('用尽洪荒之力，没有找到相关效果订单哦！', opener),
  }) satisfies Partial<Listing<ListedOrder>>

export interface StateCount {
  status?: string
  qty?: number
}

/** How many orders are in each state, for the tabs of a list. */
export async function countOrders(tabs: Record<string, string>, type: Sight): Promise<TabCounts> {
  const answer = await post<StateCount[] | undefined>(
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
export async function countListed(fields: object, tab: string): Promise<TabCounts> {
  const found = await post<Page<ListedOrder> | undefined>(orderPath, { ...fields, page: 1, size: 1 }, slow)
  return { [tab]: found?.total ?? 0 }
}

export const openOrder = (
  view: ReturnType<typeof useView>,
  { fwOrderNo, orderNo, identityType }: ListedOrder,
  opener: OrderOpener,
) => openArtOrder(view, fwOrderNo, { ...opener, orderNo, identityType })
