import { createApp } from 'vue'
import { setTokenRenewal } from '@/core/server/request'
import { renewTokenAndThrow } from '@/core/user/sign-in'
import { endServiceForOneOrder } from '@/core/user/staff'
import { migrateStoredSettings } from '@/core/app/start'
import { ActionEnded } from '@/platform/ended'
import { sendMissingChangeEvents } from '@/platform/field-changes'
import { waitUntilAppIdle } from '@/platform/idle'
import { toastNetworkChanges } from '@/platform/network'
import { loadRemainingScreens } from '@/platform/screens'
import { loadStoredValues } from '@/platform/store'
import { ignoreTapsOnNewContent } from '@/platform/taps'
import { addPermanentView, showPermanentView } from '@/platform/views'
import App from './App.vue'
import { registerAllScreens } from './screens'

/** Creates the app without showing it. */
export function makeApp() {
  setTokenRenewal(renewTokenAndThrow)
  const app = createApp(App)
  app.config.errorHandler = error => {
    // An action that ended because its screen was closed is no error.
    if (!(error instanceof ActionEnded)) console.error(error)
  }
  return app
}

/** Prepares everything that the first screen needs. */
export async function startApp() {
  registerAllScreens()
  // Also ignores ended actions for whose result no code has waited.
  addEventListener(
    'unhandledrejection',
    event => event.reason instanceof ActionEnded && event.preventDefault(),
  )
  ignoreTapsOnNewContent()
  sendMissingChangeEvents()
  await loadStoredValues()
  migrateStoredSettings()
  // If the phone has closed the app in the middle of an order for a customer, this customer is still stored.
  endServiceForOneOrder()
  void waitUntilAppIdle().then(loadRemainingScreens)
  void waitUntilAppIdle()
    .then(() => import('@/platform/files'))
    .then(({ deleteUnsentPictures }) => deleteUnsentPictures())
  void waitUntilAppIdle()
    .then(() => import('@/platform/keyboard'))
    .then(({ keepFieldAboveKeyboard }) => keepFieldAboveKeyboard())
  void toastNetworkChanges()
  addPermanentView('index', 'index')
  showPermanentView('index')
}
