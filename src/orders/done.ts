import { useView } from '@/platform/use-view'
import { fire, openViews } from '@/platform/views'
import type { Order } from './order'

// What the user has just done with an order stands at once on its card and its page, whenever the server's answer comes.

const settled = { endTime: undefined, isSettled: true }

const outcomes = {
  paid: { status: 'PENDING_SHIPMENT', statusDesc: '已支付', ...settled },
  onDelivery: { status: 'PENDING_SHIPMENT', statusDesc: '已提交', ...settled },
  received: { status: 'FINISHED', statusDesc: '已完成', ...settled },
  cancelled: { status: 'CANCELED', statusDesc: '已取消', ...settled },
  rated: { isEvaluated: true },
} satisfies Record<string, Partial<Order>>

type Outcome = keyof typeof outcomes

declare module '@/platform/views' {
  interface Events {
    orderDone: { orderNo: string; outcome: Outcome }
  }
}

/** Before `changed`, which brings what the server knows. */
export function showDone(orderNo: string, outcome: Outcome) {
  for (const { id } of openViews()) fire(id, 'orderDone', { orderNo, outcome })
}

/** For a screen that shows orders: `show` applies it to them. */
export const useDone = (show: (renewed: <One extends Order>(order: One) => One) => void) =>
  useView().on('orderDone', ({ orderNo, outcome }) =>
    show(order => (order.orderNo === orderNo ? { ...order, ...outcomes[outcome] } : order)),
  )
