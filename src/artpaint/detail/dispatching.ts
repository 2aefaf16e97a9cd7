import type { ArtLine } from '@/core/trade/art-lines'
import { withDefaultReason } from '@/core/server/refusals'
import { post, readWithFreshToken } from '@/core/server/request'
import { me } from '@/core/user'
import { tidyRemark } from '@/core/texts/format'
import { alert, toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { writeJson } from '@/platform/json'
import type { useView } from '@/platform/use-view'
import { changeDispatchers } from '@/popups/lists'
import type { StaffMember } from '@/popups/list-picker/workers'
import type { EffectLine } from '../cart'
import { hasRepairDispatch } from '../dispatch'
import { incompleteEffects } from '../goods-change'
import type { ArtPaintOrder, DispatchKind } from '../order'
import { isSameOrderLine } from '../order-lines'
import { closeArtOrderScreens } from '../order-links'
import { checkWorkForm, workerFields, type LineWork, type WorkMode } from '../work-form'
import type { OrderRights } from './actions'
import { depositOrderNumber, draftEffects, type ArtOrderDraft } from './draft'
import { mustHaveOrderEffects } from './effects'
import { mustConfirm } from './order-steps'
import { saveEffects, saveSurcharges } from './saving'
import { endActionAndScrollTo, workBlocks, mustHaveWorkForm } from './work-blocks'

// Sends workers to an order, and changes who is responsible for sending them.

type View = ReturnType<typeof useView>

/** Workers who are sent to an order for one product line. Days that this kind of visit doesn't have are empty. */
export interface Dispatch {
  companyFlag?: ArtLine
  fwOrderNo: string
  fwDispatchType: DispatchKind
  remark: string
  baseInspectTime: string
  constructTime: string
  finish: string
  constructorIds?: string
  constructorNames?: string
  constructorPhones?: string
  workerGroupId?: number | string
  workerGroupName?: string
}

const sendDispatches = (path: string, dispatches: Dispatch[]) =>
  withDefaultReason(post(path, { ...me(), dispatchedWorkerInfo: writeJson(dispatches) }), '派工失败，请重试!')

/** Replaces the workers who were sent, or changes their days. */
export const updateDispatches = (dispatches: Dispatch[]) =>
  sendDispatches('/app/artLacquer/changeDeliveryWorkInfo', dispatches)

function newDispatch(order: ArtPaintOrder, mode: WorkMode, block: LineWork): Dispatch {
  const { line, start, end, remark } = block
  const { group, ids, names, phones } = workerFields(block)
  const isInspection = mode === 'dispatchInspection'
  const repair = hasRepairDispatch(order) ? 'CHANGE_REPAIR_WORKER' : 'REPAIR_WORKER'
  return {
    companyFlag: line,
    fwOrderNo: order.fwOrderNo,
    fwDispatchType: isInspection ? 'DISTRIBUTION' : mode === 'dispatchWork' ? 'DISPATCHED_WORKER' : repair,
    remark: tidyRemark(remark),
    baseInspectTime: isInspection ? start : '',
    constructTime: isInspection ? '' : start,
    finish: isInspection ? start : end,
    constructorIds: ids,
    constructorNames: names,
    constructorPhones: phones,
    ...group,
  }
}

/** First saves what the user has changed in the order. */
export async function dispatchWorkers(view: View, draft: ArtOrderDraft, rights: OrderRights) {
  await mustHaveOrderEffects(view, draft, rights)
  const work = mustHaveWorkForm(rights)
  const { mode } = work
  const { complete, fault } = checkWorkForm(mode, workBlocks(draft, work))
  if (fault) endActionAndScrollTo(draft, fault)
  if (mode === 'dispatchInspection') await saveCompleteEffects(draft)
  await saveSurcharges(draft, '附加费修改失败，请重新提交!')

  const dispatches = complete.map(block => newDispatch(draft.order, mode, block))
  if (mode === 'dispatchRepair' && hasRepairDispatch(draft.order)) await updateDispatches(dispatches)
  else await sendDispatches('/app/artLacquer/addDeliveryWorkInfo', dispatches)
  toast('派工成功！')
  draft.work = {}
  if (!draft.order.sellerDispatch) closeArtOrderScreens(draft.order.fwOrderNo)
}

/**
 * Saves the effects before an inspection, because their planned areas then become the areas of the order.
 * The order would lose effects without a colour or an area. If there are any, the app first asks whether to leave them
 * out. If the user hasn't changed any effect, it doesn't ask, and saves nothing.
 */
async function saveCompleteEffects(draft: ArtOrderDraft) {
  const open = incompleteEffects(draftEffects(draft))
  if (open.length && !draft.effects) return
  const names = open.map(({ goodsName }) => goodsName).join('、')
  const question = `${names}中，基检信息不完整，继续派工将不保存这些商品，是否继续？`
  if (open.length) await mustConfirm(question, '继续派工', '补充信息')
  const isComplete = (line: EffectLine) => !open.some(isSameOrderLine(line))
  await saveEffects(draft, () => draftEffects(draft).filter(isComplete), '商品修改失败，请重新提交!')
}

export async function assignOtherDispatcher(view: View, draft: ArtOrderDraft) {
  const { fwOrderNo, fwDispatchedWorkerInfoDOList: records = [] } = draft.order
  const isChanged = records.some(
    ({ fwDispatchType, deliveryResult }) =>
      fwDispatchType === 'DISPATCHER_CHANGE' && deliveryResult === 'QUALIFIED',
  )
  if (isChanged) await mustConfirm('此效果单已经改派！是否继续改派？', '确定', '取消')
  const found = readWithFreshToken(() =>
    post<StaffMember[] | undefined>('/app/artLacquer/get/dispatcherList', me()),
  )
  const list = await withDefaultReason(found, '获取效果单调度信息失败,请重试!')
  if (!list?.length) return alert('没有找到效果单其他调度人员信息，请咨询客服！')
  const question = { titleName: '选择调度人员', list, fwOrderNo, depositOrderNo: depositOrderNumber(draft) }
  if (!(await changeDispatchers(view, question))) throw new ActionEnded()
}

/**
 * Makes the customer manager responsible for all steps that usually belong to the dispatch centre and the delivery
 * centre.
 */
export async function switchToSellerDispatch({ order }: ArtOrderDraft) {
  await mustConfirm(
    '请确认是否需要客户经理全程跟单？（切换成功后订单相关信息均以客户经理录入为准）',
    '确定',
    '取消',
  )
  const sent = post('/app/artLacquer/changeDispatchEdition', { ...me(), fwOrderNo: order.fwOrderNo })
  await withDefaultReason(sent, '切换【客户经理跟单】失败，请重试!')
  toast('已为您切换到【客户经理跟单】！')
}
