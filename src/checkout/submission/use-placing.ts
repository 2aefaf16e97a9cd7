import { shallowRef } from 'vue'
import { numberIn } from '@/core/server/answers'
import { riseText } from '@/core/money/known-price'
import { send } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { readPayable, type CreatedOrder, type Payable, type PayOutcome } from '@/payment/payable'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { useSecondOrder } from './second-try'

interface OrderRequest {
  path: string
  fields: object
  timeout?: number
  /** What the user takes to be due then; nothing where he sees no amount, or where the server names another one. */
  due?: number
}

/** What each kind of order does in its own way, from the request on. */
interface Placing {
  orders: ReturnType<typeof useSecondOrder>
  /** The server takes no order like this. */
  refused: () => unknown
  /** There may be an order, but no answer came. */
  unanswered: () => unknown
  /** There is an order, whatever else the answer says. */
  placed?: () => unknown
  /** An order is due unless it says that nothing is left to pay; others only if they say so. */
  isDueUnlessPaid?: boolean
  /** False: what is due is paid elsewhere, or by somebody else. */
  paysNow: () => boolean
  /** `isUnpaid` tells how a payment ended; it is missing where there was none. */
  showSuccess: (orderNo: string, money: number, isUnpaid?: boolean) => unknown
  showOrders: () => unknown
}

/** Places an order, once. From then on `payable` stands for what is to be paid; `leave` takes how the payment ended. */
export function usePlacing({ orders, ...own }: Placing) {
  const view = useView()
  const payable = shallowRef<Payable>()

  const { run: place } = useAction(
    async ({ path, fields, timeout, due }: OrderRequest, toPayable: (created: Payable) => Payable) => {
      view.mustBeOpen()
      const { envelope } = await orders.create(() => send<CreatedOrder>(path, fields, { timeout }))
      const { code, message, content } = readPayable(envelope)
      if (code !== 0) {
        own.refused()
        return alert(message || '订单提交失败，请重试！')
      }
      own.placed?.()
      const { orderNumber, isPayUp } = content ?? {}
      // It is there, whatever else the answer says.
      if (!orderNumber) return own.showOrders()
      const amountPayable = numberIn(content?.amountPayable)
      const rise = !isPayUp && riseText(due, amountPayable)
      if (rise) await alert(rise)
      const isDue = (own.isDueUnlessPaid ? isPayUp !== true : isPayUp === false) && own.paysNow()
      if (!isDue) {
        toast('订单提交成功！！！')
        return own.showSuccess(orderNumber, 0)
      }
      if (amountPayable === undefined) return own.showOrders()
      payable.value = toPayable({ ...content, orderNumber, amountPayable })
    },
    { unanswered: own.unanswered },
  )

  function leave(outcome: PayOutcome) {
    const { orderNumber, amountPayable } = payable.value!
    const isUnpaid = outcome === 'onDelivery'
    if (outcome === 'paid' || isUnpaid) own.showSuccess(orderNumber, amountPayable, isUnpaid)
    else own.showOrders()
  }

  return { place, payable, leave }
}
