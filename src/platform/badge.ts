import { registerPlugin } from '@capacitor/core'
import type { BadgePlugin } from '@capawesome/capacitor-badge'
import { systemName } from './device'
import { Phone } from './phone'
import { loadSimulation } from './simulation'

const Badge = registerPlugin<BadgePlugin>('Badge', { web: loadSimulation })

/**
 * Asks an iPhone for the number on the app's icon. Push messages change this number, too, so the plugin that
 * sets it doesn't know it.
 */
export const badgeCount = async () => (await Phone.getBadge()).count
export const setBadgeCount = (count: number) => Badge.set({ count: Math.max(0, count) })

/** Does nothing on Android, which doesn't count single messages. */
export async function lowerBadgeBy(count: number) {
  if (count && systemName() === 'iOS') await setBadgeCount((await badgeCount()) - count)
}
