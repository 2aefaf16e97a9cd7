import { computed, ref, watch } from 'vue'
import { renewAfterChanges } from '@/core/server/changes'
import { useLoad } from '@/core/server/work'
import type { AccountExtras } from './account'

/**
 * Returns the account of a form, with its balance. The form begins with the account from the opener. Setting `fromView`
 * switches to another account.
 * `askBalance` loads the balance after a switch, and after a payment or another change of the account.
 */
export function useFormAccount<Opened extends AccountExtras>(
  opened: Opened,
  askBalance: (fromView: AccountExtras['fromView']) => Promise<AccountExtras>,
) {
  const fromView = ref(opened.fromView)
  const loaded = useLoad(
    async () => {
      const account = fromView.value
      return { ...(await askBalance(account)), fromView: account }
    },
    { later: true, isSecondary: true },
  )
  renewAfterChanges('account', loaded.renew)
  watch(fromView, loaded.load)

  const account = computed<Opened>(() => {
    const chosen = { ...opened, fromView: fromView.value }
    if (loaded.data.value?.fromView === fromView.value) return { ...chosen, ...loaded.data.value }
    // If the user has chosen the other account, its balance is unknown until it has loaded.
    return fromView.value === opened.fromView
      ? chosen
      : { ...chosen, myBalance: undefined, storeBalance: undefined }
  })
  return { fromView, account }
}
