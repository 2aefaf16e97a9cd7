import type { OrderPlace } from '@/address/address'
import { placeSearchText } from '@/core/texts/text'
import { siteAddressLine } from '../../people'

/** Returns the address of a site in a form that map services find. Empty if the order has no address. */
export const siteSearchText = (order: OrderPlace) => placeSearchText(siteAddressLine(order))
