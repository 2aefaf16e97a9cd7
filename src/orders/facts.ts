import { maskedPhone } from '@/core/texts/format'
import { is, me } from '@/core/user'
import type { OpenOptions } from '@/platform/views'
import type { Fact } from '@/ui/facts'
import type { CustomerOrder } from './order'

// Facts that the screens of orders and returns have in common, and who may see them.

export interface OrderOrReturnExtras {
  orderNo: string
  /** The customer whose order or return staff look at. Missing if it is the user's own. */
  lookCusid?: number | string
  /** The customer manager in whose results the order counts. Other users see names and phone numbers only in part. */
  manageId?: number | string
  /** "no": the user can only read, and sees no buttons. */
  isButton?: 'no'
  noButton?: boolean | number | string
}

/** Returns the user's own id if `lookCusid` is missing. */
export const orderOwnerId = ({ lookCusid }: Pick<OrderOrReturnExtras, 'lookCusid'>) =>
  lookCusid || me().userId

/** What opens when the user taps a linked fact of an order or a return. */
export type RelatedRecord = 'contract' | 'artPaint' | 'replenished'

/**
 * Returns whether the order or return counts in the results of another customer manager. Names and phone numbers are
 * then partly hidden.
 */
export const hidesNamesAndPhones = (extras: OrderOrReturnExtras) =>
  Boolean(extras.manageId) && String(extras.manageId) !== String(orderOwnerId(extras))

/**
 * Returns whether the customer belongs to another customer manager than the user. The user then can't call the
 * customer.
 */
export const hasCustomerOfOtherSeller = ({ ascriptionSeller }: Pick<CustomerOrder, 'ascriptionSeller'>) =>
  is('seller') && ascriptionSeller === false

const hiddenName = (name = '') => name && `${name.length > 2 ? '**' : '*'}${name.slice(-1)}`

/** Returns a person's name and phone number as a fact. `hides` says which of the two are partly hidden. */
export function personFact(
  label: string,
  { name, phone, none }: { name?: string; phone?: string; none?: string },
  hides: { name: boolean; phone: boolean },
): Fact {
  return {
    label,
    value: (hides.name ? hiddenName(name) : name) || none || '无',
    phone: maskedPhone(phone, hides.phone) || none,
  }
}

export const contractScreen = (contractId?: number | string): OpenOptions => ({
  view: 'page/contractmanager/contractDetail',
  extrasobj: { contractId },
})
