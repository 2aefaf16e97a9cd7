import { knownArtRights } from '@/core/server/feeds'
import type { State } from '@/ui/status-text'
import { dispatches, isArtWorker, type ArtPaintOrder } from './order'
import { partInArtPaint } from './roles'

// How far orders and their repairs are, and in which states they wait for this user.

const onlyLooks = () => partInArtPaint() === 'looks'
const handsOut = () => dispatches({ configArtInfo: knownArtRights() })

function stateIn(status: string | undefined, turns: string[]): State {
  if (!status || status === 'FINISHED' || status === 'CANCELED') return 'over'
  return turns.includes(status) ? 'act' : 'busy'
}

type Order = Pick<ArtPaintOrder, 'status' | 'sellerDispatch'>

function turnsOf({ sellerDispatch }: Order): Order['status'][] {
  const payment: Order['status'][] = ['PENDING_INSPECTION_COMPLETED', 'COMPLETED']
  const dispatch: Order['status'][] = ['DISTRIBUTION', 'NOT_CONSTRUCTION']
  const work: Order['status'][] = ['PENDING_INSPECTION', 'UNDER_CONSTRUCTION']
  if (onlyLooks()) return []
  if (isArtWorker()) return work
  if (sellerDispatch) return [...dispatch, ...work, ...payment]
  return handsOut() ? dispatch : payment
}

export const orderState = (order: Order) => stateIn(order.status, turnsOf(order))

function repairTurns() {
  if (onlyLooks()) return []
  if (isArtWorker()) return ['REPAIRING']
  return [handsOut() ? 'SUBMIT' : 'COMPLETED']
}

export const repairState = (status?: string) => stateIn(status, repairTurns())
