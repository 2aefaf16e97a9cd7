import { me } from '@/core/user'
import type { Opener } from '@/platform/use-view'
import type { OrderDetailExtras } from './detail/order-detail'
import type { DetailExtras } from './facts'

// The ways to an order and to a return. An open one comes to the front, and is shown as it is now.

/** What is the same as without it is left out: the same record opens in the same way from everywhere. */
function special<Extras extends Omit<DetailExtras, 'orderNo'>>({ lookCusid, ...extras }: Extras) {
  const isOthers = lookCusid !== undefined && String(lookCusid) !== String(me().userId)
  const given = Object.entries({ ...extras, lookCusid: isOthers && lookCusid }).filter(([, value]) => value)
  return Object.fromEntries(given) as Partial<Extras>
}

/** With an id of its own an order stands beside another. */
export const openOrder = (
  view: Opener,
  orderNo: string,
  extras: Omit<OrderDetailExtras, 'orderNo'> = {},
  id?: string,
) => view.open({ view: 'page/personal/myOrderDetail', id, extrasobj: { ...special(extras), orderNo } })

export const openReturn = (view: Opener, returnNo: string, extras: Omit<DetailExtras, 'orderNo'> = {}) =>
  view.open({ view: 'page/personal/myOrderRTdetail', extrasobj: { ...special(extras), orderNo: returnNo } })

/** By its number: those of returns have a T in them. */
export const openByNumber = (view: Opener, number: string, extras: Omit<DetailExtras, 'orderNo'> = {}) =>
  (number.includes('T') ? openReturn : openOrder)(view, number, extras)
