import { ref } from 'vue'
import { readWithFreshToken } from '@/core/server/request'
import { useLoadFailure } from '@/core/server/source'
import { ActionEnded } from '@/platform/ended'
import { useView } from '@/platform/use-view'

/**
 * Runs steps that ask the server or the user. A new run ends the earlier one, whose answers are then ignored. If a step
 * fails, the page shows why, and `failed` gets the reason.
 */
export function useRestartableSteps({
  begun,
  failed,
}: {
  begun: () => void
  failed: (reason: string) => void
}) {
  const view = useView()
  const { failure, fail } = useLoadFailure({ showsFailure: true })
  const isBusy = ref(false)
  let newest = 0

  async function run(steps: () => unknown) {
    newest++
    begun()
    failure.value = ''
    isBusy.value = true
    try {
      await steps()
    } catch (error) {
      if (error instanceof ActionEnded) return
      fail(error, true)
      failed(failure.value)
    }
    isBusy.value = false
  }

  /** Waits for an answer inside a run. Ends the run if another run has begun or the view has closed. */
  async function still<T>(answer: Promise<T>) {
    const own = newest
    await Promise.allSettled([answer])
    if (own !== newest || view.ended) throw new ActionEnded()
    return answer
  }

  /** Asks the server, and renews an expired login. Ends the run if another run has begun or the view has closed. */
  const ask = <T>(question: () => Promise<T>) => still(readWithFreshToken(question))

  return { isBusy, failure, run, still, ask }
}
