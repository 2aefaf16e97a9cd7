import { computed } from 'vue'
import { useChanges } from '@/core/server/changes'
import { useLoad } from '@/core/server/work'
import type { AccountExtras } from './account'

/**
 * The account that a form was opened for. The balance that was handed over holds until the account changes, as by a
 * payment or an application that got no answer: then it is asked for.
 */
export function useCurrentAccount(opened: () => AccountExtras, askBalance: () => Promise<AccountExtras>) {
  const changed = useLoad(askBalance, { later: true })
  useChanges('account', changed.load)
  return computed<AccountExtras>(() => ({ ...opened(), ...changed.data.value }))
}
