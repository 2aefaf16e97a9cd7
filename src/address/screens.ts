import { page, popup } from '@/platform/screens'

const form = () => import('./addressDetail.vue')

const screens = {
  qdrSelectAddress: popup(() => import('./qdrSelectAddress.vue')),
  qdrAddressCheckStreet: popup(() => import('./qdrAddressCheckStreet.vue')),
  'page/personal/address': page(() => import('./address.vue')),
  'page/personal/addressAdd': page(form),
  'page/personal/addressEdit': page(form),
  'page/personal/address-edit': page(form, { older: true }),
  'page/personal/addressDetail': page(form),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
