import { computed } from 'vue'
import type { Page } from '@/core/server/request'
import { useLoad } from '@/core/server/work'
import { usePagedList } from '@/ui/paged-list'
import type { Change, Numbered } from './changes'

export type Account<Line extends Change = Change> = ReturnType<typeof useAccount<unknown, Line>>

function useBalance<Balance>(ask: () => Promise<Balance>) {
  const { data, loading, failure, load, renew } = useLoad(ask, {
    follows: 'account',
    later: true,
    isAside: true,
  })
  /** Nothing while it is not known: what is shown and handed on must be true. */
  const balance = computed(() => (loading.value || failure.value ? undefined : data.value))
  return { balance, load, renew, failure }
}

/** An account's balance and one of its logs. Some have another balance beside it. */
export function useAccount<Balance, Line extends Change>(
  askBalance: () => Promise<Balance>,
  askLog: (page: number) => Promise<Page<Numbered<Line>>>,
  askOther: () => Promise<number | undefined> = async () => undefined,
) {
  const own = useBalance(askBalance)
  const { balance, load } = own
  const other = useBalance(askOther)
  const log = usePagedList(askLog, { follows: 'account', key: ({ key }) => key, later: true })
  const loadAll = () => Promise.all([load(), other.load()])

  return {
    balance,
    other: other.balance,
    log,
    /** For whoever can't go on without the balance: as long as there is none, it is asked for. */
    async isKnown() {
      if (balance.value === undefined) await load()
      return balance.value !== undefined
    },
    refresh: () => Promise.all([loadAll(), log.refresh()]),
    /** For another account than before. */
    reload: () => Promise.all([loadAll(), log.reload()]),
  }
}
