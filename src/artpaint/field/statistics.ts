import { userHas } from '@/core/rules'
import { is } from '@/core/user'
import { facts } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { productLineOrAll, productLineOrAllName } from '../lines'
import { visibleOrderScope, type OrderOpener } from '../order'
import { artOrderCard, type ListedArtOrder } from '../order-card'
import {
  countOrdersInTab,
  emptyListTexts,
  orderListFields,
  artOrderListing,
  orderSearchHint,
} from '../order-list'
import { siteAddressLine } from '../people'
import { workSteps } from './clock-in/kinds'

// The list that shows for which steps workers have clocked in at their sites.

const tabs = {
  PENDING_INSPECTION: '基检中',
  UNDER_CONSTRUCTION: '施工中',
  COMPLETED: '已完工',
  '-1': '全部',
}

export function clockInStatisticsListing({ configArtInfo }: OrderOpener): Listing<ListedArtOrder> {
  const isLeader = is('artCentre') && userHas('positionType', 'JFZX_ZJ', 'XMJL')
  const isDispatcher = is('artCentre') && userHas('positionType', 'JFZX_DDY')
  const type = visibleOrderScope({ configArtInfo }, isLeader ? 3 : isDispatcher ? 2 : 1)
  return {
    ...artOrderListing({ configArtInfo }, type),
    title: '效果单技师打卡统计',
    tabs,
    search: { placeholder: orderSearchHint, look: 'explained' },
    counts: Object.keys(tabs).map(
      tab => () => countOrdersInTab(orderListFields(type, { tab, keywords: '' }), tab),
    ),
    countsFound: true,
    card: order => ({
      ...artOrderCard(order, { branded: false }),
      // An order without chosen effects belongs to no product line, so it has no badge.
      ...(!productLineOrAllName(productLineOrAll(order)) && { badges: [] }),
      facts: facts([
        { label: '门店单号', value: order.orderNo || '-' },
        order.ownerName && { label: '业主姓名', value: order.ownerName, phone: order.ownerPhone },
        { label: '地址', value: siteAddressLine(order) || '-', leads: true },
      ]),
    }),
    ...emptyListTexts('用尽洪荒之力，没有找到相关艺术漆订单哦！', { configArtInfo }),
  }
}

/** Returns the names and phone numbers of the workers at an order. */
export const listedWorkers = ({ constructors = '' }: Pick<ListedArtOrder, 'constructors'>) =>
  constructors
    .split(',')
    .map(worker => worker.split('/'))
    .flatMap(([name, phone, ...more]) =>
      phone === undefined || more.length ? [] : { name: name || '匿名', phone },
    )

/** Returns the steps of the work, and whether a worker has clocked in for each of them. */
export const clockInSteps = ({ workStatusAll = '' }: Pick<ListedArtOrder, 'workStatusAll'>) =>
  workSteps.map(({ title }) => ({ title, isDone: workStatusAll.includes(title) }))
