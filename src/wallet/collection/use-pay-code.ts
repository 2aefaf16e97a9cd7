import { ref, watch } from 'vue'
import { ignoreFailure } from '@/core/request'
import { useLoad } from '@/core/work'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { forgetCode, keepCode, mayCollect } from './closed-codes'
import { createCode, type Collection } from './collection'
import { codeKinds, findPaymentResult, type CodeKind, type PayCode, type PaymentResult } from './pay-code'

/** Whether the end of a payment will be noticed: "unheard" when the last question failed, "unwatched" after all of them. */
type Watch = 'watched' | 'unheard' | 'unwatched'

/**
 * Asks every three seconds what became of a payment, until it has ended or for some minutes. The function that comes back
 * ends it before.
 */
function followPayment(
  { every }: Pick<ReturnType<typeof useView>, 'every'>,
  payment: Pick<PayCode, 'kind' | 'orderNumber'>,
  report: (news: PaymentResult | Watch) => void,
) {
  let questions = 90
  let isAsking = false
  let hasEnded = false
  const stopAsking = every(3000, async () => {
    if (isAsking) return
    if (!questions--) return end('unwatched')
    isAsking = true
    const news = await findPaymentResult(payment).catch(failure => {
      ignoreFailure(failure)
      return 'unheard' as const
    })
    isAsking = false
    if (hasEnded) return
    if (typeof news === 'object') end(news)
    else report(news ?? 'watched')
  })
  function stop() {
    hasEnded = true
    stopAsking()
  }
  function end(news: PaymentResult | Watch) {
    stop()
    report(news)
  }
  return stop
}

export type ShownCode = ReturnType<typeof usePayCode>

/** A code of one kind at a time, and what becomes of it, which the user also feels; PayCode.vue draws it. */
export function usePayCode(collection: Collection, first: CodeKind, paid?: () => void) {
  const view = useView()
  const kind = ref(first)
  const result = ref<PaymentResult>()
  const watched = ref<Watch>('watched')
  const code = useLoad(create, { fallback: '获取付款码失败，请重试！' })

  async function create() {
    if (!(await mayCollect(collection, view))) {
      end({ isPaid: true, text: '支付成功' })
      throw new Ended()
    }
    const created = await createCode(collection, kind.value)
    keepCode(collection, created)
    return created
  }

  function end(how: PaymentResult) {
    result.value = how
    navigator.vibrate?.(500)
    if (!how.isPaid) return
    toast('支付成功！')
    paid?.()
  }

  watch(code.data, (shown, _, onCleanup) => {
    result.value = undefined
    watched.value = 'watched'
    if (!shown) return
    const stop = followPayment(view, shown, news => {
      if (typeof news === 'string') return void (watched.value = news)
      forgetCode(shown)
      end(news)
    })
    onCleanup(stop)
  })

  /** Shows a code of this kind, unless there is one that can still be paid. */
  function show(next: CodeKind) {
    const isShown = next === kind.value && !result.value
    if (isShown && code.loading.value) return
    if (isShown && code.data.value) {
      const app = next === 'H5_CASHIER_VSP_ORG' ? '' : `【${codeKinds[next].app}】`
      return toast(`${app}付款二维码已生成了，请等待付款结果！`)
    }
    kind.value = next
    code.data.value = undefined
    void code.load()
  }

  return { kind, code, result, watched, show }
}
