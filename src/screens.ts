import { registerLater, registerScreens } from '@/platform/screens'
import home from './home/screens'

/** Every area has a table of its screens. The home's comes with the app, all others once it stands. */
export function registerAllScreens() {
  registerScreens(home)
  registerLater(() => import('./later-screens'))
}
