import { ref } from 'vue'
import { clearPhone } from '@/core/user/phone-messages'
import { ignoreFailure } from '@/core/server/request'
import { badgeCount, lowerBadge, setBadgeCount } from '@/platform/badge'
import { systemName } from '@/platform/device'

/** Nobody hears of a phone that shows no numbers. */
const quietly = (work: () => Promise<unknown>) => void work().catch(ignoreFailure)

/** The number on the app's icon. An iPhone counts it down with what the user reads; Android begins anew at once. */
export function useAppBadge() {
  const isCounted = systemName() === 'iOS'
  const total = ref(0)

  async function show() {
    if (isCounted) total.value = await badgeCount()
    else await setBadgeCount(0)
  }
  quietly(show)

  return {
    total,
    lower: (count: number) =>
      quietly(async () => {
        await lowerBadge(count)
        await show()
      }),
    clear() {
      total.value = 0
      clearPhone()
    },
  }
}
