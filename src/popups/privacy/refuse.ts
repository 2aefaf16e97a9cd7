import { endSession } from '@/core/user/sign-in'
import { quitApp } from '@/platform/life-cycle'
import { store } from '@/platform/store'
import { closeView, sendEvent } from '@/platform/views'

/** Signs the user out and quits the app. If the phone doesn't let the app quit, it continues without a user. */
export async function refusePrivacyPolicyAndQuit() {
  store.set('disAgreeAppDelegateTime', String(Math.floor(Date.now() / 1000)))
  endSession()
  closeView('identify')
  await store.written()
  await quitApp()
  sendEvent('index', 'refreshpage')
}
