import { setBadgeCount } from '@/platform/badge'
import { removeNotifications } from '@/platform/push'
import { ignoreFailure } from '../server/request'

/**
 * Removes the number from the app's icon, and the app's messages from the phone's list. Failures are ignored,
 * because some phones have neither.
 */
export function clearNotifications() {
  void setBadgeCount(0).catch(ignoreFailure)
  void removeNotifications().catch(ignoreFailure)
}
