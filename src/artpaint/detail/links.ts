import { userId } from '@/core/user'
import type { Opener } from '@/platform/use-view'
import { shareSurvey } from '@/popups/sharing'
import type { OrderQuestion } from '../order'
import { depositNumber, type OrderDraft } from './draft'

/** Asks for a rating of the work. */
export const askForRating = (view: Opener, draft: OrderDraft) =>
  shareSurvey(view, depositNumber(draft), 'deliveryRecord')

/** Shows somebody outside the app what the delivery centre has done. */
export function shareRecords(view: Opener, draft: OrderDraft, { identityType, type }: OrderQuestion) {
  const { artLacquerNo = '', identityType: buyer = '' } = draft.opener
  const query = Object.entries({
    artLacquerNo,
    orderNo: depositNumber(draft),
    identityType: buyer,
    userId: userId(),
    userType: identityType,
    getOrderDetailParamDicType: type,
  })
  const page = 'pages/deliveryCenter/myEffectOrderShareDetail/myEffectOrderShareDetail'
  const shareUrl = `${page}?${query.map(([name, value]) => `${name}=${value}`).join('&')}`
  view.open({
    view: 'qdrShareView',
    extrasobj: { offer: 'deliveryRecord', titleName: '效果单详情', shareUrl },
  })
}
