import { withoutDoubledCity } from '@/address/municipalities'
import { firstId } from '@/core/server/answers'
import { maskedPhone } from '@/core/texts/format'
import { maySeeAllStoreRecords, userHas } from '@/core/rules'
import { identities } from '@/core/user'
import type { Action } from '@/ui/action-buttons'
import { facts } from '@/ui/facts'
import type { RecordState } from '@/ui/status-text'
import type { OrderAction } from '../actions/rules'
import { isCouponOrder, type OrderSummary, type CustomerOrder } from '../order'

/** Returns the remaining time as a text, such as "1天2小时5分". */
export function timeLeftText(milliseconds: number) {
  const minutes = Math.floor(milliseconds / 60_000)
  const hours = Math.floor(minutes / 60)
  const days = hours > 24 ? Math.floor(hours / 24) : 0
  return `${days ? `${days}天` : ''}${hours - days * 24}小时${minutes % 60}分`
}

/** Returns the kind of the order, such as "工程单", and "补货单" if the order adds goods to another one. */
export function orderBadges(order: OrderSummary) {
  const kind = order.isEngineeringOrder
    ? '工程单'
    : isCouponOrder(order)
      ? '产品券'
      : order.fwPayType
        ? '效果单'
        : '普通单'
  return order.priRepmentOrdNo ? [kind, '补货单'] : [kind]
}

const isOver = ({ status }: CustomerOrder) => ['FINISHED', 'CLOSED', 'CANCELED', 'REJECTED'].includes(status)

/**
 * Returns "act" if the user has to pay the order or confirm its receipt, "over" if the order has ended, and otherwise
 * "busy".
 */
export function orderProgress(order: CustomerOrder, allowed: Action<OrderAction>[]): RecordState {
  if (allowed.some(({ id }) => id === 'pay' || id === 'receive')) return 'act'
  return isOver(order) ? 'over' : 'busy'
}

/** `role` is the role of the person whose orders are listed. */
export function orderCardFacts(order: OrderSummary, role: number | undefined) {
  const { salesConsultName, contractNo, ownerName, customerName, storeName, creatorName = '--' } = order
  const { estateInfo, artLacquerNo } = order
  const isMonthly = role === identities.projectManager && userHas('fitCompayType', 'MONTHLY')
  const seesCreator = isMonthly && userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR')
  const isHidden = role === identities.seller && order.ascriptionSeller === false
  const phone = maskedPhone(order.customerPhone, isHidden)
  const isForMember = firstId(order.customerId) !== undefined
  /** Members know their own name, so it only stands out for other users. */
  const isNamed = isForMember && role !== identities.member
  const isFirms =
    role === identities.seller && Number(order.creatorOrderIdentityType) === identities.projectManager

  return facts([
    { label: '门店单号', value: order.orderNo },
    salesConsultName && maySeeAllStoreRecords() && { label: '客户经理', value: salesConsultName },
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
