import type { OrderPlace } from '@/address/address'
import { checkString } from '@/core/texts/text'
import { siteLine } from '../../people'

/** The address of a site as the map services find it; empty for an order that names none. */
export const siteAddress = (order: OrderPlace) => checkString(siteLine(order))
