import { computed, ref, shallowRef, watch } from 'vue'
import { isSameId } from '@/core/server/answers'
import { openMemberCheck } from '@/core/app/navigation'
import { currentUser } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import type { Holder } from '../holder'
import {
  isHighLevel,
  isProven,
  ownAccounts,
  pointsAccountsOf,
  type CustomerManager,
  type PointsAccount,
} from './accounts'

declare module '@/platform/store' {
  interface Stored {
    integralStoreDic: PointsAccount
  }
}

/** The account of the last choice, which all screens of points share, or else that of the user's own store. */
function usualOf(accounts: PointsAccount[]) {
  if (accounts.length < 2) return accounts[0]
  const storeId = store.record('integralStoreDic')?.storeId ?? currentUser()?.storeId
  return accounts.find(account => isSameId(account.storeId, storeId))
}

export type Accounts = ReturnType<typeof useAccounts>

/** A customer's points accounts, of which a screen shows one. */
export function useAccounts(holder: Holder, manager?: CustomerManager) {
  const all = useLoad(() => (holder.isOwn ? ownAccounts.renew() : pointsAccountsOf(holder, manager)), {
    follows: 'exchange',
  })

  const shown = shallowRef<PointsAccount>()
  const isShown = ({ id }: PointsAccount) => isSameId(id, shown.value?.id)
  const isChoosing = ref(false)
  const hasJustProved = ref(false)
  /** Counts loads and choices: each begins the lists about the account anew. */
  const round = ref(0)

  function show(account: PointsAccount | undefined) {
    round.value++
    shown.value = account
    isChoosing.value = !account
    if (account && all.data.value!.length > 1) store.set('integralStoreDic', account)
  }

  watch(
    all.data,
    (accounts = []) => {
      hasJustProved.value = false
      show(accounts.find(isShown) ?? usualOf(accounts))
      if (!shown.value && accounts.length) toast('请选择积分兑换门店！')
    },
    { flush: 'sync' },
  )

  useView().on('doneAuthentication', () => (hasJustProved.value = true))
  const hasProved = computed(() => hasJustProved.value || Boolean(shown.value && isProven(shown.value)))

  return {
    holder,
    all,
    shown,
    isChoosing,
    hasProved,
    mustProve: computed(() => !hasProved.value && isHighLevel(shown.value?.levelName)),
    prove: () =>
      openMemberCheck({ cusId: holder.id, cusName: holder.name, cusType: holder.identityType ?? '' }),
    round,
    isShown,
    choose: (account: PointsAccount): unknown => show(account),
    /** The lists begin anew, also when the accounts are as before. */
    async refresh() {
      const before = round.value
      await all.load()
      if (round.value === before) round.value++
    },
  }
}
