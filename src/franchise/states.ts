import type { Badge } from '@/ui/document-card'

// The states of what franchise stores order from the company (要货单), and of its shipments (出货单)

export type FranchiseOrderKind = '要货单' | '出货单'

const red = '#b62d29'
const orange = '#ffa500'
const blue = '#6c9bee'
const green = '#008000'
const grey = '#c0c0c0'

interface State extends Badge {
  /** The name of the state in lists, if it differs from `text`. */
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

/** The tabs of each list. The key is the state that the server is asked for, the value is the title. */
export const orderTabs: Record<FranchiseOrderKind, Record<string, string>> = {
  要货单: tabsOf('AUDIT_WAIT', 'PENDING_ALLOCATED', 'SHIPMENT_ING', 'PIECE_CANCELED', 'FINISHED', 'CANCELED'),
  出货单: tabsOf('PENDING_CONFIRM', 'PENDING_SHIPMENT', 'PENDING_RECEIVED', 'FINISHED', 'CANCELED'),
}

/** The server sends some states as codes and others in Chinese. Returns nothing for an unknown state. */
export function orderStateBadge(kind: FranchiseOrderKind, status = ''): Badge | undefined {
  const known = Object.entries<State>(states)
  const found = known.find(([code, { text, listed }]) => [code, text, listed].includes(status))
  if (!found) return undefined
  const [code, { text, colour }] = found
  // A requisition can still get the rest of its goods. A shipment can't, so its state is grey.
  return { text, colour: code === 'PIECE_CANCELED' && kind === '出货单' ? grey : colour }
}

const badge = (text: string, colour = 'var(--van-text-color-2)'): Badge => ({ text, colour })

/** Returns a badge with the server's own text, in the colour of the state. */
export const listedOrderStateBadge = (kind: FranchiseOrderKind, status = '') =>
  badge(status, orderStateBadge(kind, status)?.colour)

const returnColours: Partial<Record<string, string>> = {
  已提交: red,
  待退款: orange,
  已驳回: blue,
  已完成: green,
  已取消: grey,
}

export const franchiseReturnBadge = (status: string) => badge(status, returnColours[status])

/** Tells whether payments can still be added. */
export const isRequisitionOpen = ({ status = '' }: { status?: string }) =>
  ['DRAFT', 'UNPAID', 'AUDIT_WAIT'].includes(status)
