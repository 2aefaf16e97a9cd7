import { ref } from 'vue'
import { failureText } from '@/core/request'
import { badgeCount, setBadgeCount } from '@/platform/badge'
import { systemName } from '@/platform/device'
import { removeNotifications } from '@/platform/push'

/** The number on the app's icon. An iPhone counts it down with what the user reads; Android begins anew at once. */
export function useAppBadge() {
  const isCounted = systemName() === 'iOS'
  const total = ref(0)

  /** Nobody hears of a phone that shows no numbers. */
  const quietly = (work: () => Promise<unknown>) => void work().catch(failure => void failureText(failure))

  async function show() {
    if (isCounted) total.value = await badgeCount()
    else await setBadgeCount(0)
  }
  quietly(show)

  return {
    total,
    lower: (count: number) =>
      quietly(async () => {
        if (isCounted && count) await setBadgeCount((await badgeCount()) - count)
        await show()
      }),
    /** The phone's list of messages goes with it. */
    clear: () =>
      quietly(async () => {
        await setBadgeCount(0)
        total.value = 0
        await removeNotifications()
      }),
  }
}
