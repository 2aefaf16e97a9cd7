import type { ReleaseNotes } from '@/core/app/release-notes'
import { page, popup } from '@/platform/screens'

const screens = {
  /** Without `info`, the user reads the notes of the running version. */
  updateLogInfo: popup<{ info?: ReleaseNotes }>(() => import('./updateLogInfo.vue')),
  updateLog: page(() => import('./updateLog.vue')),
  updateLogDetail: page<{ logDic: ReleaseNotes }>(() => import('./updateLogDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
