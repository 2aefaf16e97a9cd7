import { closeView, openview } from '@/platform/views'
import type { StepExtras } from './step'

// How a step ends. The next screen stands before those close that led here.

/** From where an order can begin, or what led to one that exists. */
const finishedViews = [
  'artPaintStore',
  'chooseCustom',
  'artPaintSureOrder',
  'artPaintDetail',
  'artPaintDetail-Work',
  'artPaintPreBuyList',
  'artPaintPreBuyListIntent',
  'artPaintManager',
  'artPaintGoodsList',
  'proofingDetail',
]

function leaveStep() {
  for (const id of finishedViews) closeView(id)
}

interface Success {
  orderNo: string
  money: number
  /** Nothing was paid: somebody else will, the driver collects it, or the customer gets money back. */
  isUnpaid?: boolean
  /** Offers the owner the survey once the tail is settled. */
  isLeft?: boolean
}

export function showSuccess({ orderType }: StepExtras, { orderNo, money, isUnpaid, isLeft }: Success) {
  openview({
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
  leaveStep()
}

/** The user finds his order there, to be paid later; or whether there is one. */
export function showOrders() {
  openview({ view: 'page/personal/myOrderList', reOpen: true })
  leaveStep()
}
