import { computed } from 'vue'
import type { ListPage } from '@/core/server/request'
import { useLoad } from '@/core/server/work'
import { usePagedList } from '@/ui/paged-list'
import type { AccountChange, WithKey } from './changes'

export type LoadedAccount<Line extends AccountChange = AccountChange> = ReturnType<
  typeof useAccount<unknown, Line>
>

function useBalance<Balance>(ask: () => Promise<Balance>) {
  const { data, loading, failure, load } = useLoad(ask, {
    follows: 'account',
    later: true,
    isSecondary: true,
  })
  /** Missing while the balance is loading, and after a failure: an old balance must not be shown or passed on. */
  const balance = computed(() => (loading.value || failure.value ? undefined : data.value))
  return { balance, load }
}

/** Loads an account's balance and one of its logs. `askOther` loads a second balance, which only some accounts have. */
export function useAccount<Balance, Line extends AccountChange>(
  askBalance: () => Promise<Balance>,
  askLog: (page: number) => Promise<ListPage<WithKey<Line>>>,
  askOther: () => Promise<number | undefined> = async () => undefined,
) {
  const { balance, load } = useBalance(askBalance)
  const other = useBalance(askOther)
  const log = usePagedList(askLog, { follows: 'account', key: ({ key }) => key, later: true })
  const loadAll = () => Promise.all([load(), other.load()])

  return {
    balance,
    other: other.balance,
    log,
    /** Returns whether the balance is known. If the balance is missing, loads it first. */
    async loadMissingBalance() {
      if (balance.value === undefined) await load()
      return balance.value !== undefined
    },
    refresh: () => Promise.all([loadAll(), log.refresh()]),
    /** Loads the balances and the log of another account after the user has chosen it. */
    reload: () => Promise.all([loadAll(), log.reload()]),
  }
}
