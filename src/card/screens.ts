import { page } from '@/platform/screens'
import type { BusinessCard } from './card'

const screens = {
  'page/guide/myBusinessCard': page(() => import('./myBusinessCard.vue')),
  'page/guide/myBusinessCardInfo': page(() => import('./myBusinessCardInfo.vue')),
  'page/guide/myBusinessCardEdit': page<{ info?: BusinessCard }>(() => import('./myBusinessCardEdit.vue')),
  // Takes the path of a picture. Returns the path of the part that the user has cut out.
  'page/guide/editPicture': page<{ path?: string }, string>(() => import('./editPicture.vue')),
  'page/guide/myBusinessCardFeedBack': page(() => import('./myBusinessCardFeedBack.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
