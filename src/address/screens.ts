/*
 * Registers the popups and pages for addresses under the names by which they are asked for, with
 * the types of what they take and answer. The declarations at the end add these names to the types
 * of the platform's views, and a key to those of its store.
 */
import { page, popup } from '@/platform/screens'
import type { Address, SavedAddress } from './address'
import type { AddressFormExtras } from './address-form'
import type { AddressBookExtras } from './picking'
import type { StreetCheckAnswer } from './street-check'

/**
 * Four names share this function, so they all lead to the same component.
 */
const form = () => import('./addressDetail.vue')

const screens = {
  qdrSelectAddress: popup(() => import('./qdrSelectAddress.vue')),
  qdrAddressCheckStreet: popup<{ addressInfo: SavedAddress }, StreetCheckAnswer>(
    () => import('./qdrAddressCheckStreet.vue'),
  ),
  'page/personal/address': page<AddressBookExtras, Address>(() => import('./address.vue')),
  'page/personal/addressAdd': page<AddressFormExtras, Address>(form),
  'page/personal/addressEdit': page<AddressFormExtras, Address>(form),
  'page/personal/address-edit': page<AddressFormExtras, Address>(form, { older: true }),
  'page/personal/addressDetail': page<AddressFormExtras, Address>(form),
}
export default screens

type Here = typeof screens
/**
 * Takes its names and types from the object above, so a new entry there needs no second
 * declaration.
 */
declare module '@/platform/views' {
  interface Views extends Here {}
}
declare module '@/platform/store' {
  interface Stored {
    /** Set after the user has closed the hint about the map. */
    mapguide: 'true'
  }
}
