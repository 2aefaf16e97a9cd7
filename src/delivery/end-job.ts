import { tellChange, tellNews } from '@/core/server/changes'
import { closeFinished } from '@/core/entry/close-finished'
import { failureText, orNothing, Refusal } from '@/core/server/request'
import { mayHaveHappened } from '@/core/server/work'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findStanding, type JobOf } from './job'

interface JobEnd {
  /** What the driver reads once the server has confirmed it. */
  done: string
  /** What else ends with the job. */
  closed?: () => void
}

/**
 * For a screen that ends a job, by a receipt, a refusal or a pickup: `await end(() => post(…))` sends it once, and closes
 * what shows the job. Without an answer the driver reads how the job stands now, for a colleague or the customer may have
 * ended it in another way. When nobody knows, it is asked again before the next try.
 */
export function useJobEnd(job: JobOf<0 | 1>, { done, closed }: JobEnd) {
  const view = useView()
  const isReturn = job.orderType === 1
  const changed = [isReturn ? 'return' : 'order', job.orderNumber] as const
  let mayHaveEnded = false

  /** After a request that got no answer: whether the job has ended, by it or otherwise. The driver reads how it stands. */
  const hasEnded = async () => mayHaveEnded && tellEnd(await findStanding(job))

  function tellEnd(standing: Awaited<ReturnType<typeof findStanding>>) {
    if (!standing || standing.isOpen) return false
    void alert(`没有收到服务器的确认。此单目前的状态：${standing.text}，请核对！`)
    close()
    return true
  }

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
      const standing = await orNothing(() => findStanding(job))
      if (tellEnd(standing)) return
      // The driver may turn back now: the lists ask whether the job is still open.
      tellNews(...changed)
      const message = standing ? failureText(failure) : '没有收到服务器的确认，操作可能已经成功，请稍后再试！'
      throw new Refusal({ code: -1, message })
    }
    toast(done)
    close()
  }

  /** The job is done: its screens close, and the lists follow. */
  function close() {
    closed?.()
    closeFinished(view, [isReturn ? 'returnInfo' : 'deliveryInfo'])
    view.close()
    tellChange(...changed)
  }

  /** After a refusal: somebody else may have ended the job. */
  async function closeEnded() {
    const standing = await view.still(orNothing(() => findStanding(job)))
    if (standing?.isOpen === false) close()
  }

  return { end, hasEnded, close, closeEnded }
}
