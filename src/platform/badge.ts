import { registerPlugin } from '@capacitor/core'
import type { BadgePlugin } from '@capawesome/capacitor-badge'
import { systemName } from './device'
import { Phone } from './phone'
import { simulation } from './simulation'

const Badge = registerPlugin<BadgePlugin>('Badge', { web: simulation })

/** The number on an iPhone's icon. Push messages change it too, so the plugin that sets it doesn't know it. */
export const badgeCount = async () => (await Phone.getBadge()).count
export const setBadgeCount = (count: number) => Badge.set({ count: Math.max(0, count) })

/** Takes messages that the user has read off the number. Only an iPhone counts them one by one. */
export async function lowerBadge(count: number) {
  if (count && systemName() === 'iOS') await setBadgeCount((await badgeCount()) - count)
}
