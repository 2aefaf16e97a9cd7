import { changed } from '@/core/changes'
import { failureText, orNothing, Refusal } from '@/core/request'
import { mayHaveHappened } from '@/core/work'
import { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { isOpen, type JobOf } from './job'

/**
 * For a screen that ends a job, by a receipt, a refusal or a pickup: `await end(() => post(…))` sends it once. Without an
 * answer the list of open jobs tells whether it has happened; when that isn't known either, it is asked again before the
 * next try.
 */
export function useJobEnd(job: JobOf<0 | 1>) {
  const view = useView()
  const isReturn = job.orderType === 1
  let mayHaveEnded = false

  /** By a request that got no answer. */
  const hasEnded = async () => mayHaveEnded && !(await isOpen(job))

  async function end(request: () => Promise<unknown>) {
    if (await hasEnded()) return
    try {
      await request()
    } catch (failure) {
      if (!mayHaveHappened(failure)) {
        await closeEnded()
        throw failure
      }
      mayHaveEnded = true
      const isLeft = await orNothing(() => isOpen(job))
      if (isLeft === false) return
      const message = isLeft ? failureText(failure) : '没有收到服务器的确认，操作可能已经成功，请稍后再试！'
      throw new Refusal({ code: -1, message })
    }
  }

  /** The job is done: its screens close, and the lists follow. */
  function close() {
    closeView(isReturn ? 'returnInfo' : 'deliveryInfo')
    view.close()
    changed(isReturn ? 'return' : 'order', job.orderNumber)
  }

  /** After a refusal: somebody else may have ended the job. */
  async function closeEnded() {
    if ((await view.still(orNothing(() => isOpen(job)))) === false) close()
  }

  return { end, hasEnded, close, closeEnded }
}
