import { alert, askYesOrNo } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { minus, sum, yuan, type Amount } from './amounts'
import { formatMoment } from '../texts/dates'
import { isPaymentApp, type PaymentEnd } from './online-payment'
import {
  orNothing,
  Refusal,
  postAllowingRefusal,
  TransportFailure,
  readWithFreshToken,
} from '../server/request'
import type { ChangedRecords } from '../server/changes'
import { mayHaveHappened, useAction } from '../server/work'

// The app doesn't always learn that the user has paid: the payment app says nothing, an answer is lost, or the phone
// ends this app. So each payment is noted before it begins. Before the next payment for the same record, the app loads
// the record again, and asks the user once about each payment with an unknown end.

/** What is due for a record, as the user sees it or as the server says. */
interface PaymentState {
  /** Missing if any amount can be paid at any time. */
  due?: number
  /** What has been paid so far. Only needed if more can become due later. */
  paid?: number
}

export interface Owed extends PaymentState {
  /**
   * The records that are paid, by kind and number, such as "order XS1". If a record can get another number, add
   * something that stays the same.
   */
  records: string[]
  /** Loads what is due by now. Leave this out if the user has just seen it. */
  find?: () => Promise<PaymentState>
}

interface PaymentMeans {
  amount: Amount
  /** The way to pay that the user has chosen. Missing if no money is taken yet. */
  by?: { way: string; label: string }
}

export type Payment<End extends string = never> = () => Promise<PaymentEnd | End>

/**
 * Runs a payment, unless the user has already paid. Any end but "paid" and "unpaid" means that the user may have paid.
 */
export async function payOnce<End extends string = never>(
  owed: Owed,
  { amount, by }: PaymentMeans,
  payment: Payment<End>,
): Promise<PaymentEnd | End> {
  if (!(await askWhetherToPayAgain(owed))) return 'unpaid'
  if (!by) return payment()
  const time = await notePayment(owed, amount, by.label)
  try {
    const end = await payment()
    // Keeps the note. After a payment by app, the user is asked before paying again: the server can hear of the payment
    // late, or the money can be refunded. After a payment from a balance, `isAnswered` prevents this question.
    if (end === 'paid' && owed.due !== undefined)
      changeNote(time, { isPaid: true, isAnswered: !isPaymentApp(by.way) })
    else if (end === 'paid' || end === 'unpaid') changeNote(time)
    return end
  } catch (error) {
    changeNote(time)
    if (error instanceof TransportFailure) {
      if (error.kind === 'timeout') return 'unanswered'
      // The payment hasn't begun.
      error.hasOnlyRead = true
    }
    throw error
  }
}

/**
 * Returns whether the user wants to pay. Only asks if an earlier payment may have been received. Ends the action if
 * another amount is due than the user has seen.
 */
export async function askWhetherToPayAgain(owed: Owed) {
  const open = openPaymentsOf(owed.records)
  if (!open.length) return true
  const now = await mustBeDue(owed)
  const uncertain = open.filter(payment => !payment.isAnswered && !hasArrived(payment, owed.records, now))
  if (!uncertain.length) return true

  const dueNow = now.due === undefined ? '' : `现在待付 ${yuan(now.due)}。`
  const question = [...uncertain.map(describePayment), `${dueNow}请先核对，以免重复支付！`].join('\n')
  if ((await askYesOrNo(question, { yes: '再次付款', no: '暂不付款' })) !== 'yes') return false
  // The earlier payment may have been received while the user was reading.
  await mustBeDue(owed)
  for (const { time } of uncertain) changeNote(time, { isAnswered: true })
  return true
}

export const nothingDueRefusal = () =>
  new Refusal({ code: 0, message: '该款项已支付或已取消，请核对后再试！' })

async function mustBeDue({ due, paid, find }: Owed): Promise<PaymentState> {
  const now = find ? await readWithFreshToken(find) : { due, paid }
  if (!minus(now.due, due)) return now
  throw now.due ? new Refusal({ code: 0, message: '应付金额已变更，请核对后再支付！' }) : nothingDueRefusal()
}

interface NotedPayment {
  amount: number
  /** The name of the way to pay, as the user reads it. */
  by: string
  /** When the payment began. This also identifies the payment. */
  time: number
  due?: number
  /** What `levelOf` returns for each record after the server has received this payment and all earlier ones. */
  left: Record<string, number>
  /** The server or the payment app has confirmed the payment. */
  isPaid?: boolean
  /** The user knows about this payment, and isn't asked about it again. */
  isAnswered?: boolean
}

