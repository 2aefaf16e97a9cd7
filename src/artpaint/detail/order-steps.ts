import { saidIfRefused } from '@/core/server/refusals'
import { post, postForEnvelope } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { confirm, toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { handleDesign, type DesignStep } from '../design-steps'
import type { ArtPaintOrder } from '../order'
import { closeArtOrder } from '../order-links'
import { saveContract } from './contract'
import type { OrderDraft } from './draft'
import { checkEffects, saveEffects, saveSurcharges } from './saving'

// What the buttons under an order do, beside dispatch, reports and payments.

/** Ends the action unless the user says yes. */
export async function mustConfirm(text: string, yes: string, no: string) {
  if ((await confirm(text, { yes, no })) !== 'yes') throw new Ended()
}

/** Whoever has created the order saves the pictures of its contract along with the rest. */
export const saveOwnContract = async (draft: OrderDraft) =>
  String(draft.order.creatorId) === userId() ? saveContract(draft) : undefined

/** Saves all that the user has changed. */
export async function save(draft: OrderDraft) {
  const { order } = draft
  await saveOwnContract(draft)
  // From the first payment on effects are saved only when they were measured anew.
  const isOpen = ['TO_BE_CONFIRMED', 'DISTRIBUTION', 'PENDING_INSPECTION'].includes(order.status)
  if (isOpen || draft.effects) await saveEffects(draft)
  else if (order.status === 'PENDING_INSPECTION_COMPLETED') await checkEffects(draft)
  await saveSurcharges(draft)
  // Before the first dispatch there is nothing but the effects to change.
  toast(order.status === 'DISTRIBUTION' ? '修改成功！' : '信息修改成功！')
}

const plainQuestion = '您确定要取消订单吗？'
const withoutRefund =
  '现在取消订单，系统不进行退款操作。如需退款，请联系运营经理协调处理（系统自动加回未还款额度）！'

/** Until something was inspected the customer gets his money back. */
function isRefunded({ status, fwDispatchedWorkerInfoDOList: records = [] }: ArtPaintOrder) {
  // Also what has left the order since counts.
  if (status === 'PENDING_INSPECTION')
    return !records.some(({ fwDispatchType }) => fwDispatchType === 'BASIC_INSPECTION')
  return status === 'DISTRIBUTION' || status === 'TO_BE_CONFIRMED'
}

export async function cancelOrder({ order }: OrderDraft) {
  await mustConfirm(isRefunded(order) ? plainQuestion : withoutRefund, '确定取消', '不取消')
  const sent = post('/app/artLacquer/cancel/artPaintOrder', { ...me(), orderNumber: order.fwOrderNo })
  await saidIfRefused(sent, '订单取消失败,请重试!')
  toast('订单取消成功！')
  closeArtOrder(order.fwOrderNo)
}

/** Takes back a payment that was left to finance or the boss. */
export async function cancelPayment({ order }: OrderDraft) {
  const { status, orderNo, orderType } = order.unpaidInfo ?? {}
  if (status !== 'UNPAID') return toast('该笔支付已取消或已处理，无需再次取消！')
  await mustConfirm('取消本次支付后，需要客户经理重新提交，确定取消本次支付吗？', '取消本次支付', '点错了')
  const sent = post('/app/artLacquer/cancelOrderUnpaid', { ...me(), orderNumber: orderNo, orderType })
  await saidIfRefused(sent, '操作失败,请重试!')
  toast('操作成功！')
}

/** Lines that have failed their inspection are given up, the others go on. */
export async function goOnWithout(draft: OrderDraft) {
  await checkEffects(draft)
  await mustConfirm(
    '您的全屋订单，存在基检不合格的产品线，如确认继续施工，基检不合格的产品线将不再进行施工作业。',
    '继续施工',
    '取消',
  )
  await saveEffects(draft)
  await saveSurcharges(draft)
  const { fwOrderNo } = draft.order
  const sent = postForEnvelope('/app/artLacquer/confirmInspectionCompleted', { ...me(), fwOrderNo })
  const { message } = await saidIfRefused(sent, '操作失败，请重试!')
  toast(message || '操作成功！')
}

/** Notes what became of its designs; there is nothing left to do with the order then. */
export async function handleDesigns({ order, opener }: OrderDraft, step: DesignStep) {
  await handleDesign({ orderNo: order.fwOrderNo, companyFlag: opener.infoDic?.companyFlag }, step)
  closeArtOrder(order.fwOrderNo)
}
