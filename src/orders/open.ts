import { me } from '@/core/user'
import type { Opener } from '@/platform/use-view'
import type { OrderDetailExtras } from './detail/order-detail'
import type { OrderOrReturnExtras } from './facts'

// These functions open the screen of an order or a return. If the screen is already open, it comes to the
// front and is reloaded.

/**
 * Leaves out extras that change nothing. An order then always has the same extras, and its open screen isn't
 * started anew.
 */
function extrasThatMatter<Extras extends Omit<OrderOrReturnExtras, 'orderNo'>>({
  lookCusid,
  ...extras
}: Extras) {
  const isOthers = lookCusid !== undefined && String(lookCusid) !== String(me().userId)
  const given = Object.entries({ ...extras, lookCusid: isOthers && lookCusid }).filter(([, value]) => value)
  return Object.fromEntries(given) as Partial<Extras>
}

/** With an `id` of its own, the screen opens beside that of another order. */
export const openOrderDetail = (
  view: Opener,
  orderNo: string,
  extras: Omit<OrderDetailExtras, 'orderNo'> = {},
  id?: string,
) =>
  view.open({ view: 'page/personal/myOrderDetail', id, extrasobj: { ...extrasThatMatter(extras), orderNo } })

export const openReturnDetail = (
  view: Opener,
  returnNo: string,
  extras: Omit<OrderOrReturnExtras, 'orderNo'> = {},
) =>
  view.open({
    view: 'page/personal/myOrderRTdetail',
    extrasobj: { ...extrasThatMatter(extras), orderNo: returnNo },
  })

/** Only the numbers of returns contain a T. */
export const openOrderOrReturn = (
  view: Opener,
  number: string,
  extras: Omit<OrderOrReturnExtras, 'orderNo'> = {},
) => (number.includes('T') ? openReturnDetail : openOrderDetail)(view, number, extras)
