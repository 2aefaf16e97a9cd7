import type { Badge } from '@/ui/document-card'

// How far the orders of franchise stores are: what they order from the company, and the shipments into which it is split.

export type OrderKind = '要货单' | '出货单'

const red = '#b62d29'
const orange = '#ffa500'
const blue = '#6c9bee'
const green = '#008000'
const grey = '#c0c0c0'

interface State extends Badge {
  /** What lists call it. */
  listed?: string
}

const states = {
  DRAFT: { text: '保存', colour: orange },
  UNPAID: { text: '待付款', colour: orange },
  AUDIT_WAIT: { text: '待审核', colour: red },
  PENDING_ALLOCATED: { text: '待分配', colour: orange },
  SHIPMENT_ING: { text: '出货中', colour: blue },
  PENDING_CONFIRM: { text: '待确认', colour: red },
  CONTAINED: { text: '已揽货', colour: red },
  PENDING_SHIPMENT: { text: '待发货', colour: orange },
  PENDING_RECEIVED: { text: '待签收', colour: blue },
  PIECE_CANCELED: { text: '部分出货', listed: '部分取消', colour: '#8fbc8f' },
  FINISHED: { text: '已完成', colour: green },
  CANCELING: { text: '取消中', colour: orange },
  CANCELED: { text: '已取消', colour: grey },
} satisfies Record<string, State>

export type OrderState = keyof typeof states

const tabsOf = (...codes: OrderState[]) =>
  Object.fromEntries(
    codes.map(code => {
      const { text, listed = text }: State = states[code]
      return [code, listed]
    }),
  )

/** The titles of a list's tabs, by the states that it asks for. */
export const orderTabs: Record<OrderKind, Record<string, string>> = {
  要货单: tabsOf('AUDIT_WAIT', 'PENDING_ALLOCATED', 'SHIPMENT_ING', 'PIECE_CANCELED', 'FINISHED', 'CANCELED'),
  出货单: tabsOf('PENDING_CONFIRM', 'PENDING_SHIPMENT', 'PENDING_RECEIVED', 'FINISHED', 'CANCELED'),
}

/** How far an order is. The server writes some states as codes, others in words; nothing for one that is not known. */
export function stateOf(kind: OrderKind, status = ''): Badge | undefined {
  const known = Object.entries<State>(states)
  const found = known.find(([code, { text, listed }]) => [code, text, listed].includes(status))
  if (!found) return undefined
  const [code, { text, colour }] = found
  // The rest of a requisition can still come; that of a shipment can't.
  return { text, colour: code === 'PIECE_CANCELED' && kind === '出货单' ? grey : colour }
}

const badge = (text: string, colour = 'var(--van-text-color-2)'): Badge => ({ text, colour })

/** The same for a card, in the words of the server. */
export const listedState = (kind: OrderKind, status = '') => badge(status, stateOf(kind, status)?.colour)

const returnColours: Partial<Record<string, string>> = {
  已提交: red,
  待退款: orange,
  已驳回: blue,
  已完成: green,
  已取消: grey,
}

/** How far a return is, by the words of the server. */
export const returnState = (status: string) => badge(status, returnColours[status])

/** A requisition can be paid, and its payments noted. */
export const isOpen = ({ status = '' }: { status?: string }) =>
  ['DRAFT', 'UNPAID', 'AUDIT_WAIT'].includes(status)
