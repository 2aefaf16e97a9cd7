import { onScopeDispose, ref, watch } from 'vue'
import { ignoreFailure, Refusal } from '@/core/server/request'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { forgetCode, keepCode, mayPayAgain, openCodes } from './closed-codes'
import {
  codeKinds,
  findPaymentResult,
  type Charge,
  type CodeKind,
  type Payment,
  type PaymentResult,
} from './pay-code'

interface PayCodeOptions {
  /** The kind of the code that is there from the start; else there is none before `renew`. */
  first?: CodeKind
  paid?: () => void
  paidText?: string
  /** The code shown last can't be paid any more, for this reason. */
  failed?: (reason: string) => void
}

/** Whether the end of a payment will be noticed: "unheard" when the last question failed, "unwatched" after all of them. */
type Watch = 'watched' | 'unheard' | 'unwatched'

export const unheardText = '暂时查不到付款结果，请勿重复收款！'

/** Which of these payments have ended, and whether all questions were answered. */
async function askAbout(payments: Payment[]) {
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

type News = Awaited<ReturnType<typeof askAbout>>

/**
 * Asks every three seconds what became of payments, for some minutes or until none is open. The function that comes back
 * ends it before.
 */
function followPayments(
  { every }: Pick<ReturnType<typeof useView>, 'every'>,
  open: () => Payment[],
  report: (watched: Watch, ends: News['ends']) => void,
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
    const { ends, isHeard } = await askAbout(payments)
    isAsking = false
    if (!hasEnded) report(isHeard ? 'watched' : 'unheard', ends)
  })
  function stop() {
    hasEnded = true
    stopAsking()
  }
  return stop
}

export type ShownCode = ReturnType<typeof usePayCode>

/** A code of one kind at a time, and what becomes of it, which the user also feels; PayCode.vue draws it. */
export function usePayCode(
  charge: Charge,
  { first, paid, paidText = '支付成功！', failed }: PayCodeOptions = {},
) {
  const view = useView()
  const kind = ref<CodeKind>(first ?? 'WXQRCODE')
  const result = ref<PaymentResult>()
  const watched = ref<Watch>('watched')
  const code = useLoad(create, {
    fallback: '获取付款码失败，请重试！',
    later: !first,
    waiting: !first,
  })

  const isSettled = () => !charge.again && result.value?.isPaid === true

  async function create() {
    const { again } = charge
    if (again && !(await mayPayAgain(charge, again.payer, view))) end({ isPaid: true, text: '支付成功' })
    else if (again || !(await isPaid())) {
      const created = await charge.createCode(kind.value)
      keepCode(charge, created)
      if (!isSettled()) return created
    }
    throw new Ended()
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

  /** Also drops the answer to a question that is still on its way. */
  let stopFollowing = () => {}
  onScopeDispose(() => stopFollowing())

  /** Asks from now on, for some minutes. */
  function follow() {
    stopFollowing()
    if (isSettled()) return
    watched.value = 'watched'
    const shown = () => (code.data.value && !result.value ? [code.data.value] : [])
    stopFollowing = followPayments(
      view,
      () => (charge.again ? shown() : openCodes(charge)),
      (news, ends) => {
        watched.value = news
        ends.forEach(forgetCode)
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
   * For what is paid once: whether one of its codes was paid, which `paid` hears, too. Asked before it is settled in
   * another way; ends what was to follow when nobody knows.
   */
  async function isPaid() {
    if (isSettled()) return true
    const { ends, isHeard } = await view.still(askAbout(openCodes(charge)))
    ends.forEach(forgetCode)
    const payment = ends.find(({ result: { isPaid } }) => isPaid)
    if (payment) end(payment.result)
    else if (!isHeard && !isSettled()) throw new Refusal({ code: -1, message: unheardText })
    return isSettled()
  }

  /** Makes a new code of this kind, and tells whether it is there. */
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
