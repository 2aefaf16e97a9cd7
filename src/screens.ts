import { registerScreensLater, registerScreens } from '@/platform/screens'
import home from './home/screens'

/**
 * Tells the app which screens exist. The table of the home page is part of the first download, the tables of all other
 * areas are loaded after the start.
 */
export function registerAllScreens() {
  registerScreens(home)
  registerScreensLater(() => import('./later-screens'))
}
