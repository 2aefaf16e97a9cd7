import { inject } from 'vue'
import { closeScreensOfFinishedTask } from '@/core/entry/close-finished'
import { withoutBreaks } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { post, Refusal, readWithFreshToken } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { endServiceForOneOrder } from '@/core/user/staff'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView, viewKey } from '@/platform/use-view'
import { askBeforeLosingEntries } from '@/platform/views'
import { saveOrderEffects, effectChangeProblem, mustHaveEffects } from '../goods-change'
import { isIntentOrder, loadOrderByNumber } from '../order'
import {
  confirmMissingSeller,
  designerAndSellerFields,
  designerRebateFields,
  designerRebateProblem,
} from './people'
import { remarkProblem } from './problems'
import type { PaymentStep } from './step'

/** Adds the chosen effects to an intent order. The customer pays nothing. */
export function useIntentOrderEffectsSubmission(step: PaymentStep, goToField: (field: string) => void) {
  const view = useView()
  const shown = inject(viewKey)!
  const { orderInfo, list = [], depositOrderNo = '' } = step.extras
  const fwOrderNo = orderInfo?.fwOrderNo ?? ''
  /** Whether the server has saved the effects. Sending them again would add them twice. */
  let hasEffects = false

  const { run: update } = useAction(
    async () => {
      const problem = designerRebateProblem(step) ?? remarkProblem(step)
      if (problem?.field) goToField(problem.field)
      if (problem) return toast(problem.text)
      if (!(await confirmMissingSeller(view, step))) return
      await mustHaveEffects(list)
      const text = effectChangeProblem(list)
      if (text) return toast(text)
      if (!hasEffects) {
        await mustStillBeIntent()
        await withDefaultReason(saveOrderEffects(fwOrderNo, [...list, ...step.fee]), '更新效果商品失败!')
      }
      hasEffects = true
      await post('/app/artLacquer/submitArtOrderInfo', orderInfoFields(step), {
        timeout: settings.longRequestTimeout,
      })
      toast('意向单更新成功！')
      leave()
    },
    // Without an answer the form closes: only the order itself shows whether it has the effects.
    { changes: ['artOrder', fwOrderNo], unanswered: () => hasEffects || leave() },
  )

  /** Refuses to continue if another person has added effects to the order: the user's effects would overwrite them. */
  async function mustStillBeIntent() {
    const order = await readWithFreshToken(() => loadOrderByNumber(fwOrderNo))
    if (!order || isIntentOrder(order)) return
    leave()
    throw new Refusal({ code: 0, message: '订单状态已变更，请核对后再操作！' })
  }

  // After the effects are saved, turning back also closes the screens that show the order without them.
  view.onBack(
    () => askBeforeLosingEntries([shown], leave),
    () => hasEffects,
  )

  function leave() {
    endServiceForOneOrder()
    closeScreensOfFinishedTask(view, [
      'artPaintGoodsList',
      'artPaintPreBuyList',
      'artPaintStore',
      'chooseCustom',
    ])
    view.close()
  }

  const orderInfoFields = (one: PaymentStep) => ({
    ...me(),
    fwOrderNo,
    orderNo: depositOrderNo,
    ...designerAndSellerFields(one),
    tessaryMoney: '',
    rebateType: '',
    ...designerRebateFields(one),
    remark: withoutBreaks(one.remark),
    recommender: '',
    recommenderPhone: '',
  })

  return update
}
