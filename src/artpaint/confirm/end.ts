import { findOpenArtOrders } from '@/core/trade/art-paint'
import { closeScreensOfFinishedTask } from '@/core/entry/close-finished'
import type { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import type { StepExtras } from './step'

// What happens after a payment: the next screen opens first, then the screens that led to the payment close.

type View = Pick<ReturnType<typeof useView>, 'mustBeOpen' | 'open' | 'close' | 'opener'>

/** The screens from which a payment can begin. They close after the payment. */
const finishedViews = [
  'artPaintStore',
  'chooseCustom',
  'artPaintPreBuyList',
  'artPaintPreBuyListIntent',
  'artPaintManager',
  'artPaintGoodsList',
  'proofingDetail',
]

function closePaymentScreens(view: View) {
  view.close()
  closeScreensOfFinishedTask(view, finishedViews)
  // An order's screen stays open if it has unsaved entries.
  findOpenArtOrders().forEach(order => order.unsavedForm || closeView(order))
}

interface Success {
  orderNo: string
  money: number
  paysOnDelivery?: boolean
  /**
   * Somebody else pays, nothing is due, or the customer gets money back. After a last payment, the next screen then
   * offers the satisfaction survey.
   */
  userPaysNothing?: boolean
}

export function openSuccessAndLeave(
  view: View,
  { orderType }: StepExtras,
  { orderNo, money, paysOnDelivery, userPaysNothing }: Success,
) {
  view.mustBeOpen()
  view.open({
    view: 'page/order/orderSuccess',
    extrasobj: {
      orderNo,
      orderType,
      money,
      fromView: userPaysNothing ? 'artPaintSureOrder' : undefined,
      resetTitle: paysOnDelivery || userPaysNothing ? '提交成功' : undefined,
    },
    reOpen: true,
  })
  closePaymentScreens(view)
}

/**
 * Opens the user's orders. The user can pay a new order there later, or see whether an order exists after a request
 * without an answer.
 */
export function openOrdersAndLeave(view: View) {
  view.mustBeOpen()
  view.open({ view: 'page/personal/myOrderList', reOpen: true })
  closePaymentScreens(view)
}
