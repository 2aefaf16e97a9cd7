import { openOrderOrReturn, openOrderDetail, openReturnDetail } from '@/orders/open'
import type { Opener } from '@/platform/use-view'

const withoutButtons = { noButton: 1 }

/** Opens the order, return or requisition that has changed an account's balance. The user can only look at it. */
export const openDocument = {
  order: (view: Opener, orderNo: string) => openOrderDetail(view, orderNo, withoutButtons),
  return: (view: Opener, orderNo: string) => openReturnDetail(view, orderNo, withoutButtons),
  orderOrReturn: (view: Opener, orderNo: string) => openOrderOrReturn(view, orderNo, withoutButtons),
  requisition: (view: Opener, orderNo: string) =>
    view.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo, titleName: '要货单' } }),
}

export type DocumentKind = keyof typeof openDocument
