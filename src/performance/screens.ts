/*
 * Maps view paths to lazily imported Vue pages: four entries load the same performance page and
 * differ only in the `version` they pass, and the table's type is merged into the shared `Views`
 * interface.
 */
import { page } from '@/platform/screens'

const load = () => import('./PerformancePage.vue')

const screens = {
  'page/guide/achievement': page(load, { version: 'achievement' }),
  'page/guide/achievementQJ': page(load, { version: 'achievementQJ' }),
  'page/guide/achievementInfo': page(load, { version: 'achievementInfo' }),

  // Pages without a menu entry: only push messages open them
  'page/guide/achievementV0': page(load, { version: 'achievementV0' }),
  'page/receingMap/receingMap': page(() => import('./receingMap.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
