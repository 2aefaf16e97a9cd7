import type { ArtLine } from '@/core/trade/art-lines'
import { saidIfRefused } from '@/core/server/refusals'
import { post, withFreshToken } from '@/core/server/request'
import { me } from '@/core/user'
import { tidyRemark } from '@/core/texts/format'
import { alert, toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { writeJson } from '@/platform/json'
import type { useView } from '@/platform/use-view'
import { changeDispatchers } from '@/popups/lists'
import type { Person } from '@/popups/list-picker/workers'
import type { CartLine } from '../cart'
import { hasRepairDispatch } from '../dispatch'
import { incompleteEffects } from '../goods-change'
import type { ArtPaintOrder, DispatchKind } from '../order'
import { isSameLine } from '../order-lines'
import { closeArtOrder } from '../order-links'
import { checkWork, crewOf, type LineWork, type WorkMode } from '../work-form'
import type { Rights } from './actions'
import { depositNumber, effectsOf, type OrderDraft } from './draft'
import { chooseEffectsFirst } from './effects'
import { mustConfirm } from './order-steps'
import { saveEffects, saveSurcharges } from './saving'
import { seek, workBlocks, workOf } from './work-blocks'

// Who works on an order, and who hands it out.

type View = ReturnType<typeof useView>

/** A line, who goes there, and when. What a kind has no day for is empty. */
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

const send = (path: string, dispatches: Dispatch[]) =>
  saidIfRefused(post(path, { ...me(), dispatchedWorkerInfo: writeJson(dispatches) }), '派工失败，请重试!')

/** Sends others in place of those who were sent, or on other days. */
export const changeDispatches = (dispatches: Dispatch[]) =>
  send('/app/artLacquer/changeDeliveryWorkInfo', dispatches)

function dispatchOf(order: ArtPaintOrder, mode: WorkMode, block: LineWork): Dispatch {
  const { line, start, end, remark } = block
  const { group, ids, names, phones } = crewOf(block)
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

/** Sends the workers that the form names, with what the user has changed of the order before. */
export async function dispatch(view: View, draft: OrderDraft, rights: Rights) {
  await chooseEffectsFirst(view, draft, rights)
  const work = workOf(rights)
  const { mode } = work
  const { complete, fault } = checkWork(mode, workBlocks(draft, work))
  if (fault) seek(draft, fault)
  if (mode === 'dispatchInspection') await saveChosenEffects(draft)
  await saveSurcharges(draft, '附加费修改失败，请重新提交!')

  const dispatches = complete.map(block => dispatchOf(draft.order, mode, block))
  if (mode === 'dispatchRepair' && hasRepairDispatch(draft.order)) await changeDispatches(dispatches)
  else await send('/app/artLacquer/addDeliveryWorkInfo', dispatches)
  toast('派工成功！')
  draft.work = {}
  if (!draft.order.sellerDispatch) closeArtOrder(draft.order.fwOrderNo)
}

/**
 * From the inspection on the planned areas are the order's. Before, colours and areas may be open: the order would lose
 * such a line. As long as nobody has changed the effects they stay as they are; else the user decides.
 */
async function saveChosenEffects(draft: OrderDraft) {
  const open = incompleteEffects(effectsOf(draft))
  if (open.length && !draft.effects) return
  const names = open.map(({ goodsName }) => goodsName).join('、')
  const question = `${names}中，基检信息不完整，继续派工将不保存这些商品，是否继续？`
  if (open.length) await mustConfirm(question, '继续派工', '补充信息')
  const isComplete = (line: CartLine) => !open.some(isSameLine(line))
  await saveEffects(draft, () => effectsOf(draft).filter(isComplete), '商品修改失败，请重新提交!')
}

/** Hands the order over to other dispatchers. */
export async function changeDispatcher(view: View, draft: OrderDraft) {
  const { fwOrderNo, fwDispatchedWorkerInfoDOList: records = [] } = draft.order
  const isChanged = records.some(
    ({ fwDispatchType, deliveryResult }) =>
      fwDispatchType === 'DISPATCHER_CHANGE' && deliveryResult === 'QUALIFIED',
  )
  if (isChanged) await mustConfirm('此效果单已经改派！是否继续改派？', '确定', '取消')
  const found = withFreshToken(() => post<Person[] | undefined>('/app/artLacquer/get/dispatcherList', me()))
  const list = await saidIfRefused(found, '获取效果单调度信息失败,请重试!')
  if (!list?.length) return alert('没有找到效果单其他调度人员信息，请咨询客服！')
  const question = { titleName: '选择调度人员', list, fwOrderNo, depositOrderNo: depositNumber(draft) }
  if (!(await changeDispatchers(view, question))) throw new Ended()
}

/** From now on the customer manager does what the dispatch and the delivery centre did. */
export async function changeEdition({ order }: OrderDraft) {
  await mustConfirm(
    '请确认是否需要客户经理全程跟单？（切换成功后订单相关信息均以客户经理录入为准）',
    '确定',
    '取消',
  )
  const sent = post('/app/artLacquer/changeDispatchEdition', { ...me(), fwOrderNo: order.fwOrderNo })
  await saidIfRefused(sent, '切换【客户经理跟单】失败，请重试!')
  toast('已为您切换到【客户经理跟单】！')
}
