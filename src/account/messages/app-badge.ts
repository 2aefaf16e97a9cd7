import { ref } from 'vue'
import { clearNotifications } from '@/core/user/phone-messages'
import { ignoreFailure } from '@/core/server/request'
import { badgeCount, lowerBadgeBy, setBadgeCount } from '@/platform/badge'
import { systemName } from '@/platform/device'

/** Ignores failures: some phones can't show a number on the icon. */
const runSilently = (work: () => Promise<unknown>) => void work().catch(ignoreFailure)

/**
 * Manages the number on the app's icon. An iPhone subtracts the messages that the user reads. On Android, the number
 * becomes 0 at once.
 */
export function useAppBadge() {
  const isCounted = systemName() === 'iOS'
  const total = ref(0)

  async function show() {
    if (isCounted) total.value = await badgeCount()
    else await setBadgeCount(0)
  }
  runSilently(show)

  return {
    total,
    lower: (count: number) =>
      runSilently(async () => {
        await lowerBadgeBy(count)
        await show()
      }),
    clear() {
      total.value = 0
      clearNotifications()
    },
  }
}
