import { shallowRef } from 'vue'
import { parseNumber } from '@/core/server/answers'
import { priceRiseProblem } from '@/core/money/known-price'
import { postAllowingRefusal } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { withParsedPaymentFields, type CreatedOrder, type Payable, type PayOutcome } from '@/payment/payable'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { useOrderCreationWithoutDuplicates } from './second-try'

interface OrderRequest {
  path: string
  fields: object
  timeout?: number
  /**
   * The amount that the user expects to pay. Missing if the user sees no amount, or if the server will name
   * another one.
   */
  due?: number
}

/** What each kind of order does differently when an order is sent. */
interface Placing {
  orders: ReturnType<typeof useOrderCreationWithoutDuplicates>
  refused: () => unknown
  /** Called if no answer came: the order may exist. */
  unanswered: () => unknown
  /** Called once the order exists, even if the rest of the answer can't be used. */
  placed?: () => unknown
  /**
   * True: the user must pay unless the server says that the order is paid. False: the user must pay only if the server
   * says that the order is unpaid.
   */
  isDueUnlessPaid?: boolean
  /** Returns false if the order is paid elsewhere, or by somebody else. */
  paysNow: () => boolean
  /**
   * Opens the screen for a placed order. `isUnpaid` is true if the customer pays on delivery, and missing if there was
   * no payment.
   */
  showSuccess: (orderNo: string, money: number, isUnpaid?: boolean) => unknown
  showOrders: () => unknown
}

/**
 * Sends an order, at most once. Then `payable` is the order to pay, and `leave` must be called with the
 * outcome of the payment.
 */
export function useOrderSending({ orders, ...own }: Placing) {
  const view = useView()
  const payable = shallowRef<Payable>()

  const { run: place } = useAction(
    async ({ path, fields, timeout, due }: OrderRequest, toPayable: (created: Payable) => Payable) => {
      view.mustBeOpen()
      const { envelope } = await orders.create(() =>
        postAllowingRefusal<CreatedOrder>(path, fields, { timeout }),
      )
      const { code, message, content } = withParsedPaymentFields(envelope)
      if (code !== 0) {
        own.refused()
        return alert(message || '订单提交失败，请重试！')
      }
      own.placed?.()
      const { orderNumber, isPayUp } = content ?? {}
      // The order exists even if the answer lacks its number.
      if (!orderNumber) return own.showOrders()
      const amountPayable = parseNumber(content?.amountPayable)
      const rise = !isPayUp && priceRiseProblem(due, amountPayable)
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
