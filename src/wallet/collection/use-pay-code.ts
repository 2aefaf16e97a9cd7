import { onScopeDispose, ref, watch } from 'vue'
import { ignoreFailure, Refusal } from '@/core/server/request'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { forgetPayCode, rememberPayCode, askWhetherToChargeAgain, unsettledPayCodes } from './closed-codes'
import {
  codeKinds,
  findPaymentResult,
  type Charge,
  type CodeKind,
  type CodePayment,
  type PaymentResult,
} from './pay-code'

interface PayCodeOptions {
  /**
   * The kind of the first code, which is created at once. Without it, there is no code until `show` or `renew` is
   * called.
   */
  first?: CodeKind
  paid?: () => void
  paidText?: string
  /** Runs if the payment of the code on the screen has failed or expired. Gets the reason. */
  failed?: (reason: string) => void
}

/**
 * Tells whether the app will notice the end of a payment. "unheard": the last request has failed. "unwatched": the app
 * has stopped asking.
 */
type WatchState = 'watched' | 'unheard' | 'unwatched'

export const unheardText = '暂时查不到付款结果，请勿重复收款！'

/** Asks the server about payments. Returns those that have ended, and whether the server has answered all questions. */
async function askForResults(payments: CodePayment[]) {
  let isHeard = true
  const results = await Promise.all(
    payments.map(payment =>
      findPaymentResult(payment).catch(failure => {
        ignoreFailure(failure)
        isHeard = false
      }),
    ),
  )
  const ends = payments.flatMap(({ orderNumber }, place) => {
    const result = results[place]
    return result ? { orderNumber, result } : []
  })
  return { ends, isHeard }
}

type News = Awaited<ReturnType<typeof askForResults>>

/**
 * Asks the server every three seconds how payments have ended. Stops after some minutes, or when all have ended.
 * Returns a function that stops the questions earlier.
 */
function followPayments(
  { every }: Pick<ReturnType<typeof useView>, 'every'>,
  open: () => CodePayment[],
  report: (watched: WatchState, ends: News['ends']) => void,
) {
  let questions = 90
  let isAsking = false
  let hasEnded = false
  const stopAsking = every(3000, async () => {
    if (isAsking) return
    const payments = open()
    if (!payments.length) return stop()
    if (!questions--) {
      stop()
      return report('unwatched', [])
    }
    isAsking = true
    const { ends, isHeard } = await askForResults(payments)
    isAsking = false
    if (!hasEnded) report(isHeard ? 'watched' : 'unheard', ends)
  })
  function stop() {
    hasEnded = true
    stopAsking()
  }
  return stop
}

export type WatchedPayCode = ReturnType<typeof usePayCode>

/**
 * Creates a code for a charge, and follows its payment. When the payment ends, the phone vibrates. `PayCode.vue` shows
 * the code.
 */
export function usePayCode(
  charge: Charge,
  { first, paid, paidText = '支付成功！', failed }: PayCodeOptions = {},
) {
  const view = useView()
  const kind = ref<CodeKind>(first ?? 'WXQRCODE')
  const result = ref<PaymentResult>()
  const watched = ref<WatchState>('watched')
  const code = useLoad(create, {
    fallback: '获取付款码失败，请重试！',
    later: !first,
    waiting: !first,
  })

  const isSettled = () => !charge.again && result.value?.isPaid === true

  async function create() {
    const { again } = charge
    if (again && !(await askWhetherToChargeAgain(charge, again.payer, view)))
      end({ isPaid: true, text: '支付成功' })
    else if (again || !(await isPaid())) {
      const created = await charge.createCode(kind.value)
      rememberPayCode(charge, created)
      if (!isSettled()) return created
    }
    throw new ActionEnded()
  }

  function end(how: PaymentResult) {
    if (isSettled()) return
    result.value = how
    navigator.vibrate?.(500)
    if (!how.isPaid) return failed?.(how.text)
    stopFollowing()
    toast(paidText)
    paid?.()
  }

  /** Stops asking the server, and ignores an answer that is still on its way. */
  let stopFollowing = () => {}
  onScopeDispose(() => stopFollowing())

  /** Begins to ask the server for the result, for some minutes. */
  function follow() {
    stopFollowing()
    if (isSettled()) return
    watched.value = 'watched'
    const shown = () => (code.data.value && !result.value ? [code.data.value] : [])
    stopFollowing = followPayments(
      view,
      () => (charge.again ? shown() : unsettledPayCodes(charge)),
      (news, ends) => {
        watched.value = news
        ends.forEach(forgetPayCode)
        const own = ends.find(({ orderNumber }) => orderNumber === code.data.value?.orderNumber)
        const last = ends.find(({ result: { isPaid } }) => isPaid) ?? own
        if (last) end(last.result)
      },
    )
  }

  watch(code.data, follow, { flush: 'sync' })
  // Codes from an earlier visit to the screen can still be paid.
  if (!charge.again) follow()

  /**
   * Returns whether one of the codes has been paid, for a charge that is paid only once. Runs `paid` if a payment has
   * come in. Throws if the server can't tell.
   * Call this before the charge is settled in another way.
   */
  async function isPaid() {
    if (isSettled()) return true
    const { ends, isHeard } = await view.still(askForResults(unsettledPayCodes(charge)))
    ends.forEach(forgetPayCode)
    const payment = ends.find(({ result: { isPaid } }) => isPaid)
    if (payment) end(payment.result)
    else if (!isHeard && !isSettled()) throw new Refusal({ code: -1, message: unheardText })
    return isSettled()
  }

  /** Creates a new code of this kind, and returns whether this has succeeded. */
  async function renew(next: CodeKind) {
    if (isSettled()) return false
    kind.value = next
    result.value = undefined
    code.data.value = undefined
    return code.load()
  }

  /** Shows a code of this kind, unless there is one that can still be paid. */
  function show(next: CodeKind) {
    const isShown = next === kind.value && !result.value
    if (isShown && code.loading.value) return
    if (isShown && code.data.value) {
      const app = next === 'H5_CASHIER_VSP_ORG' ? '' : `【${codeKinds[next].app}】`
      return toast(`${app}付款二维码已生成了，请等待付款结果！`)
    }
    void renew(next)
  }

  return { kind, code, result, watched, show, renew, follow, isPaid }
}
