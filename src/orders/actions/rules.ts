import { numberIn } from '@/core/server/answers'
import { isChannelSales, isOfOperations, userHas } from '@/core/rules'
import { identities } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { isCouponOrder, type Order } from '../order'

export type OrderAction = 'receive' | 'pay' | 'cancel' | 'return' | 'rate' | 'again' | 'follow'

/** The buttons stand in this order. */
export const allActions: Action<OrderAction>[] = [
  { id: 'receive', text: '确认收货' },
  { id: 'pay', text: '去支付', type: 'primary', isNext: true },
  { id: 'cancel', text: '取消订单' },
  { id: 'return', text: '退货', type: 'primary' },
  { id: 'rate', text: '评价' },
  { id: 'again', text: '再来一单' },
  { id: 'follow', text: '查看物流', type: 'primary' },
]

const followed = ['送货上门', '仓库自提', '物流发货', '市场自提', '配送到店', '门店配送', '市场配送']
/** Collected at the store: there is nothing to follow. */
const collected = '门店自提'
/** Orders that can be cancelled until the goods are there. */
const heldBack = [collected, '仓库自提', '物流发货']

interface Viewer {
  /** Whose rules hold: the member's while staff look at his orders. */
  role: number | undefined
  /** Staff only look at an order of somebody else: all that is left is to follow its delivery. */
  onlyFollows?: boolean
  /** The detail doesn't say how long the order can still be paid; the check before each payment does. */
  isDetail?: boolean
  /** Staff pay for their customers: such orders are theirs, whoever has placed them. */
  isPayer?: boolean
}

/** Operations and users of retail channels change no order. */
const onlyLooks = () => isOfOperations() || isChannelSales()

const isOfGoods = ({ deliveryType = '' }: Order) =>
  followed.includes(deliveryType) || deliveryType === collected

/** Goods that are paid in one order; art paint has orders for each of its payments. */
const isOrdinaryOrder = (order: Order) => isOfGoods(order) && !order.fwPayType

/** What somebody may do with an order. */
export function orderActions(order: Order, viewer: Viewer): Action<OrderAction>[] {
  if (onlyLooks()) return []
  const { role, onlyFollows } = viewer
  const { status, deliveryType, isEngineeringOrder, isSettled } = order
  const isCoupons = isCouponOrder(order)
  // The time of an unpaid order runs out all the same when the app doesn't know its way of delivery.
  const isOpen = isCoupons || isOfGoods(order) || (status === 'UNPAID' && Boolean(deliveryType))
  const isOrdinary = isOrdinaryOrder(order)
  const isOwn = isOwnOrder(order, viewer)

  const may: Record<OrderAction, boolean> = {
    receive: role === identities.projectManager && status === 'DELIVERY_FINISHED',
    pay: isOpen && isOwn && canBePaid(order, viewer),
    cancel: isOpen && isOwn && canBeCancelled(order),
    return: (isCoupons || (isOrdinary && isOwn)) && status === 'FINISHED',
    rate: canReview(order, viewer) && order.isEvaluated === false,
    again: (isCoupons || isOrdinary) && !isEngineeringOrder,
    follow: isOrdinary && deliveryType !== collected && !['UNPAID', 'CANCELED', 'CANCELING'].includes(status),
  }
  return allActions.filter(
    ({ id }) => may[id] && (id === 'follow' || !onlyFollows) && (id === 'again' || !isSettled),
  )
}

/** Whether somebody may say what he thinks of an order, and of each of its goods. Art paint is rated with its work. */
export const canReview = (order: Order, viewer: Viewer) =>
  !onlyLooks() &&
  isOrdinaryOrder(order) &&
  isOwnOrder(order, viewer) &&
  ['FINISHED', 'CLOSED'].includes(order.status)

/** Customer managers only see what their customers have ordered by themselves. */
const isOwnOrder = ({ creatorOrderIdentityType, empId }: Order, { isPayer, role }: Viewer) =>
  isPayer ||
  role !== identities.seller ||
  numberIn(creatorOrderIdentityType) === identities.seller ||
  Number(empId) > 0

function canBePaid(order: Order, viewer: Viewer) {
  const { status, fwPayType, endTime } = order
  const { role, isDetail, isPayer } = viewer
  // A payment for art paint that waits for finance or for the boss has no limit, in the detail neither.
  if (status !== 'UNPAID' || !(endTime || (isDetail && !fwPayType))) return false
  const { seller, projectManager, member } = identities
  // Art-paint orders are paid where their work is followed.
  const isPaidThere = fwPayType && !isPayer && [seller, projectManager, member].some(one => one === role)
  if (isPaidThere && !isLeftDeposit(order, viewer)) return false
  return !(role === projectManager && userHas('isPermitManagePay', false))
}

/** Work begins with a deposit: whoever has placed the order and left it for later pays it in its detail. */
const isLeftDeposit = (order: Order, { role, isDetail }: Viewer) =>
  isDetail &&
  ['DEPOSIT_ORDER', 'INTENT_ORDER'].includes(order.fwPayType ?? '') &&
  numberIn(order.creatorOrderIdentityType) === role

export function canBeCancelled(order: Order) {
  const { status, deliveryType = '', fwPayType } = order
  if (status === 'UNPAID') return true
  if (fwPayType || isCouponOrder(order)) return false
  return status === 'PENDING_SHIPMENT' || (status === 'PENDING_RECEIVE' && heldBack.includes(deliveryType))
}
