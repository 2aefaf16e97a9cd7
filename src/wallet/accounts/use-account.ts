import { computed } from 'vue'
import type { Page } from '@/core/request'
import { useLoad } from '@/core/work'
import { usePagedList } from '@/ui/paged-list'
import type { Change, Numbered } from './changes'

export type Account<Line extends Change = Change> = ReturnType<typeof useAccount<unknown, Line>>

/** An account's balance and one of its logs. */
export function useAccount<Balance, Line extends Change>(
  askBalance: () => Promise<Balance>,
  askLog: (page: number) => Promise<Page<Numbered<Line>>>,
) {
  const load = useLoad(askBalance, { later: true })
  const log = usePagedList(askLog, { key: ({ key }) => key, later: true })

  /** Nothing while it is not known: what is shown and handed on must be true. */
  const balance = computed(() => (load.loading.value || load.failure.value ? undefined : load.data.value))

  return {
    balance,
    log,
    /** For whoever can't go on without the balance: as long as there is none, it is asked for. */
    async isKnown() {
      if (balance.value === undefined) await load.load()
      return balance.value !== undefined
    },
    refresh: () => Promise.all([load.load(), log.refresh()]),
    /** After a change: the user keeps his place in the log. */
    renew: () => Promise.all([load.load(), log.renew()]),
    /** For another account than before. */
    reload: () => Promise.all([load.load(), log.reload()]),
  }
}
