import { registerPlugin } from '@capacitor/core'
import { systemName } from './device'
import { simulation } from './simulation'

/** The number on the app's icon. The system counts it up with each push message. */
export interface BadgePlugin {
  get(): Promise<{ count: number }>
  /** The push service's part on an iPhone goes on counting from here: the plugin tells it too. */
  set(options: { count: number }): Promise<void>
}

const Badge = registerPlugin<BadgePlugin>('AppBadge', { web: simulation })

export const badgeCount = async () => (await Badge.get()).count
export const setBadgeCount = (count: number) => Badge.set({ count: Math.max(0, count) })

/** Takes messages that the user has read off the number. Only an iPhone counts them one by one. */
export async function lowerBadge(count: number) {
  if (count && systemName() === 'iOS') await setBadgeCount((await badgeCount()) - count)
}
