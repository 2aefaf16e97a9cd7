import type { OrderPlace } from '@/address/address'
import { traitsOf } from '@/core/trade/art-lines'
import { shortenedMoment } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { maskedName, maskedPhone, yuan, type Amount } from '@/core/texts/format'
import { isShowroom } from '@/core/rules'
import { is } from '@/core/user'
import { levelBadge } from '@/goods/levels'
import { isOfOtherSeller } from '@/orders/facts'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import { artOrderStatusText, lineOf, orderName, shortLineName } from './lines'
import type { ArtPaintOrder } from './order'
import { isOnlyPayer, peopleFacts, siteLine, type Parties } from './people'
import { orderState } from './states'

// Art-paint orders as lists show them.

type Shared =
  | 'fwOrderNo'
  | 'orderNo'
  | 'status'
  | 'sellerDispatch'
  | 'createTime'
  | 'canceledTime'
  | 'baseInspectTime'
  | 'constructTime'
  | 'storeName'
  | 'empName'
  | 'empNamePhone'
  | 'gstoreName'
  | 'gempName'
  | 'gempNamePhone'
  | 'ascriptionSeller'
  | 'cashStoreName'

export interface ListedOrder
  extends Pick<ArtPaintOrder, Shared>, Omit<Parties, 'placed' | 'home'>, OrderPlace {
  /** One line, or several joined by commas. */
  companyFlag?: string
  goodsLevelType?: string
  /** What the customer is. */
  identityType?: number | string
  /** What the whole order comes to. */
  alreadyToPay?: Amount

  // The days that were agreed, and those on which it happened
  estimateBaseInspectTime?: string
  estimateStartConstructTime?: string
  estimateConstructTime?: string
  actualStartConstructTime?: string
  actualConstructTime?: string

  /** Who works there: "李四/13900000000", joined by commas. */
  constructors?: string
  /** What has been clocked in there, by name. */
  workStatusAll?: string
  /** The number of a sample board that was made for the order. */
  samplePlate?: string
}

/** An order as this user may read it; other screens get it like this, too. */
export function readableRow(order: ListedOrder, configArtInfo?: ArtRights): ListedOrder {
  const pays = isOnlyPayer({ configArtInfo })
  return {
    ...order,
    customerPhone: maskedPhone(order.customerPhone, pays || isOfOtherSeller(order)),
    ...(pays && {
      customerName: maskedName(order.customerName),
      cashStoreName: maskedName(order.cashStoreName),
    }),
    // The showroom serves other stores' customers.
    ownerName: isShowroom() ? undefined : order.ownerName,
  }
}

const day = (label: string, date?: string) => ({ label, value: shortenedMoment('isYMD', date) || '-' })

/** The days that matter while an order is in its present state. */
function days(order: ListedOrder): Fact | undefined {
  const ordered = day('下单日期', order.createTime)
  switch (order.status) {
    case 'DISTRIBUTION':
      return { ...ordered, beside: day('期望基检', order.baseInspectTime) }
    case 'PENDING_INSPECTION': {
      const wished = order.sellerDispatch ? order.baseInspectTime : undefined
      return { ...ordered, beside: day('预计基检', order.estimateBaseInspectTime || wished) }
    }
    case 'PENDING_INSPECTION_COMPLETED':
    case 'NOT_CONSTRUCTION':
      return { ...ordered, beside: day('期望施工', order.constructTime) }
    case 'UNDER_CONSTRUCTION':
      return {
        ...day('预计施工', order.estimateStartConstructTime),
        beside: day('预计完工', order.estimateConstructTime),
      }
    case 'COMPLETED':
    case 'FINISHED':
      return {
        ...day('施工日期', order.actualStartConstructTime),
        beside: day('完工日期', order.actualConstructTime),
      }
    default:
      return undefined
  }
}

/** What the order comes to, which the delivery centre doesn't learn, and the one day that `days` leaves out. */
function total({ status, alreadyToPay, createTime, canceledTime }: ListedOrder): Fact | undefined {
  const date =
    status === 'CANCELED' && canceledTime
      ? day('取消日期', canceledTime)
      : status === 'UNDER_CONSTRUCTION'
        ? day('下单日期', createTime)
        : undefined
  if (is('artCentre')) return date
  return { label: '订单总价', value: yuan(alreadyToPay), beside: date }
}

const partiesOf = (order: ListedOrder): Parties => ({
  ...order,
  placed: { store: order.storeName, name: order.empName, phone: order.empNamePhone },
  home: { store: order.gstoreName, name: order.gempName, phone: order.gempNamePhone },
})

interface CardOptions {
  /** Intents show whole phones, and call the customer's own store alike in all branches. */
  isIntent?: boolean
  /** False: the art paint of one brand isn't told from others. */
  branded?: boolean
}

/** How a list shows an order. */
export function orderCard(order: ListedOrder, { isIntent, branded = true }: CardOptions = {}): Card {
  const line = lineOf(order)
  const { goodsLevelType: level } = order
  return {
    badges: [
      (!branded && shortLineName(line)) || (orderName(line) ?? '待定'),
      ...(traitsOf(line).hasLevels && level ? [levelBadge(level)] : []),
    ],
    status: { text: artOrderStatusText(order.status), state: orderState(order) },
    facts: factsOf(order, isIntent),
  }
}

function factsOf(order: ListedOrder, isIntent = false) {
  const site = siteLine(order)
  const parties = partiesOf(isIntent ? { ...order, structureCode: undefined } : order)
  const people = peopleFacts(parties, { masked: !isIntent })
  return facts([
    { label: '门店单号', value: order.orderNo || '-' },
    total(order),
    days(order),
    ...people.map(fact => ({ ...fact, isAlwaysDialled: true })),
    { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
  ])
}
