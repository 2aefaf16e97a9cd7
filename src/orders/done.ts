import { useView } from '@/platform/use-view'
import { sendEvent, allOpenViews } from '@/platform/views'
import type { CustomerOrder } from './order'

// Shows at once what the user has just done with an order, without waiting for the server.

const settled = { endTime: undefined, isSettled: true }

const outcomes = {
  paid: { status: 'PENDING_SHIPMENT', statusDesc: '已支付', ...settled },
  onDelivery: { status: 'PENDING_SHIPMENT', statusDesc: '已提交', ...settled },
  received: { status: 'FINISHED', statusDesc: '已完成', ...settled },
  cancelled: { status: 'CANCELED', statusDesc: '已取消', ...settled },
  rated: { isEvaluated: true },
} satisfies Record<string, Partial<CustomerOrder>>

type Outcome = keyof typeof outcomes

declare module '@/platform/views' {
  interface Events {
    orderDone: { orderNo: string; outcome: Outcome }
  }
}

/** Shows the outcome of an action on all open screens. Call this before the order is reloaded. */
export function showOrderOutcomeEverywhere(orderNo: string, outcome: Outcome) {
  for (const { id } of allOpenViews()) sendEvent(id, 'orderDone', { orderNo, outcome })
}

/**
 * Updates the orders on this screen after an action on any screen, such as a payment. `show` gets a function, and must
 * apply it to each order on this screen.
 */
export const useOrderOutcomes = (show: (renewed: <One extends CustomerOrder>(order: One) => One) => void) =>
  useView().on('orderDone', ({ orderNo, outcome }) =>
    show(order => (order.orderNo === orderNo ? { ...order, ...outcomes[outcome] } : order)),
  )
