import { withoutDoubledCity } from '@/address/municipalities'
import { idOf } from '@/core/server/answers'
import { maskedPhone } from '@/core/texts/format'
import { seesWholeStore, userHas } from '@/core/rules'
import { identities } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { facts } from '@/ui/facts'
import type { State } from '@/ui/status-text'
import type { OrderAction } from '../actions/rules'
import { isCouponOrder, type ListedOrder, type Order } from '../order'

/** The time that is left, "1天2小时5分". */
export function timeText(milliseconds: number) {
  const minutes = Math.floor(milliseconds / 60_000)
  const hours = Math.floor(minutes / 60)
  const days = hours > 24 ? Math.floor(hours / 24) : 0
  return `${days ? `${days}天` : ''}${hours - days * 24}小时${minutes % 60}分`
}

/** What kind of order it is. */
export function badgesOf(order: ListedOrder) {
  const kind = order.isEngineeringOrder
    ? '工程单'
    : isCouponOrder(order)
      ? '产品券'
      : order.fwPayType
        ? '效果单'
        : '普通单'
  return order.priRepmentOrdNo ? [kind, '补货单'] : [kind]
}

const isOver = ({ status }: Order) => ['FINISHED', 'CLOSED', 'CANCELED', 'REJECTED'].includes(status)

/** Whether an order waits for somebody who may do these things with it. */
export function stateOf(order: Order, allowed: Action<OrderAction>[]): State {
  if (allowed.some(({ id }) => id === 'pay' || id === 'receive')) return 'act'
  return isOver(order) ? 'over' : 'busy'
}

/** What a card tells of the order's people and numbers. The role is that of whoever's orders are listed. */
export function factsOf(order: ListedOrder, role: number | undefined) {
  const { salesConsultName, contractNo, ownerName, customerName, storeName, creatorName = '--' } = order
  const { estateInfo, artLacquerNo } = order
  const isMonthly = role === identities.projectManager && userHas('fitCompayType', 'MONTHLY')
  const seesCreator = isMonthly && userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')
  const isHidden = role === identities.seller && order.ascriptionSeller === false
  const phone = maskedPhone(order.customerPhone, isHidden)
  const isForMember = idOf(order.customerId) !== undefined
  /** Whoever orders for himself knows whose it is. */
  const isNamed = isForMember && role !== identities.member
  const isFirms =
    role === identities.seller && Number(order.creatorOrderIdentityType) === identities.projectManager

  return facts([
    { label: '门店单号', value: order.orderNo },
    salesConsultName && seesWholeStore() && { label: '客户经理', value: salesConsultName },
    contractNo && { label: '合同编号', value: contractNo },
    isMonthly && ownerName && { label: '业主姓名', value: ownerName },
    seesCreator && { label: '下单人', value: creatorName },
    isForMember && {
      label: '会员名称',
      value: customerName || '--',
      leads: isNamed,
      beside: { label: '电话', value: phone || '--' },
    },
    isFirms && {
      label: '装饰公司',
      value: [storeName || '--', customerName].filter(Boolean).join(' - ') + (phone && `（${phone}）`),
    },
    { label: '地址', value: withoutDoubledCity(order.shippingAddress) || '无', leads: !isNamed },
    estateInfo && { label: '楼盘', value: estateInfo },
    artLacquerNo && { label: '服务单号', value: artLacquerNo },
  ])
}
