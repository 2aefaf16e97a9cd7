/*
 * Hands an order to the sharing screens, naming it by its deposit number for the survey as well as
 * in the link to the work records.
 */
import { userId } from '@/core/user'
import type { Opener } from '@/platform/use-view'
import { shareSurvey } from '@/popups/sharing'
import type { OrderRequestFields } from '../order'
import { depositOrderNumber, type ArtOrderDraft } from './draft'

/** Shares a survey in which the customer rates the work. */
export const shareWorkSurvey = (view: Opener, draft: ArtOrderDraft) =>
  shareSurvey(view, depositOrderNumber(draft), 'deliveryRecord')

/** Shares the records of the work with a person outside the app. */
export function shareLinkToWorkRecords(
  view: Opener,
  draft: ArtOrderDraft,
  { identityType, type }: OrderRequestFields,
) {
  // Both fall back to an empty string, since the template below would otherwise write the word
  // `undefined` into the link.
  const { artLacquerNo = '', identityType: buyer = '' } = draft.opener
  const query = Object.entries({
    artLacquerNo,
    orderNo: depositOrderNumber(draft),
    identityType: buyer,
    userId: userId(),
    userType: identityType,
    getOrderDetailParamDicType: type,
  })
  const page = 'pages/deliveryCenter/myEffectOrderShareDetail/myEffectOrderShareDetail'
  // Parameters keep the order in which the object above lists them; the path has no leading slash.
  const shareUrl = `${page}?${query.map(([name, value]) => `${name}=${value}`).join('&')}`
  view.open({
    view: 'qdrShareView',
    extrasobj: { offer: 'deliveryRecord', titleName: '效果单详情', shareUrl },
  })
}