declare module '@/platform/store' {
  interface Stored {
    openPayments: NotedPayment[]
  }
}

const day = 24 * 3600_000
/**
 * Returns the noted payments of the last three days. The payment apps report a payment for up to a day, and the phone's
 * clock can be wrong by another.
 */
const openPayments = () =>
  store.list('openPayments').filter(one => typeof one?.left === 'object' && Date.now() - one.time < 3 * day)
const openPaymentsOf = (records: string[]) =>
  openPayments().filter(({ left }) => records.some(name => name in left))

/** Returns a number that becomes smaller with every payment. */
const levelOf = ({ due, paid }: PaymentState) => (paid === undefined ? due : -paid)

async function notePayment(owed: Owed, amount: Amount, by: string) {
  // Before a part of a debt is paid, load the debt again: other people may have repaid another part since the user saw
  // it.
  const isPart = owed.paid === undefined && minus(owed.due, amount) > 0
  const before = (isPart && owed.find && (await orNothing(owed.find))) || owed
  const earlier = openPaymentsOf(owed.records).filter(noted => !hasArrived(noted, owed.records, before))
  const left = minus(levelOf(before), sum([amount, ...earlier.map(one => one.amount)]))
  const noted: NotedPayment = {
    amount: minus(amount, 0),
    by,
    time: Date.now(),
    due: before.due,
    left: Object.fromEntries(owed.records.map(name => [name, left])),
  }
  store.set('openPayments', [...openPayments(), noted])
  await store.written()
  return noted.time
}

/** Without a change, deletes the note. */
function changeNote(time: number, change?: Partial<NotedPayment>) {
  const changed = (noted: NotedPayment) => (change ? { ...noted, ...change } : [])
  const notes = openPayments().flatMap(noted => (noted.time === time ? changed(noted) : noted))
  store.set('openPayments', notes)
}

/**
 * Tells whether a confirmed payment has reached the server: then no more is due than this payment should leave. Always
 * false for unconfirmed payments, because another person can have paid the same amount.
 */
function hasArrived({ isPaid, left }: NotedPayment, records: string[], now: PaymentState) {
  const level = levelOf(now)
  return isPaid && level !== undefined && records.some(name => level <= left[name]!)
}

function describePayment({ by, amount, time, due, isPaid }: NotedPayment) {
  const end = isPaid ? '已支付，但可能尚未到账或已退款' : '没有收到支付结果，可能已经扣款'
  const dueThen = due === undefined || due === amount ? '' : `当时待付 ${yuan(due)}。`
  return `${by} ${yuan(amount)}（${formatMoment(time, 'isHM')}）：${end}。${dueThen}`
}

interface PaymentOptions {
  /** What the user reads if the payment may have succeeded. */
  warning?: string
  /** What the user reads if the server gives no reason. */
  fallback?: string
  changes?: ChangedRecords
}

/**
 * Returns a function that runs payments, one at a time. After a refusal, the user can try again. If the payment may
 * have succeeded, the user reads this first. `ended` then opens a screen that shows whether it has.
 */
export function usePaymentAction<End extends string = never>(
  ended: (end: 'paid' | 'unanswered' | End) => unknown,
  {
    warning = '您的支付超时了，为了避免重复支付，请到【我的订单】查看此订单状态！',
    fallback,
    changes,
  }: PaymentOptions = {},
) {
  const view = useView()
  const { run } = useAction(
    async (payment: Payment<End>) => {
      const end = await payment()
      if (end === 'unanswered') await alert(warning)
      if (end !== 'unpaid' && !view.ended) await ended(end)
    },
    { fallback, changes },
  )
  return run
}

/**
 * Pays with a single request: from a balance, or later to the driver. `onPaid` gets the server's message after a
 * success.
 */
export async function payWithoutApp(
  path: string,
  fields: object,
  fallback = '支付失败',
  onPaid?: (message?: string) => void,
): Promise<PaymentEnd> {
  try {
    const { envelope } = await postAllowingRefusal(path, fields)
    if (envelope.code === 0) {
      onPaid?.(envelope.message)
      return 'paid'
    }
    void alert(envelope.message || fallback)
    return 'unpaid'
  } catch (error) {
    if (mayHaveHappened(error)) return 'unanswered'
    throw error
  }
}
