import { computed, ref, watchEffect, type ShallowRef } from 'vue'
import { TransportFailure } from '@/core/server/exchange'
import { failureWords, orNothing } from '../back-end'
import { isIn } from '../browser'
import { keptIn } from '../kept'
import { findOrder, type OrderLink, type PayableOrder } from './order'
import { preparePayment, payWays, unprepared } from './payment'
import { findSheet, payInWeChat } from './wechat'

const outcomes = {
  ok: '支付成功！',
  cancel: '用户取消支付！',
  fail: '支付失败！',
  unclear: '没有收到微信的支付结果，请勿重复支付！',
}
const unanswered = '没有收到支付请求的答复，请核对订单状态后再支付，以免重复支付！'

/** How long a payment usually needs at most until the order shows it. */
const patience = 2 * 60_000

/**
 * Pays an order, one payment at a time. Once somebody may have paid, there is no second payment until the order shows the
 * first one, or for so long that he has to decide himself.
 */
export function usePayment(
  link: OrderLink,
  order: ShallowRef<PayableOrder | undefined>,
  load: () => Promise<void>,
) {
  const isPaying = ref(false)
  const message = ref('')

  // Whoever closes the page after paying opens the link again from the chat.
  const key = `paid ${link.orderNo}`
  const kept = keptIn('localStorage')
  /** What the browser does not keep, the page remembers as long as it is open. */
  let unstored = 0
  const notedPayment = () => unstored || Number(kept.get(key))
  const paidAt = ref(notedPayment())
  function notePayment(time: number) {
    paidAt.value = time
    if (!time) kept.remove(key)
    unstored = !time || kept.set(key, String(time)) ? 0 : time
  }

  const now = ref(Date.now())
  const isUnconfirmed = computed(() => paidAt.value > 0 && order.value?.status === 'UNPAID')
  const isOverdue = computed(() => isUnconfirmed.value && now.value > paidAt.value + patience)
  const isConfirming = computed(() => isUnconfirmed.value && !isOverdue.value && !isPaying.value)

  let isLooking = false
  /** Brings the order up to date while it is shown. */
  async function look() {
    if (isLooking) return
    isLooking = true
    const shown = order.value
    const found = await orNothing(() => findOrder(link))
    // What has been loaded anew meanwhile is newer.
    if (found && order.value === shown) order.value = found
    now.value = Date.now()
    isLooking = false
  }
  watchEffect(onCleanup => {
    if (!isUnconfirmed.value) return
    const timer = setInterval(look, 3000)
    onCleanup(() => clearInterval(timer))
  })
  watchEffect(() => {
    if (order.value?.status === 'CANCELED') notePayment(0)
  })

  const ways = payWays()
  const way = ref(ways.length > 1 ? undefined : ways[0]?.way)

  async function pay() {
    if (isPaying.value || !order.value) return
    if (!way.value) {
      message.value = '请选择支付方式！'
      return
    }
    if (way.value === 'WX' && !isIn('micromessenger')) {
      message.value = '请在微信中打开哦！'
      return
    }
    // He may have the link open twice.
    paidAt.value = notedPayment()
    if (isConfirming.value) return
    isPaying.value = true
    const before = paidAt.value
    let isAnswered = true
    try {
      const [payment, sheet] = await Promise.all([preparePayment(link, order.value, way.value), findSheet()])
      // WeChat may take the money and the page never hear of it.
      notePayment(Date.now())
      const outcome = await payInWeChat(payment, sheet)
      // Whoever has taken his time in the sheet waits as long for the order as others.
      notePayment(outcome === 'cancel' || outcome === 'fail' ? before : Date.now())
      message.value = outcomes[outcome ?? 'unclear']
    } catch (error) {
      isAnswered = !(error instanceof TransportFailure)
      message.value = isAnswered ? failureWords(error, unprepared) : unanswered
    }
    isPaying.value = false
    // Without an answer he sees how the order is before he can pay again.
    void (isAnswered ? look() : load())
  }

  return { ways, way, pay, isPaying, isConfirming, isOverdue, message }
}
