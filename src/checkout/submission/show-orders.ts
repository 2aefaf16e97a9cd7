import { fire, openview } from '@/platform/views'

/** Shows the user what he has ordered. The checkout ends with it, unless nobody knows whether there is an order. */
export function showOrders({ isCertain = true } = {}) {
  openview({
    view: 'page/personal/myOrderList',
    extrasobj: { fromView: isCertain ? 'order' : undefined },
    reOpen: true,
  })
  fire('center.html', 'OrderNumR')
}
