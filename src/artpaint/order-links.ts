import { openArtOrders } from '@/core/trade/art-paint'
import { openOrder } from '@/orders/open'
import { writeJson } from '@/platform/json'
import type { Opener } from '@/platform/use-view'
import { closeView } from '@/platform/views'

// What belongs to an art-paint order opens from the order itself, from lists, and from each other.

export const openRatings = (view: Opener, depositOrderNo: string | undefined) =>
  view.open({ view: 'page/artPaint/artPaintOwnerRating', extrasobj: { depositOrderNo } })

/** `order` as the user may read it. */
export const openClockIn = (view: Opener, type: 'signIn' | 'signInRecord', order: { fwOrderNo: string }) =>
  view.open({
    view: 'page/artPaint/artPaintWorkerSignin',
    extrasobj: { artLacquerNo: order.fwOrderNo, type, orderInfo: writeJson(order) },
  })

/** The order by which the deposit or another step was paid, for reading. */
export const openPayment = (view: Opener, orderNo: string) => openOrder(view, orderNo, { isButton: 'no' })

/** A repair that was ordered. */
export const openRepair = (view: Opener, repairOrderNo: string | undefined) =>
  view.open({
    view: 'page/artPaint/artPaintRepairDetail',
    extrasobj: { status: 'detail', orderInfo: { repairOrderNo } },
  })

/** Orders a repair; without the order's number the user chooses it there. */
export const openNewRepair = (view: Opener, fwOrderNo?: string) =>
  view.open({
    view: 'page/artPaint/artPaintRepairDetail',
    extrasobj: { status: 'add', orderInfo: fwOrderNo ? { fwOrderNo } : undefined },
  })

/** A request for sample boards. */
export const openBoards = (view: Opener, proofingNo: string) =>
  view.open({ view: 'page/proofing/proofingDetail', extrasobj: { proofingNo } })

/** An order leaves the screen, with the schedule from which it was opened; others stay. */
export function closeArtOrder(fwOrderNo: string) {
  closeView('artPaintWorkSchedule')
  openArtOrders()
    .filter(({ extras }) => String(extras.artLacquerNo) === fwOrderNo)
    .forEach(closeView)
}
