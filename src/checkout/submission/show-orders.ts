import type { Opener } from '@/platform/use-view'

/** Opens the list of the user's orders, and ends the checkout. If the order may not exist, the checkout stays open. */
export const openOrderList = (view: Opener, { isCertain = true } = {}) =>
  void view.open({
    view: 'page/personal/myOrderList',
    extrasobj: { fromView: isCertain ? 'order' : undefined },
    reOpen: true,
  })
