import { removeLoaclSelectCustomer } from '@/core/staff'
import { prepareServers } from '@/core/start'
import { clearLeftovers } from '@/platform/files'
import { announceNetworks } from '@/platform/network'
import { loadStore } from '@/platform/store'
import { openBase, showBase } from '@/platform/views'
import { registerAllScreens } from './screens'

/** All that must stand before the first screen is drawn. */
export async function startApp() {
  registerAllScreens()
  await loadStore()
  prepareServers()
  // The phone may have ended the app in the middle of an order.
  removeLoaclSelectCustomer()
  void clearLeftovers()
  void announceNetworks()
  openBase('index', 'index')
  showBase('index')
}
