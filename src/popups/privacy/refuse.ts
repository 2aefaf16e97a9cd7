import { removeStorageItemAfterLogout } from '@/core/user/sign-in'
import { quitApp } from '@/platform/life-cycle'
import { store } from '@/platform/store'
import { closeView, fire } from '@/platform/views'

/** Signs the user out and ends the app. Where it can't end itself it goes on as a visitor's. */
export async function refusePrivacyPolicy() {
  store.set('disAgreeAppDelegateTime', String(Math.floor(Date.now() / 1000)))
  removeStorageItemAfterLogout()
  closeView('identify')
  await store.written()
  await quitApp()
  fire('index', 'refreshpage')
}
