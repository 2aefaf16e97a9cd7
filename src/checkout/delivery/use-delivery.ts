import type { Address } from '@/address/address'
import type { OrderDraft } from '../order-draft'
import type { DeliveryType } from './ways'

// How the goods get to the customer: the way, where they come from, whether they are in stock there, and the freight.
// Each choice asks the server for the next step; what was asked for an earlier choice counts no more.

export function useDelivery(draft: OrderDraft) {
  /** Offers the ways of a new reply, and takes the first. An address that the user has picked stays. */
  function begin() {
    void draft
  }

  /** Takes another way, or the chosen one once more. */
  function choose(way: DeliveryType) {
    void way
  }

  /** The goods go to another address from now on; without one the user has still to choose it. */
  function deliverTo(address?: Address) {
    draft.delivery.address = address
  }

  /** Something else that the freight depends on has changed: the order adds to an earlier one, or no longer does. */
  function renewFreight() {
    void draft
  }

  return { begin, choose, deliverTo, renewFreight }
}

export type Delivery = ReturnType<typeof useDelivery>
