import { inject } from 'vue'
import { closeFinished } from '@/core/entry/close-finished'
import { withoutBreaks } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { post, Refusal, withFreshToken } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { endServiceForOneOrder } from '@/core/user/staff'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView, viewKey } from '@/platform/use-view'
import { endByUser } from '@/platform/views'
import { changeGoods, changeProblem, needEffects } from '../goods-change'
import { isIntent, loadOrderByNumber } from '../order'
import { hasSeller, peopleFields, rebateFields, rebateProblem } from './people'
import { remarkProblem } from './problems'
import type { Step } from './step'

/** Gives an intent order its effects. Nothing is paid. */
export function useUpdate(step: Step, missing: (field: string) => void) {
  const view = useView()
  const shown = inject(viewKey)!
  const { orderInfo, list = [], depositOrderNo = '' } = step.extras
  const fwOrderNo = orderInfo?.fwOrderNo ?? ''
  /** Once they are saved, the order would get them a second time. */
  let hasEffects = false

  const { run: update } = useAction(
    async () => {
      const problem = rebateProblem(step) ?? remarkProblem(step)
      if (problem?.field) missing(problem.field)
      if (problem) return toast(problem.text)
      if (!(await hasSeller(view, step))) return
      await needEffects(list)
      const text = changeProblem(list)
      if (text) return toast(text)
      if (!hasEffects) {
        await mustBeOpen()
        await saidIfRefused(changeGoods(fwOrderNo, [...list, ...step.fee]), '更新效果商品失败!')
      }
      hasEffects = true
      await post('/app/artLacquer/submitArtOrderInfo', infoOf(step), { timeout: settings.isLongTimeOut })
      toast('意向单更新成功！')
      leave()
    },
    // Only the order itself tells whether it has got its effects.
    { changes: ['artOrder', fwOrderNo], unanswered: () => hasEffects || leave() },
  )

  /** These effects would replace those that somebody else has chosen for the order meanwhile. */
  async function mustBeOpen() {
    const order = await withFreshToken(() => loadOrderByNumber(fwOrderNo))
    if (!order || isIntent(order)) return
    leave()
    throw new Refusal({ code: 0, message: '订单状态已变更，请核对后再操作！' })
  }

  // Neither the budget beneath nor the order's detail know yet that the order has its effects.
  view.onBack(
    () => endByUser([shown], leave),
    () => hasEffects,
  )

  function leave() {
    endServiceForOneOrder()
    closeFinished(view, ['artPaintGoodsList', 'artPaintPreBuyList', 'artPaintStore', 'chooseCustom'])
    view.close()
  }

  const infoOf = (one: Step) => ({
    ...me(),
    fwOrderNo,
    orderNo: depositOrderNo,
    ...peopleFields(one),
    tessaryMoney: '',
    rebateType: '',
    ...rebateFields(one),
    remark: withoutBreaks(one.remark),
    recommender: '',
    recommenderPhone: '',
  })

  return update
}
