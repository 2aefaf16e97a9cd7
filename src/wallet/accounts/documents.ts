import { openByNumber, openOrder, openReturn } from '@/orders/open'
import type { Opener } from '@/platform/use-view'

const onlyShown = { noButton: 1 }

/** The ways to what can stand behind a change of an account, to be looked at only. */
export const openDocument = {
  order: (view: Opener, orderNo: string) => openOrder(view, orderNo, onlyShown),
  return: (view: Opener, orderNo: string) => openReturn(view, orderNo, onlyShown),
  orderOrReturn: (view: Opener, orderNo: string) => openByNumber(view, orderNo, onlyShown),
  requisition: (view: Opener, orderNo: string) =>
    view.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo, titleName: '要货单' } }),
}

export type DocumentKind = keyof typeof openDocument
