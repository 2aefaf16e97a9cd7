import { computed, ref, watchEffect, type ShallowRef } from 'vue'
import { TransportFailure } from '@/core/server/exchange'
import { webFailureText, webAnswerOrNothing } from '../back-end'
import { isBrowserOf } from '../browser'
import { safeStorage } from '../kept'
import { loadPayableOrder, type PayLink, type PayableOrder } from './order'
import { preparePayment, offeredPayWays, unpreparedText } from './payment'
import { loadWeChatPaymentFunction, payInWeChat } from './wechat'

const outcomes = {
  ok: '支付成功！',
  cancel: '用户取消支付！',
  fail: '支付失败！',
  unclear: '没有收到微信的支付结果，请勿重复支付！',
}
const unansweredText = '没有收到支付请求的答复，请核对订单状态后再支付，以免重复支付！'

/** An order usually shows a payment within this time, in milliseconds. */
const usualDelay = 2 * 60_000

/**
 * Takes payments for an order, one at a time. After a possible payment, the next one is blocked until the order shows
 * the first one. If this takes unusually long, the payer decides whether to pay again.
 */
export function useLinkPayment(
  link: PayLink,
  order: ShallowRef<PayableOrder | undefined>,
  load: () => Promise<void>,
) {
  const isPaying = ref(false)
  const message = ref('')

  // Stored in the browser: the payer may close the page after the payment, and open the link again from the chat.
  const key = `paid ${link.orderNo}`
  const kept = safeStorage('localStorage')
  /** The time of a payment that the browser couldn't store. */
  let unstoredPayment = 0
  const lastPaymentTime = () => unstoredPayment || Number(kept.get(key))
  const paidAt = ref(lastPaymentTime())
  function notePayment(time: number) {
    paidAt.value = time
    if (!time) kept.remove(key)
    unstoredPayment = !time || kept.set(key, String(time)) ? 0 : time
  }

  const now = ref(Date.now())
  const isUnconfirmed = computed(() => paidAt.value > 0 && order.value?.status === 'UNPAID')
  const isOverdue = computed(() => isUnconfirmed.value && now.value > paidAt.value + usualDelay)
  const isConfirming = computed(() => isUnconfirmed.value && !isOverdue.value && !isPaying.value)

  let isLooking = false
  /** Loads the order again while the old state is still shown. */
  async function refreshOrder() {
    if (isLooking) return
    isLooking = true
    const shown = order.value
    const found = await webAnswerOrNothing(() => loadPayableOrder(link))
    // If the page has loaded the order again meanwhile, that state is newer.
    if (found && order.value === shown) order.value = found
    now.value = Date.now()
    isLooking = false
  }
  watchEffect(onCleanup => {
    if (!isUnconfirmed.value) return
    const timer = setInterval(refreshOrder, 3000)
    onCleanup(() => clearInterval(timer))
  })
  watchEffect(() => {
    if (order.value?.status === 'CANCELED') notePayment(0)
  })

  const ways = offeredPayWays()
  const way = ref(ways.length > 1 ? undefined : ways[0]?.way)

  async function pay() {
    if (isPaying.value || !order.value) return
    if (!way.value) {
      message.value = '请选择支付方式！'
      return
    }
    if (way.value === 'WX' && !isBrowserOf('micromessenger')) {
      message.value = '请在微信中打开哦！'
      return
    }
    // The payer may have paid on the same page in another window.
    paidAt.value = lastPaymentTime()
    if (isConfirming.value) return
    isPaying.value = true
    const before = paidAt.value
    let isAnswered = true
    try {
      const [payment, sheet] = await Promise.all([
        preparePayment(link, order.value, way.value),
        loadWeChatPaymentFunction(),
      ])
      // Stored before the payment starts: WeChat may take the money without an answer to the page.
      notePayment(Date.now())
      const outcome = await payInWeChat(payment, sheet)
      // Replaces the stored time by the end of the payment, as the payer may have taken long: `usualDelay` counts from
      // then. If nothing was paid, restores the time from before.
      notePayment(outcome === 'cancel' || outcome === 'fail' ? before : Date.now())
      message.value = outcomes[outcome ?? 'unclear']
    } catch (error) {
      isAnswered = !(error instanceof TransportFailure)
      message.value = isAnswered ? webFailureText(error, unpreparedText) : unansweredText
    }
    isPaying.value = false
    // If no answer came, the payer must see the state of the order before another payment.
    void (isAnswered ? refreshOrder() : load())
  }

  return { ways, way, pay, isPaying, isConfirming, isOverdue, message }
}
