import { knownArtRights } from '@/core/feeds'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { useView } from '@/platform/use-view'
import { dispatches } from './order'

// What the owner says of an order, and what its workers clock in: both open from the order itself and from lists.

type Opener = Pick<ReturnType<typeof useView>, 'open'>

export const openRatings = (view: Opener, depositOrderNo: string | undefined) =>
  view.open({ view: 'page/artPaint/artPaintOwnerRating', extrasobj: { depositOrderNo } })

/** `order` as the user may read it. */
export const openClockIn = (view: Opener, type: 'signIn' | 'signInRecord', order: { fwOrderNo: string }) =>
  view.open({
    view: 'page/artPaint/artPaintWorkerSignin',
    extrasobj: { artLacquerNo: order.fwOrderNo, type, orderInfo: writeJson(order) },
  })

/** The order that something else belongs to. */
export function openArtOrder(view: Opener, artLacquerNo: string) {
  const configArtInfo = knownArtRights()
  view.open({
    view: 'page/artPaint/artPaintDetail',
    extrasobj: {
      artLacquerNo,
      configArtInfo,
      identityType: me().identityType,
      isDispatcher: dispatches({ configArtInfo }),
      parentTitle: '效果订单',
    },
  })
}
