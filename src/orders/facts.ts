import { maskedPhone } from '@/core/texts/format'
import { is, me } from '@/core/user'
import type { OpenOptions } from '@/platform/views'
import type { Fact } from '@/ui/facts'
import type { Order } from './order'

// What the details of orders and returns tell, and to whom.

/** What the openers of a detail ask for. */
export interface DetailExtras {
  /** Of an order, or of a return. */
  orderNo: string
  /** The user whose it is, where staff look at a customer's. */
  lookCusid?: number | string
  /** The customer manager for whom it counts. Somebody else doesn't learn who the people are. */
  manageId?: number | string
  /** "no": there is nothing to do here, only to read. */
  isButton?: 'no'
  noButton?: boolean | number | string
}

/** Whose order or return is asked for. */
export const askedUser = ({ lookCusid }: Pick<DetailExtras, 'lookCusid'>) => lookCusid || me().userId

/** Where facts of orders and returns can lead. */
export type OrderLink = 'contract' | 'artPaint' | 'replenished'

/** Somebody else's returns and orders: who the people are is hidden in part. */
export const isOfOtherManager = (extras: DetailExtras) =>
  Boolean(extras.manageId) && String(extras.manageId) !== String(askedUser(extras))

/** The customer belongs to another customer manager: nobody else calls him. */
export const isOfOtherSeller = ({ ascriptionSeller }: Pick<Order, 'ascriptionSeller'>) =>
  is('seller') && ascriptionSeller === false

const hiddenName = (name = '') => name && `${name.length > 2 ? '**' : '*'}${name.slice(-1)}`

/** Who somebody is, and how to reach him. */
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

/** The contract for a building project, from which the goods come. */
export const contractScreen = (contractId?: number | string): OpenOptions => ({
  view: 'page/contractmanager/contractDetail',
  extrasobj: { contractId },
})
