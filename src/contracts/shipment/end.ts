import { closeScreensOfFinishedTask } from '@/core/entry/close-finished'
import type { useView } from '@/platform/use-view'

// Ends a shipment: opens the next screen, then closes those that led to the shipment. The material list and the served
// customer stay as they are, as a shipment doesn't use them.

/** The views to close after a shipment. They lead to the finished shipment, or show the contract's old data. */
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
  closeScreensOfFinishedTask(view, finishedViews)
}

interface Success {
  orderNo: string
  money: number
  /** True if the customer pays the driver, or gets money back. */
  isUnpaid: boolean
}

export function showShipmentSuccess(view: View, { orderNo, money, isUnpaid }: Success) {
  const resetTitle = isUnpaid ? ('提交成功' as const) : undefined
  view.open({ view: 'page/order/orderSuccess', extrasobj: { orderNo, money, resetTitle }, reOpen: true })
  leaveShipment(view)
}

/**
 * Opens the list of orders, where the user can pay later. The shipment stays open if it may not have been ordered: the
 * user can then go back and try again.
 */
export function showOrdersAfterShipment(view: View, { isCertain = true } = {}) {
  view.open({ view: 'page/personal/myOrderList', reOpen: true })
  if (isCertain) leaveShipment(view)
}
