import { ref } from 'vue'
import { withFreshToken } from '@/core/server/request'
import { useFailure } from '@/core/server/source'
import { Ended } from '@/platform/ended'
import { useView } from '@/platform/use-view'

/**
 * Questions to the server and the user that follow each other. A new run takes the place of the one before, which ends
 * where it waits: its answers count no more. `failed` learns why there was no answer, and shows it in the page.
 */
export function useSteps({ begun, failed }: { begun: () => void; failed: (reason: string) => void }) {
  const view = useView()
  const { failure, fail } = useFailure({ showsFailure: true })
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
      if (error instanceof Ended) return
      fail(error, true)
      failed(failure.value)
    }
    isBusy.value = false
  }

  /** Inside a run: waits for an answer, and ends here when another run has begun or the view has closed. */
  async function still<T>(answer: Promise<T>) {
    const own = newest
    await Promise.allSettled([answer])
    if (own !== newest || view.ended) throw new Ended()
    return answer
  }

  /** The same for what reads from the server. */
  const ask = <T>(question: () => Promise<T>) => still(withFreshToken(question))

  return { isBusy, failure, run, still, ask }
}
