import { createApp } from 'vue'
import { renewTokensBy } from '@/core/server/request'
import { replaceToken } from '@/core/user/sign-in'
import { endServiceForOneOrder } from '@/core/user/staff'
import { prepareServers } from '@/core/app/start'
import { Ended } from '@/platform/ended'
import { tellAllChanges } from '@/platform/field-changes'
import { whenIdle } from '@/platform/idle'
import { announceNetworks } from '@/platform/network'
import { allKnown } from '@/platform/screens'
import { loadStore } from '@/platform/store'
import { guardTaps } from '@/platform/taps'
import { openBase, showBase } from '@/platform/views'
import App from './App.vue'
import { registerAllScreens } from './screens'

/** The app, not drawn yet. */
export function makeApp() {
  renewTokensBy(replaceToken)
  const app = createApp(App)
  app.config.errorHandler = error => {
    // What a closed screen was still waiting for is no failure.
    if (!(error instanceof Ended)) console.error(error)
  }
  return app
}

/** All that must stand before the first screen is drawn. */
export async function startApp() {
  registerAllScreens()
  // Work that ended with its view and that nobody waited for.
  addEventListener('unhandledrejection', event => event.reason instanceof Ended && event.preventDefault())
  guardTaps()
  tellAllChanges()
  await loadStore()
  prepareServers()
  // The phone may have ended the app in the middle of an order.
  endServiceForOneOrder()
  void whenIdle().then(allKnown)
  void whenIdle()
    .then(() => import('@/platform/files'))
    .then(({ clearLeftovers }) => clearLeftovers())
  void whenIdle()
    .then(() => import('@/platform/keyboard'))
    .then(({ followKeyboard }) => followKeyboard())
  void announceNetworks()
  openBase('index', 'index')
  showBase('index')
}
