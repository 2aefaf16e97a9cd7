import { alert, confirm } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { minus, sum, yuan, type Amount } from './amounts'
import { textOfMoment } from '../texts/dates'
import { isOnline, type PaymentEnd } from './online-payment'
import { orNothing, Refusal, send, TransportFailure, withFreshToken } from '../server/request'
import type { Changed } from '../server/changes'
import { mayHaveHappened, useAction } from '../server/work'

// The user may have paid, and the app never hears of it: the other app says nothing, an answer gets lost, or the phone ends
// this one meanwhile. So a payment is noted before it begins. Before the next one of the same record, in whatever way, that
// record is loaded anew, and the user is asked, once, about each payment of which nobody knows whether it has come in.

/** How a record stands, as the user sees it or as the server says. */
interface Standing {
  /** Nothing where any amount is taken at any time. */
  due?: number
  /** What was paid of it, where more can become due meanwhile. */
  paid?: number
}

export interface Owed extends Standing {
  /** All that is paid, by kind and number: "order XS1", and also by what stays when the number is another next time. */
  records: string[]
  /** How it stands by now. Without it the user has just seen that. */
  find?: () => Promise<Standing>
}

interface Means {
  amount: Amount
  /** The row that the user has chosen. Without it no money is taken now. */
  by?: { way: string; label: string }
}

export type Payment<End extends string = never> = () => Promise<PaymentEnd | End>

/** Pays, unless the user has paid already. Whatever ends otherwise than "paid" or "unpaid" may have been paid. */
export async function payOnce<End extends string = never>(
  owed: Owed,
  { amount, by }: Means,
  payment: Payment<End>,
): Promise<PaymentEnd | End> {
  if (!(await mayPay(owed))) return 'unpaid'
  if (!by) return payment()
  const time = await note(owed, amount, by.label)
  try {
    const end = await payment()
    // An app reports it to the back-end by itself, perhaps late, and the money can go back. What a balance has paid is sure.
    if (end === 'paid' && owed.due !== undefined)
      changeNote(time, { isPaid: true, isAnswered: !isOnline(by.way) })
    else if (end === 'paid' || end === 'unpaid') changeNote(time)
    return end
  } catch (error) {
    changeNote(time)
    if (error instanceof TransportFailure) {
      if (error.kind === 'timeout') return 'unanswered'
      // It has not begun.
      error.hasOnlyRead = true
    }
    throw error
  }
}

/** Whether the user pays, though an earlier payment may have come in. Ends the action where not the same is due as he sees. */
export async function mayPay(owed: Owed) {
  const open = openPaymentsOf(owed.records)
  if (!open.length) return true
  const now = await mustBeDue(owed)
  const doubtful = open.filter(payment => !payment.isAnswered && !hasArrived(payment, owed.records, now))
  if (!doubtful.length) return true

  const dueNow = now.due === undefined ? '' : `现在待付 ${yuan(now.due)}。`
  const question = [...doubtful.map(describe), `${dueNow}请先核对，以免重复支付！`].join('\n')
  if ((await confirm(question, { yes: '再次付款', no: '暂不付款' })) !== 'yes') return false
  // It may have come in while he was reading: then he has to know that first.
  await mustBeDue(owed)
  for (const { time } of doubtful) changeNote(time, { isAnswered: true })
  return true
}

/** What the user reads who would pay once more. */
export const nothingDue = () => new Refusal({ code: 0, message: '该款项已支付或已取消，请核对后再试！' })

async function mustBeDue({ due, paid, find }: Owed): Promise<Standing> {
  const now = find ? await withFreshToken(find) : { due, paid }
  if (!minus(now.due, due)) return now
  throw now.due ? new Refusal({ code: 0, message: '应付金额已变更，请核对后再支付！' }) : nothingDue()
}

interface Noted {
  amount: number
  /** What pays, as the user knows it. */
  by: string
  /** When it began; no other has the same. */
  time: number
  due?: number
  /** The level of each record once the payment has come in, and all that was on its way before. */
  left: Record<string, number>
  /** The server or the other app has said so. */
  isPaid?: boolean
  /** The user knows of it: he is not asked again. */
  isAnswered?: boolean
}

declare module '@/platform/store' {
  interface Stored {
    openPayments: Noted[]
  }
}

const day = 24 * 3600_000
/** The other apps report a payment for a day, and the phone's clock may be wrong by another. */
const openPayments = () =>
  store.list('openPayments').filter(one => typeof one?.left === 'object' && Date.now() - one.time < 3 * day)
const openPaymentsOf = (records: string[]) =>
  openPayments().filter(({ left }) => records.some(name => name in left))

/** Every payment lowers it. */
const levelOf = ({ due, paid }: Standing) => (paid === undefined ? due : -paid)

async function note(owed: Owed, amount: Amount, by: string) {
  // Others may have repaid a part of a debt since the user saw it.
  const isPart = owed.paid === undefined && minus(owed.due, amount) > 0
  const before = (isPart && owed.find && (await orNothing(owed.find))) || owed
  const earlier = openPaymentsOf(owed.records).filter(noted => !hasArrived(noted, owed.records, before))
  const left = minus(levelOf(before), sum([amount, ...earlier.map(one => one.amount)]))
  const noted: Noted = {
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

/** Without a change it is forgotten. */
function changeNote(time: number, change?: Partial<Noted>) {
  const changed = (noted: Noted) => (change ? { ...noted, ...change } : [])
  const notes = openPayments().flatMap(noted => (noted.time === time ? changed(noted) : noted))
  store.set('openPayments', notes)
}

/** Others can have paid as much: only of what was reported the level tells that it has come in. */
function hasArrived({ isPaid, left }: Noted, records: string[], now: Standing) {
  const level = levelOf(now)
  return isPaid && level !== undefined && records.some(name => level <= left[name]!)
}

function describe({ by, amount, time, due, isPaid }: Noted) {
  const end = isPaid ? '已支付，但可能尚未到账或已退款' : '没有收到支付结果，可能已经扣款'
  const dueThen = due === undefined || due === amount ? '' : `当时待付 ${yuan(due)}。`
  return `${by} ${yuan(amount)}（${textOfMoment(time, 'isHM')}）：${end}。${dueThen}`
}

interface PaymentOptions {
  /** What the user reads who may have paid. */
  warning?: string
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** The record that is paid. */
  changes?: Changed
}

/**
 * Runs payments of any kind, one at a time: `payOnce`. After a refusal the user can try again. Whoever may have paid reads
 * so first, and `ended` takes him to where he sees whether he has.
 */
export function usePayment<End extends string = never>(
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
