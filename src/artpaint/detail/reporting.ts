import { uploadPictures } from '@/core/server/pictures'
import { tidyRemark } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { post } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { confirm, toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { writeJson } from '@/platform/json'
import type { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { askInput } from '@/popups/input-dialogs'
import { checkAuthWithUserOperate } from '../authority'
import { reportedGoods } from '../goods-change'
import { closeArtOrder } from '../order-links'
import { surchargeFields } from '../surcharges'
import { checkWork, crewOf, type Fault, type LineWork, type WorkMode } from '../work-form'
import type { Rights } from './actions'
import { effectsOf, surchargesOf, type OrderDraft } from './draft'
import { checkEffects, saveEffects, saveSurcharges } from './saving'
import { seek, workBlocks, workOf } from './work-blocks'

// What was done on the walls, line by line.

type View = ReturnType<typeof useView>

/** Reports what the form says of an inspection, of the work or of a repair. */
export async function report(view: View, draft: OrderDraft, rights: Rights) {
  const work = workOf(rights)
  const { mode, lines } = work
  const { fwOrderNo, status, sellerDispatch } = draft.order
  await checkAuthWithUserOperate({ userId: userId(), fwOrderNo, companyFlags: lines, status })
  await checkEffects(draft)
  const { complete, fault } = checkWork(mode, workBlocks(draft, work))
  if (fault && !complete.length) seek(draft, fault)
  if (mode === 'reportInspection' && fault) await leaveOut(draft, fault)
  if (mode === 'reportWork') await checkSurcharges(view, draft, fault)

  for (const { pictures } of complete) await uploadPictures(pictures, 'construction')
  // The report names the effects. Others may have changed them while the pictures were sent.
  await (draft.effects ? saveEffects(draft) : draft.mustBeAsSeen())
  await saveSurcharges(draft)
  const dispatchedWorkerInfo = writeJson(complete.map(block => reportOf(draft, mode, block)))
  const sent = post('/app/artLacquer/addArtDispatchedWorkerInfo', { ...me(), dispatchedWorkerInfo })
  await saidIfRefused(sent, '提交失败，请重试!')
  toast('提交成功！')

  for (const { line } of complete) delete draft.work[line]
  if (mode === 'reportInspection') {
    if (!sellerDispatch) closeArtOrder(fwOrderNo)
    return
  }
  closeView('artPaintWorkSchedule')
  // Whoever came from there is done with this order; others may be open from there, too.
  if (view.id.startsWith('artPaintDetail-Work')) view.close()
}

const addMissing = '补充信息'
const goOn = '继续提交'

async function leaveOut(draft: OrderDraft, fault: Fault) {
  const why = fault.field === 'remark' ? '(基检不合格必须填备注内容哦)' : ''
  const question = `基检信息不完整${why}，是否继续提交（继续提交将不会保存信息不完整的产品线）？`
  const answer = await confirm(question, { yes: goOn, no: addMissing })
  if (answer === 'no') seek(draft, fault)
  if (answer !== 'yes') throw new Ended()
}

/** The surcharges are settled with the tail payment: the user confirms them, and what he leaves out. */
async function checkSurcharges(view: View, draft: OrderDraft, fault?: Fault) {
  const look = '检查附加费'
  const answer = await askInput(view, 'notice', {
    title: fault
      ? '完工信息不完整，是否继续提交（继续提交将不会保存信息不完整的产品线）？'
      : '请检查您的附加费等信息是否正确？',
    more: '交付中心需要收取的的附加费请记得填上。若因此产生争议，自行负责。',
    buttons: fault ? [addMissing, look, goOn] : [look, goOn],
  })
  if (answer === look) seek(draft, 'surcharges')
  if (answer === addMissing && fault) seek(draft, fault)
  if (answer !== goOn) throw new Ended()
}

const workTypes: Partial<Record<WorkMode, string>> = {
  reportInspection: 'BASE_INSPECT',
  reportWork: 'CONSTRUCTION',
  reportRepair: 'REPAIR',
}

function reportOf(draft: OrderDraft, mode: WorkMode, block: LineWork) {
  const { fwOrderNo, sellerId = '', status } = draft.order
  const { line, start, end, result, remark, pictures } = block
  const { group, ids, names, phones } = crewOf(block)
  const surcharges = surchargesOf(draft).filter(({ companyFlag }) => companyFlag === line)
  const isInspection = mode === 'reportInspection'
  return {
    companyFlag: line,
    fwOrderNo,
    remark: tidyRemark(remark),
    sellerId,
    ordStatus: status,
    workType: workTypes[mode],
    ...(isInspection ? { basicCheckStatus: result } : { constructionStatus: result }),
    approachTime: start,
    completeTime: isInspection ? start : end,
    operationType: isInspection ? 'add' : 'update',
    ...group,
    constructionEmpIds: ids,
    constructionEmpNames: names,
    constructionEmpPhones: phones,
    feeDetails: writeJson(surcharges.map(surchargeFields)),
    goodsDetails: writeJson(reportedGoods(effectsOf(draft), line)),
    pictures: pictures.join(),
  }
}
