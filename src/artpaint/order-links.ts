import { findOpenArtOrders } from '@/core/trade/art-paint'
import { openOrderDetail } from '@/orders/open'
import { writeJson } from '@/platform/json'
import type { Opener } from '@/platform/use-view'
import { closeView } from '@/platform/views'

// Opens and closes the screens that belong to an art-paint order.

export const openRatings = (view: Opener, depositOrderNo: string | undefined) =>
  view.open({ view: 'page/artPaint/artPaintOwnerRating', extrasobj: { depositOrderNo } })

/**
 * Opens the screen on which workers clock in, or the list of their clock-ins. `order` must hold only what the
 * user may read.
 */
export const openClockIn = (view: Opener, type: 'signIn' | 'signInRecord', order: { fwOrderNo: string }) =>
  view.open({
    view: 'page/artPaint/artPaintWorkerSignin',
    extrasobj: { artLacquerNo: order.fwOrderNo, type, orderInfo: writeJson(order) },
  })

/** Opens the order with which the deposit or another step was paid. The user can only read it. */
export const openPaymentOrder = (view: Opener, orderNo: string) =>
  openOrderDetail(view, orderNo, { isButton: 'no' })

export const openRepair = (view: Opener, repairOrderNo: string | undefined) =>
  view.open({
    view: 'page/artPaint/artPaintRepairDetail',
    extrasobj: { status: 'detail', orderInfo: { repairOrderNo } },
  })

/** Without an order number, the user chooses the order in the form. */
export const openNewRepair = (view: Opener, fwOrderNo?: string) =>
  view.open({
    view: 'page/artPaint/artPaintRepairDetail',
    extrasobj: { status: 'add', orderInfo: fwOrderNo ? { fwOrderNo } : undefined },
  })

export const openSampleRequest = (view: Opener, proofingNo: string) =>
  view.open({ view: 'page/proofing/proofingDetail', extrasobj: { proofingNo } })

/** Closes the screens of an order, and the schedule from which the order was opened. Other orders stay open. */
export function closeArtOrderScreens(fwOrderNo: string) {
  closeView('artPaintWorkSchedule')
  findOpenArtOrders()
    .filter(({ extras }) => String(extras.artLacquerNo) === fwOrderNo)
    .forEach(closeView)
}
