import { orderChanged } from '@/orders/changes'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { LeftPayment } from './payment'

/** What follows once a payment is settled, or may be: the list and the screens of its order show it. */
export function useSettled({ orderNo }: LeftPayment) {
  const view = useView()
  function tellOthers() {
    orderChanged(orderNo)
    view.send(view.opener, 'refreshList')
  }
  function finish(text: string) {
    toast(text)
    tellOthers()
    view.close()
  }
  return { tellOthers, finish }
}
