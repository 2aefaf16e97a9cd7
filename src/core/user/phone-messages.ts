import { setBadgeCount } from '@/platform/badge'
import { removeNotifications } from '@/platform/push'
import { ignoreFailure } from '../server/request'

/** Takes the number off the app's icon, and its messages out of the phone's list. Nobody hears of a phone that shows none. */
export function clearPhone() {
  void setBadgeCount(0).catch(ignoreFailure)
  void removeNotifications().catch(ignoreFailure)
}
