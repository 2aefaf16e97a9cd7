import { computed, ref, watch } from 'vue'
import { useChanges } from '@/core/server/changes'
import { useLoad } from '@/core/server/work'
import type { AccountExtras } from './account'

/**
 * The account that a form was opened for, or that the user has chosen there by `fromView`. The balance that was handed
 * over holds until the account changes, as by a payment or an application that got no answer: then it is asked for, and so
 * is that of an account that he chooses.
 */
export function useCurrentAccount<Opened extends AccountExtras>(
  opened: Opened,
  askBalance: (fromView: AccountExtras['fromView']) => Promise<AccountExtras>,
) {
  const fromView = ref(opened.fromView)
  const asked = useLoad(
    async () => {
      const account = fromView.value
      return { ...(await askBalance(account)), fromView: account }
    },
    { later: true, isAside: true },
  )
  useChanges('account', asked.renew)
  watch(fromView, asked.load)

  const account = computed<Opened>(() => {
    const chosen = { ...opened, fromView: fromView.value }
    if (asked.data.value?.fromView === fromView.value) return { ...chosen, ...asked.data.value }
    // Whoever opened the form told nothing of the other account.
    return fromView.value === opened.fromView
      ? chosen
      : { ...chosen, myBalance: undefined, storeBalance: undefined }
  })
  return { fromView, account }
}
