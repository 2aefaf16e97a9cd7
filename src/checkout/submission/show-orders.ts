import type { Opener } from '@/platform/use-view'

/** Shows the user what he has ordered. The checkout ends with it, unless nobody knows whether there is an order. */
export const showOrders = (view: Opener, { isCertain = true } = {}) =>
  void view.open({
    view: 'page/personal/myOrderList',
    extrasobj: { fromView: isCertain ? 'order' : undefined },
    reOpen: true,
  })
