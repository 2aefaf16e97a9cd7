import { changed } from '@/core/changes'
import { failureText, orNothing, Refusal } from '@/core/request'
import { mayHaveHappened } from '@/core/work'
import { closeView } from '@/platform/views'
import { isOpen, type JobOf } from './job'

/**
 * For a screen that ends a job, by a receipt, a refusal or a pickup: `await end(() => post(…))` sends it once. Without an
 * answer the list of open jobs tells whether it has happened; when that isn't known either, it is asked again before the
 * next try.
 */
export function useJobEnd(job: JobOf<0 | 1>) {
  let mayHaveEnded = false

  return async function end(request: () => Promise<unknown>) {
    if (mayHaveEnded && !(await isOpen(job))) return
    try {
      await request()
    } catch (failure) {
      if (!mayHaveHappened(failure)) throw failure
      mayHaveEnded = true
      const isLeft = await orNothing(() => isOpen(job))
      if (isLeft === false) return
      const message = isLeft ? failureText(failure) : '没有收到服务器的确认，操作可能已经成功，请稍后再试！'
      throw new Refusal({ code: -1, message })
    }
  }
}

/** The job is done: its detail closes, and the lists follow. */
export function closeJob({ orderNumber, orderType }: JobOf<0 | 1>) {
  closeView(orderType ? 'returnInfo' : 'deliveryInfo')
  changed(orderType ? 'return' : 'order', orderNumber)
}
