import { page, popup } from '@/platform/screens'
import type { Address, SavedAddress } from './address'
import type { FormExtras } from './address-form'
import type { AddressQuestion } from './picking'
import type { StreetAnswer } from './street-check'

const form = () => import('./addressDetail.vue')

const screens = {
  qdrSelectAddress: popup(() => import('./qdrSelectAddress.vue')),
  qdrAddressCheckStreet: popup<{ addressInfo: SavedAddress }, StreetAnswer>(
    () => import('./qdrAddressCheckStreet.vue'),
  ),
  // Who asks it gets the address that the user taps.
  'page/personal/address': page<AddressQuestion, Address>(() => import('./address.vue')),
  'page/personal/addressAdd': page<FormExtras, Address>(form),
  'page/personal/addressEdit': page<FormExtras, Address>(form),
  'page/personal/address-edit': page<FormExtras, Address>(form, { older: true }),
  'page/personal/addressDetail': page<FormExtras, Address>(form),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
declare module '@/platform/store' {
  interface Stored {
    /** The guide to the map was shown. */
    mapguide: 'true'
  }
}
