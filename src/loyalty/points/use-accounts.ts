import { computed, ref, shallowRef, watch } from 'vue'
import { isSameId } from '@/core/server/answers'
import { openRealNameCheck } from '@/core/app/navigation'
import { currentUser } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import type { LoyaltyHolder } from '../holder'
import {
  needsIdentityProof,
  hasProvedIdentity,
  ownPointsAccounts,
  loadPointsAccounts,
  type CustomerManager,
  type PointsAccount,
} from './accounts'

declare module '@/platform/store' {
  interface Stored {
    integralStoreDic: PointsAccount
  }
}

/**
 * Returns the account to show first: the one that the user chose last on any points screen or, without a choice, the
 * one at the user's own store.
 */
function preferredAccount(accounts: PointsAccount[]) {
  if (accounts.length < 2) return accounts[0]
  const storeId = store.record('integralStoreDic')?.storeId ?? currentUser()?.storeId
  return accounts.find(account => isSameId(account.storeId, storeId))
}

export type PointsAccounts = ReturnType<typeof usePointsAccounts>

/** Loads a customer's points accounts, and keeps which of them the screen shows. */
export function usePointsAccounts(holder: LoyaltyHolder, manager?: CustomerManager) {
  const all = useLoad(
    () => (holder.isOwn ? ownPointsAccounts.renew() : loadPointsAccounts(holder, manager)),
    {
      follows: 'exchange',
    },
  )

  const shown = shallowRef<PointsAccount>()
  const isShown = ({ id }: PointsAccount) => isSameId(id, shown.value?.id)
  const isChoosing = ref(false)
  const hasJustProved = ref(false)
  /** Grows when accounts are loaded or chosen. The lists about the shown account are then loaded again. */
  const round = ref(0)

  function showAccount(account: PointsAccount | undefined) {
    round.value++
    shown.value = account
    isChoosing.value = !account
    if (account && all.data.value!.length > 1) store.set('integralStoreDic', account)
  }

  watch(
    all.data,
    (accounts = []) => {
      hasJustProved.value = false
      showAccount(accounts.find(isShown) ?? preferredAccount(accounts))
      if (!shown.value && accounts.length) toast('请选择积分兑换门店！')
    },
    { flush: 'sync' },
  )

  useView().on('doneAuthentication', () => (hasJustProved.value = true))
  const hasProved = computed(
    () => hasJustProved.value || Boolean(shown.value && hasProvedIdentity(shown.value)),
  )

  return {
    holder,
    all,
    shown,
    isChoosing,
    hasProved,
    shouldProve: computed(() => !hasProved.value && needsIdentityProof(shown.value?.levelName)),
    prove: () =>
      openRealNameCheck({ cusId: holder.id, cusName: holder.name, cusType: holder.identityType ?? '' }),
    round,
    isShown,
    choose: (account: PointsAccount): unknown => showAccount(account),
    /** Loads the accounts and the lists again, even if the accounts haven't changed. */
    async refresh() {
      const before = round.value
      await all.load()
      if (round.value === before) round.value++
    },
  }
}
