import { closeFinished } from '@/core/entry/close-finished'
import type { useView } from '@/platform/use-view'

// How a shipment ends. The next screen stands before those close that led here. The material list and the customer served
// have nothing to do with it, and stay.

/** From where a shipment can begin, and screens that would show the contract as it was. */
const finishedViews = [
  'contractCart',
  'contractDetail',
  'contractOrderDetail',
  'contractGoodsList',
  'contractmanager',
  'order',
  'chooseGift',
  'chooseCustom',
]

type View = Pick<ReturnType<typeof useView>, 'open' | 'close' | 'opener'>

function leaveShipment(view: View) {
  view.close()
  closeFinished(view, finishedViews)
}

interface Success {
  orderNo: string
  money: number
  /** Nothing was paid: the driver collects it, or the customer gets money back. */
  isUnpaid: boolean
}

export function showSuccess(view: View, { orderNo, money, isUnpaid }: Success) {
  const resetTitle = isUnpaid ? ('提交成功' as const) : undefined
  view.open({ view: 'page/order/orderSuccess', extrasobj: { orderNo, money, resetTitle }, reOpen: true })
  leaveShipment(view)
}

/** The user finds his order there, to be paid later. Where he must see first whether there is one, he can turn back. */
export function showOrders(view: View, { isCertain = true } = {}) {
  view.open({ view: 'page/personal/myOrderList', reOpen: true })
  if (isCertain) leaveShipment(view)
}
