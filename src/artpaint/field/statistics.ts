import { userHas } from '@/core/rules'
import { is } from '@/core/user'
import { facts } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { lineOf, orderName } from '../lines'
import { sightOf, type OrderOpener } from '../order'
import { orderCard, type ListedOrder } from '../order-card'
import { countListed, nothingFound, orderFields, orderListing, searched } from '../order-list'
import { siteLine } from '../people'
import { workSteps } from './clock-in/kinds'

// Whether the workers clock in at their sites.

const tabs = {
  PENDING_INSPECTION: '基检中',
  UNDER_CONSTRUCTION: '施工中',
  COMPLETED: '已完工',
  '-1': '全部',
}

export function statisticsListing({ configArtInfo }: OrderOpener): Listing<ListedOrder> {
  const leads = is('artCentre') && userHas('positionType', 'JFZX_ZJ', 'XMJL')
  const handsOut = is('artCentre') && userHas('positionType', 'JFZX_DDY')
  const type = sightOf({ configArtInfo }, leads ? 3 : handsOut ? 2 : 1)
  return {
    ...orderListing({ configArtInfo }, type),
    title: '效果单技师打卡统计',
    tabs,
    search: { placeholder: searched, look: 'explained' },
    counts: Object.keys(tabs).map(tab => () => countListed(orderFields(type, { tab, keywords: '' }), tab)),
    countsFound: true,
    card: order => ({
      ...orderCard(order, { branded: false }),
      // Before its effects are chosen an order belongs to no line.
      ...(!orderName(lineOf(order)) && { badges: [] }),
      facts: facts([
        { label: '门店单号', value: order.orderNo || '-' },
        order.ownerName && { label: '业主姓名', value: order.ownerName, phone: order.ownerPhone },
        { label: '地址', value: siteLine(order) || '-', leads: true },
      ]),
    }),
    ...nothingFound('用尽洪荒之力，没有找到相关艺术漆订单哦！', { configArtInfo }),
  }
}

/** Who works at an order, and how to reach him. */
export const workersAt = ({ constructors = '' }: Pick<ListedOrder, 'constructors'>) =>
  constructors
    .split(',')
    .map(worker => worker.split('/'))
    .flatMap(([name, phone, ...more]) =>
      phone === undefined || more.length ? [] : { name: name || '匿名', phone },
    )

/** The steps of the work, and whether somebody has clocked in for them. */
export const stepsAt = ({ workStatusAll = '' }: Pick<ListedOrder, 'workStatusAll'>) =>
  workSteps.map(({ title }) => ({ title, isDone: workStatusAll.includes(title) }))
