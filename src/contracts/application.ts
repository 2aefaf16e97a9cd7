import { dateOnly } from '@/core/texts/dates'
import { shipmentsLeft, type Contract } from './contract'
import { isPresale, remainingQuantityOfValidGoods } from './shipment-rules'

// Checks whether the user can begin the next shipment of a contract.

/** Why nothing can be shipped at the moment, or what the user must decide first. */
export type ShipmentObstacle =
  | { kind: 'closed'; text: string }
  /** An order is being cancelled, so the remaining quantities will change within minutes. */
  | { kind: 'cancelling'; text: string }
  /** Earlier orders have not been shipped yet. The user decides whether to order more. */
  | { kind: 'waiting'; text: string }

export function findShipmentObstacle(contract: Contract, now = new Date()): ShipmentObstacle | undefined {
  const closed = closedReason(contract, dateOnly(now))
  if (closed) return { kind: 'closed', text: closed }

  const numbers = (status: string) =>
    contract.contractShipmentResponseList
      .filter(({ orderStatus }) => orderStatus === status)
      .map(({ orderNumber }) => `【${orderNumber ?? '-'}】`)
      .join('、')
  const [cancelling, waiting] = [numbers('取消中'), numbers('待发货')]
  if (cancelling)
    return {
      kind: 'cancelling',
      text: `您还有订单${cancelling}处于【取消中】状态，请您稍后再试（发起取消订单后，5分钟内完成取消）！`,
    }
  if (waiting)
    return {
      kind: 'waiting',
      text: `您还有订单${waiting}处于【待发货】状态，请确认是否继续出货？（如取消使用信用额度支付的订单，须按下单日期从近到远依次取消）`,
    }
  return undefined
}

/** Returns why the contract allows no shipment, or an empty text. A missing date sets no limit. */
function closedReason(contract: Contract, today: string) {
  const [start, end, deadline] = [
    contract.contractStartTime,
    contract.contractEndTime,
    contract.deliveryEndTime,
  ].map(dateOnly)
  if (end && end < today) return `您的合同结束日期为：${end}，该合同已失效，不能操作出货！`
  if (start && start > today) return `您的合同生效日期为：${start}，请您在合同生效后出货！`
  if (deadline && deadline < today) return `您的提货截止日期为：${deadline}，已经过了截止日期，您不能出货了！`
  // Presale goods can be shipped even if no shipments are left: their shipments aren't counted.
  if (
    !shipmentsLeft(contract) &&
    !remainingQuantityOfValidGoods(contract.contractGoodsResponseList.filter(isPresale))
  )
    return '您的剩余出货次数为0，不能出货了，如有疑问请咨询客服人员！'
  return ''
}
