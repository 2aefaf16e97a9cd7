import { openArtOrders } from '@/core/trade/art-paint'
import { closeFinished } from '@/core/entry/close-finished'
import type { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import type { StepExtras } from './step'

// How a step ends. The next screen stands before those close that led here.

type View = Pick<ReturnType<typeof useView>, 'mustBeOpen' | 'open' | 'close' | 'opener'>

/** From where an order can begin, or what led to one that exists. */
const finishedViews = [
  'artPaintStore',
  'chooseCustom',
  'artPaintPreBuyList',
  'artPaintPreBuyListIntent',
  'artPaintManager',
  'artPaintGoodsList',
  'proofingDetail',
]

function leaveStep(view: View) {
  view.close()
  closeFinished(view, finishedViews)
  // One in which the user has entered something stays.
  openArtOrders().forEach(order => order.keeper || closeView(order))
}

interface Success {
  orderNo: string
  money: number
  /** Nothing was paid: somebody else will, the driver collects it, or the customer gets money back. */
  isUnpaid?: boolean
  /** Offers the owner the survey once the tail is settled. */
  isLeft?: boolean
}

export function showSuccess(
  view: View,
  { orderType }: StepExtras,
  { orderNo, money, isUnpaid, isLeft }: Success,
) {
  view.mustBeOpen()
  view.open({
    view: 'page/order/orderSuccess',
    extrasobj: {
      orderNo,
      orderType,
      money,
      fromView: isLeft ? 'artPaintSureOrder' : undefined,
      resetTitle: isUnpaid || isLeft ? '提交成功' : undefined,
    },
    reOpen: true,
  })
  leaveStep(view)
}

/** The user finds his order there, to be paid later; or whether there is one. */
export function showOrders(view: View) {
  view.mustBeOpen()
  view.open({ view: 'page/personal/myOrderList', reOpen: true })
  leaveStep(view)
}
