import { tellChange, tellChangeByOthers } from '@/core/server/changes'
import { closeScreensOfFinishedTask } from '@/core/entry/close-finished'
import { failureText, orNothing, Refusal } from '@/core/server/request'
import { mayHaveHappened } from '@/core/server/work'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findJobState, type JobReference } from './job'

interface JobEndOptions {
  /** The text that the driver reads once the server has confirmed the request. */
  done: string
  /** Called when the job has ended, for example to delete its photos. */
  closed?: () => void
}

/**
 * Returns functions that end a job by a receipt, a refusal or a pickup. `await end(() => post(…))` sends the request
 * once, and then closes the screens that show the job.
 * If the server doesn't answer, the driver reads the state of the job, because a colleague or the customer may have
 * ended it in another way. If the state can't be loaded, the app loads it before the next try.
 */
export function useJobEndRequest(job: JobReference<0 | 1>, { done, closed }: JobEndOptions) {
  const view = useView()
  const isReturn = job.orderType === 1
  const changedRecord = [isReturn ? 'return' : 'order', job.orderNumber] as const
  let mayHaveEnded = false

  /**
   * After a request without an answer, returns whether the job has ended in any way. If it has, the driver reads its
   * state and the screens close.
   */
  const reportIfEnded = async () => mayHaveEnded && reportEnd(await findJobState(job))

  function reportEnd(standing: Awaited<ReturnType<typeof findJobState>>) {
    if (!standing || standing.isOpen) return false
    void alert(`没有收到服务器的确认。此单目前的状态：${standing.text}，请核对！`)
    close()
    return true
  }

  async function end(request: () => Promise<unknown>) {
    if (await reportIfEnded()) return
    try {
      await request()
    } catch (failure) {
      if (!mayHaveHappened(failure)) {
        await closeIfEnded()
        throw failure
      }
      mayHaveEnded = true
      const standing = await orNothing(() => findJobState(job))
      if (reportEnd(standing)) return
      // The driver may go back to the lists now, so the lists ask the server whether the job is still open.
      tellChangeByOthers(...changedRecord)
      const message = standing ? failureText(failure) : '没有收到服务器的确认，操作可能已经成功，请稍后再试！'
      throw new Refusal({ code: -1, message })
    }
    toast(done)
    close()
  }

  /** Closes the screens of a finished job, and renews the lists. */
  function close() {
    closed?.()
    closeScreensOfFinishedTask(view, [isReturn ? 'returnInfo' : 'deliveryInfo'])
    view.close()
    tellChange(...changedRecord)
  }

  /** Closes the screens of the job if somebody else has ended it. For use after the server has refused a request. */
  async function closeIfEnded() {
    const standing = await view.still(orNothing(() => findJobState(job)))
    if (standing?.isOpen === false) close()
  }

  return { end, reportIfEnded, close, closeIfEnded }
}
