import { openArtOrder } from '@/core/trade/art-paint'
import { post, type ListPage } from '@/core/server/request'
import { is, me } from '@/core/user'
import type { useView } from '@/platform/use-view'
import type { Listing, ListQuestion, TabCounts } from '@/ui/record-list'
import { mayDispatch, visibleOrderScope, type OrderOpener, type OrderScope } from './order'
import { artOrderCard, maskListedOrder, type ListedArtOrder } from './order-card'

// The requests, texts and counts that the lists of art-paint orders, designs, repairs and payments share.

/** Staff of the delivery centre see all of its orders, but only their own under 我的工单. */
export const listedOrderScope = (opener: OrderOpener) =>
  visibleOrderScope(opener, is('artCentre') && opener.parentTitle !== '我的工单' ? 3 : 1)

export const workerTabs = { PENDING_INSPECTION: '基检中', UNDER_CONSTRUCTION: '施工中', '-1': '全部' }

/** The server needs much time to count orders. */
const slowRequest = { timeout: 70_000 }

export const artListRequest = (path: string, fields: object) => ({ path, fields, size: 6, ...slowRequest })

export const artListDefaults = {
  end: 'total',
  failed: '没有获取到艺术漆订单哦!',
  kind: 'artOrder',
} as const

export const orderSearchHint = '单号/地址/门店名称/客户经理/会员姓名或电话'

/**
 * Returns the texts for an empty list and for a refusal. A dispatcher who has no right to see the list reads who can
 * grant it.
 */
export const emptyListTexts = (empty: string, opener?: OrderOpener) => ({
  empty,
  refused: opener && mayDispatch(opener) ? '未开通调度权限，如需开通请联系信息部值班人员！' : empty,
})

export const orderListPath = '/app/artLacquer/page/condition'

export const orderListFields = (type: OrderScope, { tab, keywords }: ListQuestion) => ({
  ...me(),
  companyFlag: '',
  orderStatus: tab,
  type,
  keywords: keywords || undefined,
})

export const artOrderListing = (opener: OrderOpener, type: OrderScope) =>
  ({
    ...artListDefaults,
    request: question => artListRequest(orderListPath, orderListFields(type, question)),
    read: order => maskListedOrder(order, opener.configArtInfo),
    key: ({ fwOrderNo }) => fwOrderNo,
    card: order => artOrderCard(order),
    ...emptyListTexts('用尽洪荒之力，没有找到相关效果订单哦！', opener),
  }) satisfies Partial<Listing<ListedArtOrder>>

export interface StateCount {
  status?: string
  qty?: number
}

export async function countOrdersByTab(tabs: Record<string, string>, type: OrderScope): Promise<TabCounts> {
  const answer = await post<StateCount[] | undefined>(
    '/app/artLacquer/getGroupByStatusQty',
    { ...me(), type },
    slowRequest,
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

export async function countOrdersInTab(fields: object, tab: string): Promise<TabCounts> {
  const found = await post<ListPage<ListedArtOrder> | undefined>(
    orderListPath,
    { ...fields, page: 1, size: 1 },
    slowRequest,
  )
  return { [tab]: found?.total ?? 0 }
}

export const openListedOrder = (
  view: ReturnType<typeof useView>,
  { fwOrderNo, orderNo, identityType }: ListedArtOrder,
  opener: OrderOpener,
) => openArtOrder(view, fwOrderNo, { ...opener, orderNo, identityType })
