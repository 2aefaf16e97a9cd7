import type { useView } from '@/platform/use-view'

/** Shows the order by which the deposit or another step was paid, for reading. */
export function openPayment(view: Pick<ReturnType<typeof useView>, 'open' | 'send'>, orderNo: string) {
  // If it is open it comes to the front as it was.
  view.send('myOrderDetail', 'reloadData')
  view.open({ view: 'page/personal/myOrderDetail', extrasobj: { orderNo, isButton: 'no' } })
}
