import { parseNumber } from '@/core/server/answers'
import { isChannelSalesStaff, isOperationsStaff, userHas } from '@/core/rules'
import { identities } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { isCouponOrder, type CustomerOrder } from '../order'

export type OrderAction = 'receive' | 'pay' | 'cancel' | 'return' | 'rate' | 'again' | 'follow'

/** All actions, in the order of their buttons. */
export const allActions: Action<OrderAction>[] = [
  { id: 'receive', text: '确认收货' },
  { id: 'pay', text: '去支付', type: 'primary', isNext: true },
  { id: 'cancel', text: '取消订单' },
  { id: 'return', text: '退货', type: 'primary' },
  { id: 'rate', text: '评价' },
  { id: 'again', text: '再来一单' },
  { id: 'follow', text: '查看物流', type: 'primary' },
]

const trackedDeliveries = ['送货上门', '仓库自提', '物流发货', '市场自提', '配送到店', '门店配送', '市场配送']
/** The customer collects the goods at the store, so there is no delivery to follow. */
const storePickup = '门店自提'
/** Ways of delivery for which an order can be cancelled until the customer has received the goods. */
const cancellableOnTheWay = [storePickup, '仓库自提', '物流发货']

interface Viewer {
  /** The role whose rules apply: the member's, if staff look at a member's orders. */
  role: number | undefined
  /** Staff look at another person's order. They can only follow its delivery. */
  onlyFollows?: boolean
  /**
   * The buttons are on the order's own screen. Except for art paint, they don't depend on the time that is left to pay:
   * the server checks it before each payment.
   */
  isDetail?: boolean
  /** Staff pay the order for a customer. The order then counts as their own. */
  isPayer?: boolean
}

const isReadOnlyUser = () => isOperationsStaff() || isChannelSalesStaff()

const isOfGoods = ({ deliveryType = '' }: CustomerOrder) =>
  trackedDeliveries.includes(deliveryType) || deliveryType === storePickup

/** Returns whether all goods are paid in one order. Art paint has an order for each payment. */
const isOrdinaryOrder = (order: CustomerOrder) => isOfGoods(order) && !order.fwPayType

export function orderActions(order: CustomerOrder, viewer: Viewer): Action<OrderAction>[] {
  if (isReadOnlyUser()) return []
  const { role, onlyFollows } = viewer
  const { status, deliveryType, isEngineeringOrder, isSettled } = order
  const isCoupons = isCouponOrder(order)
  // The user can also pay or cancel an unpaid order whose way of delivery the app doesn't know.
  const isOpen = isCoupons || isOfGoods(order) || (status === 'UNPAID' && Boolean(deliveryType))
  const isOrdinary = isOrdinaryOrder(order)
  const isOwn = isOwnOrder(order, viewer)

  const may: Record<OrderAction, boolean> = {
    receive: role === identities.projectManager && status === 'DELIVERY_FINISHED',
    pay: isOpen && isOwn && canBePaid(order, viewer),
    cancel: isOpen && isOwn && canCancelOrder(order),
    return: (isCoupons || (isOrdinary && isOwn)) && status === 'FINISHED',
    rate: canWriteReviews(order, viewer) && order.isEvaluated === false,
    again: (isCoupons || isOrdinary) && !isEngineeringOrder,
    follow:
      isOrdinary && deliveryType !== storePickup && !['UNPAID', 'CANCELED', 'CANCELING'].includes(status),
  }
  return allActions.filter(
    ({ id }) => may[id] && (id === 'follow' || !onlyFollows) && (id === 'again' || !isSettled),
  )
}

/**
 * Returns whether the user can rate the order and review its goods. Art paint is left out: it is rated together with
 * the painting work.
 */
export const canWriteReviews = (order: CustomerOrder, viewer: Viewer) =>
  !isReadOnlyUser() &&
  isOrdinaryOrder(order) &&
  isOwnOrder(order, viewer) &&
  ['FINISHED', 'CLOSED'].includes(order.status)

/** Returns false if a customer has placed the order without the customer manager, who can then only look at it. */
const isOwnOrder = ({ creatorOrderIdentityType, empId }: CustomerOrder, { isPayer, role }: Viewer) =>
  isPayer ||
  role !== identities.seller ||
  parseNumber(creatorOrderIdentityType) === identities.seller ||
  Number(empId) > 0

function canBePaid(order: CustomerOrder, viewer: Viewer) {
  const { status, fwPayType, endTime } = order
  const { role, isDetail, isPayer } = viewer
  // Art-paint orders without a time limit wait for finance or for the boss: the user can't pay them.
  if (status !== 'UNPAID' || !(endTime || (isDetail && !fwPayType))) return false
  const { seller, projectManager, member } = identities
  // These three roles pay art-paint orders on the screen of the art-paint service.
  const isPaidOnServiceScreen =
    fwPayType && !isPayer && [seller, projectManager, member].some(one => one === role)
  if (isPaidOnServiceScreen && !isDepositPayableHere(order, viewer)) return false
  return !(role === projectManager && userHas('isPermitManagePay', false))
}

/**
 * Returns whether the user can pay this deposit for art paint on the order's own screen. Only possible if somebody with
 * the user's role has placed the order.
 */
const isDepositPayableHere = (order: CustomerOrder, { role, isDetail }: Viewer) =>
  isDetail &&
  ['DEPOSIT_ORDER', 'INTENT_ORDER'].includes(order.fwPayType ?? '') &&
  parseNumber(order.creatorOrderIdentityType) === role

export function canCancelOrder(order: CustomerOrder) {
  const { status, deliveryType = '', fwPayType } = order
  if (status === 'UNPAID') return true
  if (fwPayType || isCouponOrder(order)) return false
  return (
    status === 'PENDING_SHIPMENT' ||
    (status === 'PENDING_RECEIVE' && cancellableOnTheWay.includes(deliveryType))
  )
}
