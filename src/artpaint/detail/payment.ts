import { canLeaveArtPaymentsToFinance } from '@/core/rules'
import { is } from '@/core/user'
import { alert, toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import type { useView } from '@/platform/use-view'
import { askInput } from '@/popups/input-dialogs'
import { cartsByProductLine } from '../cart'
import { settlementCustomerType } from '../goods'
import type { ArtPaintOrder } from '../order'
import { depositOrderNumber, draftEffects, type ArtOrderDraft } from './draft'
import { saveSurcharges } from './saving'

// Starts the first payment after the inspection, and the last payment after the work.

type Payment = 'FIRST_ORDER' | 'TAIL_ORDER'

/** Ends the action while finance or the boss still has to pay for this order. */
export async function mustHaveNoUnpaidPayment({ unpaidInfo }: ArtPaintOrder, payment: Payment) {
  if (!canLeaveArtPaymentsToFinance() || unpaidInfo?.status !== 'UNPAID') return
  const then = payment === 'FIRST_ORDER' ? '取消完成后即可重新付款' : '重新提交'
  await alert(
    `您已生成代付款效果单，请联系财务或老板确认收款情况！（或点击下方橙色[取消本次支付]按钮，${then}）`,
  )
  throw new ActionEnded()
}

/**
 * Asks the user to check the surcharges, which belong to the last payment. Returns false if the user wants to
 * see them again.
 */
async function confirmSurcharges(view: ReturnType<typeof useView>) {
  const goOn = '继续付尾款'
  const answer = await askInput(view, 'notice', {
    title: '请确认附加费是否正确？无异议后再付尾款哦！',
    more: '请线下与交付中心沟通，由交付中心修改无异议后再付尾款！若因此产生争议，自行负责。',
    buttons: ['检查附加费', goOn],
  })
  return answer === goOn
}

export async function startPayment(
  view: ReturnType<typeof useView>,
  draft: ArtOrderDraft,
  orderType: Payment,
) {
  await saveSurcharges(draft)
  if (orderType === 'TAIL_ORDER') {
    draft.sought = 'surcharges'
    if (!(await confirmSurcharges(view))) return
  }
  const { order, trial } = draft
  if (!order.enableFwPayType?.includes(orderType)) return toast('当前订单存在异常，请联系值班人员！')
  const list = draftEffects(draft)
  view.open({
    view: 'page/artPaint/artPaintSureOrder',
    extrasobj: {
      orderType,
      list,
      ...cartsByProductLine(list),
      sysDeliveryType: 'HOUSE_DELIVERY',
      artLacquerNo: order.fwOrderNo,
      depositOrderNo: depositOrderNumber(draft),
      cusDic: { customerId: order.customerId ?? '', customerType: order.customerType },
      customerType: customerTypeOf(order),
      addressDic: order,
      couponGoodsList: [],
      promotionsGiftList: [],
      trialInfo: trial,
    },
    reOpen: true,
  })
}

/** Returns the kind of customer. It decides how customer managers can pay; for other users it is empty. */
const customerTypeOf = ({ cusType }: ArtPaintOrder) => (is('seller') ? settlementCustomerType(cusType) : '')
