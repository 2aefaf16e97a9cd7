import type { OrderPlace } from '@/address/address'
import { artLineTraits } from '@/core/trade/art-lines'
import { formatServerMoment } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { maskedName, maskedPhone, yuan, type Amount } from '@/core/texts/format'
import { isShowroomUser } from '@/core/rules'
import { is } from '@/core/user'
import { levelBadge } from '@/goods/levels'
import { hasCustomerOfOtherSeller } from '@/orders/facts'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import { artOrderStatusText, productLineOrAll, productLineOrAllName, shortProductLineName } from './lines'
import type { ArtPaintOrder } from './order'
import { maySettleFinancePayments, peopleFacts, siteAddressLine, type OrderParties } from './people'
import { artOrderStateForUser } from './states'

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

export interface ListedArtOrder
  extends Pick<ArtPaintOrder, Shared>, Omit<OrderParties, 'placed' | 'home'>, OrderPlace {
  /** One product line, or several joined by commas. */
  companyFlag?: string
  goodsLevelType?: string
  /** The role of the customer, such as 2 for a project manager. */
  identityType?: number | string
  /** The total of the whole order. */
  alreadyToPay?: Amount

  // `estimate…` are planned days, `actual…` are the days on which the work was done.
  estimateBaseInspectTime?: string
  estimateStartConstructTime?: string
  estimateConstructTime?: string
  actualStartConstructTime?: string
  actualConstructTime?: string

  /** The workers, joined by commas: `李四/13900000000`. */
  constructors?: string
  /** The steps for which workers have clocked in, joined by commas: `每日打卡,完工`. */
  workStatusAll?: string
  /** The number of a sample board that was made for the order. */
  samplePlate?: string
}

/** Hides the names and phone numbers that this user may not read. Other screens get the order in this form, too. */
export function maskListedOrder(order: ListedArtOrder, configArtInfo?: ArtRights): ListedArtOrder {
  const pays = maySettleFinancePayments({ configArtInfo })
  return {
    ...order,
    customerPhone: maskedPhone(order.customerPhone, pays || hasCustomerOfOtherSeller(order)),
    ...(pays && {
      customerName: maskedName(order.customerName),
      cashStoreName: maskedName(order.cashStoreName),
    }),
    // The showroom serves customers of other stores, and doesn't see the owners' names.
    ownerName: isShowroomUser() ? undefined : order.ownerName,
  }
}

const day = (label: string, date?: string) => ({ label, value: formatServerMoment('isYMD', date) || '-' })

/** Returns the dates that matter in the order's present state. */
function stateDates(order: ListedArtOrder): Fact | undefined {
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

/**
 * Returns the order's total, and the day of the cancellation or, while the work is going on, of the order. The delivery
 * centre doesn't see the total.
 */
function totalAndDate({ status, alreadyToPay, createTime, canceledTime }: ListedArtOrder): Fact | undefined {
  const date =
    status === 'CANCELED' && canceledTime
      ? day('取消日期', canceledTime)
      : status === 'UNDER_CONSTRUCTION'
        ? day('下单日期', createTime)
        : undefined
  if (is('artCentre')) return date
  return { label: '订单总价', value: yuan(alreadyToPay), beside: date }
}

const listedOrderParties = (order: ListedArtOrder): OrderParties => ({
  ...order,
  placed: { store: order.storeName, name: order.empName, phone: order.empNamePhone },
  home: { store: order.gstoreName, name: order.gempName, phone: order.gempNamePhone },
})

interface CardOptions {
  /**
   * Whether this is an intent order. Its card shows whole phone numbers, and the usual labels even if the branch has
   * its own.
   */
  isIntent?: boolean
  /** Whether the card shows the full name of the product line, with its brand. If false, it shows the short name. */
  branded?: boolean
}

export function artOrderCard(order: ListedArtOrder, { isIntent, branded = true }: CardOptions = {}): Card {
  const line = productLineOrAll(order)
  const { goodsLevelType: level } = order
  return {
    badges: [
      (!branded && shortProductLineName(line)) || (productLineOrAllName(line) ?? '待定'),
      ...(artLineTraits(line).hasLevels && level ? [levelBadge(level)] : []),
    ],
    status: { text: artOrderStatusText(order.status), state: artOrderStateForUser(order) },
    facts: cardFacts(order, isIntent),
  }
}

function cardFacts(order: ListedArtOrder, isIntent = false) {
  const site = siteAddressLine(order)
  const parties = listedOrderParties(isIntent ? { ...order, structureCode: undefined } : order)
  const people = peopleFacts(parties, { masked: !isIntent })
  return facts([
    { label: '门店单号', value: order.orderNo || '-' },
    totalAndDate(order),
    stateDates(order),
    ...people.map(fact => ({ ...fact, isAlwaysDialled: true })),
    { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
  ])
}
