import { registerPlugin } from '@capacitor/core'
import type { BadgePlugin } from '@capawesome/capacitor-badge'
import { systemName } from './device'
import { Phone } from './phone'
import { loadSimulation } from './simulation'

const Badge = registerPlugin<BadgePlugin>('Badge', { web: loadSimulation })

/**
 * Returns the number on the app's icon. Asks the iPhone and not the badge plugin, which doesn't notice when a push
 * message changes the number.
 */
export const badgeCount = async () => (await Phone.getBadge()).count
export const setBadgeCount = (count: number) => Badge.set({ count: Math.max(0, count) })

/** Does nothing on Android, which doesn't count single messages. */
export async function lowerBadgeBy(count: number) {
  if (count && systemName() === 'iOS') await setBadgeCount((await badgeCount()) - count)
}
