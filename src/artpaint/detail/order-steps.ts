import { withDefaultReason } from '@/core/server/refusals'
import { post, postForEnvelope } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { askYesOrNo, toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { changeDesignStatus, type DesignStep } from '../design-steps'
import type { ArtPaintOrder } from '../order'
import { closeArtOrderScreens } from '../order-links'
import { saveContractPictures } from './contract'
import type { ArtOrderDraft } from './draft'
import { mustHaveValidEffects, saveEffects, saveSurcharges } from './saving'

// What the buttons of an order do, except for sending workers, reporting work and paying.

/** Asks a question with the buttons `yes` and `no`. Ends the action unless the user taps `yes`. */
export async function mustConfirm(text: string, yes: string, no: string) {
  if ((await askYesOrNo(text, { yes, no })) !== 'yes') throw new ActionEnded()
}

export const saveContractPicturesIfCreator = async (draft: ArtOrderDraft) =>
  String(draft.order.creatorId) === userId() ? saveContractPictures(draft) : undefined

export async function saveOrderChanges(draft: ArtOrderDraft) {
  const { order } = draft
  await saveContractPicturesIfCreator(draft)
  // Until the inspection is done, the effects are saved even if the user hasn't changed them.
  const needsInspection = ['TO_BE_CONFIRMED', 'DISTRIBUTION', 'PENDING_INSPECTION'].includes(order.status)
  if (needsInspection || draft.effects) await saveEffects(draft)
  else if (order.status === 'PENDING_INSPECTION_COMPLETED') await mustHaveValidEffects(draft)
  await saveSurcharges(draft)
  // Before workers are sent, the user can change only the effects.
  toast(order.status === 'DISTRIBUTION' ? '修改成功！' : '信息修改成功！')
}

const plainQuestion = '您确定要取消订单吗？'
const withoutRefund =
  '现在取消订单，系统不进行退款操作。如需退款，请联系运营经理协调处理（系统自动加回未还款额度）！'

/**
 * Returns whether the customer gets the money back when the order is cancelled. This is so until an inspection is
 * reported.
 */
function isRefunded({ status, fwDispatchedWorkerInfoDOList: records = [] }: ArtPaintOrder) {
  // A reported inspection counts even if its product line was removed from the order later.
  if (status === 'PENDING_INSPECTION')
    return !records.some(({ fwDispatchType }) => fwDispatchType === 'BASIC_INSPECTION')
  return status === 'DISTRIBUTION' || status === 'TO_BE_CONFIRMED'
}

export async function cancelOrder({ order }: ArtOrderDraft) {
  await mustConfirm(isRefunded(order) ? plainQuestion : withoutRefund, '确定取消', '不取消')
  const sent = post('/app/artLacquer/cancel/artPaintOrder', { ...me(), orderNumber: order.fwOrderNo })
  await withDefaultReason(sent, '订单取消失败,请重试!')
  toast('订单取消成功！')
  closeArtOrderScreens(order.fwOrderNo)
}

/** Cancels a payment that finance or the boss still has to pay. */
export async function cancelUnpaidPayment({ order }: ArtOrderDraft) {
  const { status, orderNo, orderType } = order.unpaidInfo ?? {}
  if (status !== 'UNPAID') return toast('该笔支付已取消或已处理，无需再次取消！')
  await mustConfirm('取消本次支付后，需要客户经理重新提交，确定取消本次支付吗？', '取消本次支付', '点错了')
  const sent = post('/app/artLacquer/cancelOrderUnpaid', { ...me(), orderNumber: orderNo, orderType })
  await withDefaultReason(sent, '操作失败,请重试!')
  toast('操作成功！')
}

/** Continues the order without the product lines that have failed their inspection. */
export async function dropLinesThatFailedInspection(draft: ArtOrderDraft) {
  await mustHaveValidEffects(draft)
  await mustConfirm(
    '您的全屋订单，存在基检不合格的产品线，如确认继续施工，基检不合格的产品线将不再进行施工作业。',
    '继续施工',
    '取消',
  )
  await saveEffects(draft)
  await saveSurcharges(draft)
  const { fwOrderNo } = draft.order
  const sent = postForEnvelope('/app/artLacquer/confirmInspectionCompleted', { ...me(), fwOrderNo })
  const { message } = await withDefaultReason(sent, '操作失败，请重试!')
  toast(message || '操作成功！')
}

/** Marks the designs of the order as sent or cancelled. Then closes the order, as nothing is left to do. */
export async function changeDesignStatusAndClose({ order, opener }: ArtOrderDraft, step: DesignStep) {
  await changeDesignStatus({ orderNo: order.fwOrderNo, companyFlag: opener.infoDic?.companyFlag }, step)
  closeArtOrderScreens(order.fwOrderNo)
}
