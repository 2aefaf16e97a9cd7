/*
 * Turns the filled-in form for a set of product lines into one request that holds a report for
 * each complete line. Checks come first, then the user's consent, the pictures, the effects and
 * surcharges, and finally the reports. A check or question that doesn't let the user go on throws,
 * so none of the later steps run. The shared draft carries the entries, the place to scroll to and
 * the saved order between these steps.
 */
import { uploadPictures } from '@/core/server/pictures'
import { tidyRemark } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { post } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { askYesOrNo, toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { writeJson } from '@/platform/json'
import type { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { askInput } from '@/popups/input-dialogs'
import { mustStillBeAssigned } from '../authority'
import { reportedEffectFields } from '../goods-change'
import { closeArtOrderScreens } from '../order-links'
import { surchargeFields } from '../surcharges'
import { checkWorkForm, workerFields, type Fault, type LineWork, type WorkMode } from '../work-form'
import type { OrderRights } from './actions'
import { draftEffects, draftSurcharges, type ArtOrderDraft } from './draft'
import { mustHaveValidEffects, saveEffects, saveSurcharges } from './saving'
import { endActionAndScrollTo, workBlocks, mustHaveWorkForm } from './work-blocks'

// Reports what workers have done on the walls. Each product line has a report of its own.

type View = ReturnType<typeof useView>

export async function sendWorkReport(view: View, draft: ArtOrderDraft, rights: OrderRights) {
  const work = mustHaveWorkForm(rights)
  const { mode, lines } = work
  const { fwOrderNo, status, sellerDispatch } = draft.order
  await mustStillBeAssigned({ userId: userId(), fwOrderNo, companyFlags: lines, status })
  await mustHaveValidEffects(draft)
  const { complete, fault } = checkWorkForm(mode, workBlocks(draft, work))
  // With no complete line there is nothing to send, so the user isn't asked and is taken to the
  // fault. If one of two lines is complete, the user can still go on with that one.
  if (fault && !complete.length) endActionAndScrollTo(draft, fault)
  if (mode === 'reportInspection' && fault) await mustConfirmIncomplete(draft, fault)
  if (mode === 'reportWork') await mustConfirmSurcharges(view, draft, fault)

  // Pictures go up before the effects and surcharges are saved, so a failed upload leaves both
  // unsaved.
  for (const { pictures } of complete) await uploadPictures(pictures, 'construction')
  // The report contains the effects: other users may have changed them during the upload of the pictures.
  await (draft.effects ? saveEffects(draft) : draft.mustBeUnchanged())
  // Must come before the reports are built: it can replace the surcharges in `draft.order` with
  // the rows that the server returned.
  await saveSurcharges(draft)
  const dispatchedWorkerInfo = writeJson(complete.map(block => reportFields(draft, mode, block)))
  const sent = post('/app/artLacquer/addArtDispatchedWorkerInfo', { ...me(), dispatchedWorkerInfo })
  await withDefaultReason(sent, '提交失败，请重试!')
  toast('提交成功！')

  // Runs only after the server has accepted the reports. Incomplete lines keep their entries, so
  // the user can finish them later.
  for (const { line } of complete) delete draft.work[line]
  if (mode === 'reportInspection') {
    if (!sellerDispatch) closeArtOrderScreens(fwOrderNo)
    return
  }
  closeView('artPaintWorkSchedule')
  // The worker opened this order from the schedule and has finished it, so its screen closes. Other orders that were
  // opened from the schedule stay open.
  if (view.id.startsWith('artPaintDetail-Work')) view.close()
}

const addMissing = '补充信息'
const goOn = '继续提交'

/**
 * Returns only for `goOn`. An answer that is neither button ends the action without scrolling.
 */
async function mustConfirmIncomplete(draft: ArtOrderDraft, fault: Fault) {
  const why = fault.field === 'remark' ? '(基检不合格必须填备注内容哦)' : ''
  const question = `基检信息不完整${why}，是否继续提交（继续提交将不会保存信息不完整的产品线）？`
  const answer = await askYesOrNo(question, { yes: goOn, no: addMissing })
  if (answer === 'no') endActionAndScrollTo(draft, fault)
  if (answer !== 'yes') throw new ActionEnded()
}

/**
 * Asks the user to check the surcharges, which belong to the last payment, and whether to leave out
 * incomplete product lines. Ends the action unless the user wants to continue.
 */
async function mustConfirmSurcharges(view: View, draft: ArtOrderDraft, fault?: Fault) {
  const look = '检查附加费'
  const answer = await askInput(view, 'notice', {
    title: fault
      ? '完工信息不完整，是否继续提交（继续提交将不会保存信息不完整的产品线）？'
      : '请检查您的附加费等信息是否正确？',
    more: '交付中心需要收取的的附加费请记得填上。若因此产生争议，自行负责。',
    buttons: fault ? [addMissing, look, goOn] : [look, goOn],
  })
  // `endActionAndScrollTo` throws, so neither of these two answers reaches the last check, which
  // stops everything except `goOn`.
  if (answer === look) endActionAndScrollTo(draft, 'surcharges')
  if (answer === addMissing && fault) endActionAndScrollTo(draft, fault)
  if (answer !== goOn) throw new ActionEnded()
}

const workTypes: Partial<Record<WorkMode, string>> = {
  reportInspection: 'BASE_INSPECT',
  reportWork: 'CONSTRUCTION',
  reportRepair: 'REPAIR',
}

function reportFields(draft: ArtOrderDraft, mode: WorkMode, block: LineWork) {
  const { fwOrderNo, sellerId = '', status } = draft.order
  const { line, start, end, result, remark, pictures } = block
  const { group, ids, names, phones } = workerFields(block)
  // A report carries the surcharges of its own line only: an `MV` row goes into the `MV` report,
  // and a row without a line into none.
  const surcharges = draftSurcharges(draft).filter(({ companyFlag }) => companyFlag === line)
  const isInspection = mode === 'reportInspection'
  // An inspection has a single day, as its form leaves `end` empty. Started on day 3, it is sent
  // with day 3 as both `approachTime` and `completeTime`.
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
    goodsDetails: writeJson(reportedEffectFields(draftEffects(draft), line)),
    pictures: pictures.join(),
  }
}
