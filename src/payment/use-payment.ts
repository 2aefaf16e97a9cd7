import { isOnline, type PaymentEnd } from '@/core/online-payment'
import { send, TransportFailure } from '@/core/request'
import { mayHaveHappened, useAction } from '@/core/work'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'

export type Payment<End extends string = never> = () => Promise<PaymentEnd | End>

/**
 * Runs payments of any kind, one at a time: `payOnline`, `payAtOnce`. After a refusal the user can try again. Whoever may
 * have paid reads so first, and `ended` takes him to where he sees whether he has.
 */
export function usePayment<End extends string = never>(
  ended: (end: 'paid' | 'unanswered' | End) => unknown,
  warning = '您的支付超时了，为了避免重复支付，请到【我的订单】查看此订单状态！',
) {
  const view = useView()
  const { run } = useAction(async (payment: Payment<End>) => {
    const end = await payment().catch(orUnanswered)
    if (end === 'unanswered') await alert(warning)
    if (end !== 'unpaid' && !view.ended) await ended(end)
  })
  return run
}

function orUnanswered(error: unknown) {
  if (error instanceof TransportFailure && error.kind === 'timeout') return 'unanswered' as const
  throw error
}

declare module '@/platform/store' {
  interface Stored {
    paidOnline: Record<string, number>
  }
}

const day = 24 * 3600_000
/** What was paid in another app, and when. A notice that has not come within a day will not come. */
const paidOnline = () =>
  Object.entries(store.record('paidOnline') ?? {}).filter(([, time]) => Date.now() - Number(time) < day)

/** Whether this was paid in another app, of which the back-end has yet to hear: the user reads so. */
export function isAwaited(...what: string[]) {
  const isPaid = paidOnline().some(([paid]) => what.includes(paid))
  if (isPaid) void alert('您已支付成功，正在等待支付渠道确认，请勿重复支付，稍后刷新即可查看！')
  return isPaid
}

/**
 * Another app reports a payment to the back-end by itself, perhaps late: until the record shows it, the same is not paid
 * again in any way. `what` names the record and what it says is due, or was paid; several names where it stands in several
 * records.
 */
export async function payOnce<End extends string = never>(
  what: string | string[],
  way: string | undefined,
  payment: Payment<End>,
): Promise<PaymentEnd | End> {
  const names = [what].flat()
  if (isAwaited(...names)) return 'unpaid'
  const end = await payment()
  if (end === 'paid' && way && isOnline(way)) {
    const now = Date.now()
    store.set('paidOnline', Object.fromEntries([...paidOnline(), ...names.map(name => [name, now])]))
  }
  return end
}

/**
 * Pays by a single request: from money that the company holds, or the driver will collect it. `hear` gets what the server
 * says of a payment.
 */
export async function payAtOnce(
  path: string,
  fields: object,
  fallback = '支付失败',
  hear?: (message?: string) => void,
): Promise<PaymentEnd> {
  try {
    const { envelope } = await send(path, fields)
    if (envelope.code === 0) {
      hear?.(envelope.message)
      return 'paid'
    }
    void alert(envelope.message || fallback)
    return 'unpaid'
  } catch (error) {
    if (mayHaveHappened(error)) return 'unanswered'
    throw error
  }
}
