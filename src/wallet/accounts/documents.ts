import type { useView } from '@/platform/use-view'

/** What can stand behind a change of an account. */
export type DocumentKind = 'order' | 'return' | 'requisition'

/** Shows it to be looked at only. */
export function openDocument(
  view: Pick<ReturnType<typeof useView>, 'open'>,
  kind: DocumentKind,
  orderNo: string,
) {
  if (kind === 'requisition')
    view.open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo, titleName: '要货单' } })
  else
    view.open({
      view: kind === 'return' ? 'page/personal/myOrderRTdetail' : 'page/personal/myOrderDetail',
      extrasobj: { orderNo, noButton: 1 },
    })
}

/** The numbers of returns have a T in them. */
export const kindOfNumber = (orderNo: string): DocumentKind => (orderNo.includes('T') ? 'return' : 'order')
