/*
 * Sorts orders and repairs into 'over', 'act' or 'busy' for the current user. The user's role
 * gives the states in which the next step is theirs, and `cardState` compares the record's status
 * with them.
 */
import { knownArtRights } from '@/core/server/feeds'
import type { RecordState } from '@/ui/status-text'
import { mayDispatch, isArtWorker, type ArtPaintOrder } from './order'
import { artPaintRole } from './roles'

// How far orders and repairs are, and whether the next step is up to this user.

const onlyLooks = () => artPaintRole() === 'looks'
const isDispatcher = () => mayDispatch({ configArtInfo: knownArtRights() })

function cardState(status: string | undefined, turns: string[]): RecordState {
  // A record without a status counts as over too, so it never asks the user to act.
  if (!status || status === 'FINISHED' || status === 'CANCELED') return 'over'
  return turns.includes(status) ? 'act' : 'busy'
}

type Order = Pick<ArtPaintOrder, 'status' | 'sellerDispatch'>

function orderStatesToActOn({ sellerDispatch }: Order): Order['status'][] {
  const payment: Order['status'][] = ['PENDING_INSPECTION_COMPLETED', 'COMPLETED']
  const dispatch: Order['status'][] = ['DISTRIBUTION', 'NOT_CONSTRUCTION']
  const work: Order['status'][] = ['PENDING_INSPECTION', 'UNDER_CONSTRUCTION']
  if (onlyLooks()) return []
  if (isArtWorker()) return work
  // This comes after the check for art workers, who keep to their own states, and before the
  // dispatcher's rights, which make no difference here.
  if (sellerDispatch) return [...dispatch, ...work, ...payment]
  return isDispatcher() ? dispatch : payment
}

export const artOrderStateForUser = (order: Order) => cardState(order.status, orderStatesToActOn(order))

function repairStatesToActOn() {
  if (onlyLooks()) return []
  if (isArtWorker()) return ['REPAIRING']
  return [isDispatcher() ? 'SUBMIT' : 'COMPLETED']
}

export const repairStateForUser = (status?: string) => cardState(status, repairStatesToActOn())
