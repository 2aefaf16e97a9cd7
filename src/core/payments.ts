import { alert, confirm } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { minus, yuan, type Amount } from './amounts'
import { textOfMoment } from './dates'
import { byField } from './format'
import { isOnline, type PaymentEnd } from './online-payment'
import { orNothing, Refusal, send, TransportFailure, withFreshToken } from './request'
import { mayHaveHappened, useAction } from './work'

// The user may have paid, and the app never hears of it: the other app says nothing, an answer gets lost, or the phone ends
// this one meanwhile. So a payment is noted before it begins, until its record shows it. Until then nobody pays for this
// record again, in whatever way, without being asked.

export type Payment<End extends string = never> = () => Promise<PaymentEnd | End>

/**
 * Runs payments of any kind, one at a time: `payOnce`. After a refusal the user can try again. Whoever may have paid reads
 * so first, and `ended` takes him to where he sees whether he has.
 */
export function usePayment<End extends string = never>(
  ended: (end: 'paid' | 'unanswered' | End) => unknown,
  warning = '您的支付超时了，为了避免重复支付，请到【我的订单】查看此订单状态！',
  fallback?: string,
) {
  const view = useView()
  const { run } = useAction(
    async (payment: Payment<End>) => {
      const end = await payment()
      if (end === 'unanswered') await alert(warning)
      if (end !== 'unpaid' && !view.ended) await ended(end)
    },
    { fallback },
  )
  return run
}

/** By the name of each record, its kind and number: "order XS1". */
type Amounts = Record<string, number>

export interface Owed {
  /** What is due, as the user sees it; or what was paid, below zero. */
  due: Amounts
  /** What is due by now; a record that is missing is paid. Without it they have just been loaded. */
  findDue?: () => Promise<Amounts>
  /** What else is paid by it. The user was asked about these when the payment was prepared. */
  settles?: string[]
  /** Of what takes any number of payments, with nothing due: what has come in of late, by the server's clock. */
  findPaid?: () => Promise<Listed[]>
}

interface Listed {
  money?: Amount
  time?: string
}

interface Means {
  amount: Amount
  /** The row that the user has chosen. Without it no money is taken now. */
  by?: { way: string; label: string }
}

interface Noted {
  amount: number
  /** What pays, as the user knows it. */
  by: string
  time: number
  /** What is due of each record at most once the payment has come in. */
  left: Amounts
  /** The other app has said so. */
  isPaid?: boolean
}

declare module '@/platform/store' {
  interface Stored {
    openPayments: Noted[]
  }
}

const day = 24 * 3600_000
/** What has not come in within a day will not come. */
const openPayments = () =>
  store.list('openPayments').filter(noted => noted?.left && Math.abs(Date.now() - noted.time) < day)

/** The others, each of which leaves less due now that this payment counts, too. */
function besides({ left: paid, amount }: Noted, others: Noted[]) {
  for (const { left } of others)
    for (const name of Object.keys(left)) if (name in paid) left[name] = minus(left[name], amount)
  return others
}

function note({ due, settles = [] }: Owed, amount: Amount, by: string) {
  const left = Object.entries(due).map(([name, before]) => [name, minus(before, amount)])
  const noted: Noted = {
    amount: minus(amount, 0),
    by,
    time: Date.now(),
    left: Object.fromEntries([...settles.map(name => [name, 0]), ...left]),
  }
  store.set('openPayments', [...openPayments(), noted])
  const others = () => openPayments().filter(({ time }) => time !== noted.time)
  return {
    forget: () => store.set('openPayments', others()),
    settle: () => store.set('openPayments', besides(noted, others())),
    confirm: () => store.set('openPayments', [...others(), { ...noted, isPaid: true }]),
  }
}

/** Where several are open, the largest that explains what is due by now has come in, and the others have still to. */
function withoutArrived(now: Amounts) {
  const open = openPayments().toSorted(
    (one, other) => other.amount - one.amount || Number(other.isPaid ?? 0) - Number(one.isPaid ?? 0),
  )
  const shared = ({ left }: Noted) => Object.keys(now).filter(name => name in left)
  const hasArrived = (payment: Noted) =>
    shared(payment).length > 0 && shared(payment).every(name => now[name]! <= payment.left[name]!)
  for (let at = open.findIndex(hasArrived); at >= 0; at = open.findIndex(hasArrived)) {
    const [arrived] = open.splice(at, 1)
    besides(arrived!, open)
  }
  return open
}

/** The clocks of the phone and the server may differ. */
const tolerance = 5 * 60_000

/**
 * Each line of a log stands for one payment: those that it has shown before stay noted, to take theirs. What was reported
 * has come in before what nobody has heard of.
 */
function withoutListed(open: Noted[], lines: Listed[]) {
  const left = lines.toSorted(byField('time', 'ASC'))
  return open
    .toSorted((one, other) => Number(other.isPaid ?? 0) - Number(one.isPaid ?? 0))
    .filter(({ amount, time }) => {
      const begun = textOfMoment(time - tolerance, 'isHMS')
      const at = left.findIndex(line => !minus(line.money, amount) && (line.time ?? '') >= begun)
      if (at >= 0) left.splice(at, 1)
      return at < 0
    })
}

const describe = ({ amount, by, time }: Noted) => `${by} ${yuan(amount)}（${textOfMoment(time, 'isHM')}）`

/** What is due by now, 0 of what is paid. */
async function dueNow({ due, findDue }: Owed): Promise<Amounts> {
  const found = findDue ? await withFreshToken(findDue) : due
  return Object.fromEntries(Object.keys(due).map(name => [name, found[name] ?? 0]))
}

/** What the user reads who would pay once more. */
export const nothingDue = () => new Refusal({ code: 0, message: '该款项已支付或已取消，请核对后再试！' })

/** Whether nothing speaks against a payment: of those that have still to come in the user reads, and decides. */
export async function mayPay(owed: Owed) {
  const { due, findPaid } = owed
  const names = Object.keys(due)
  const isOfRecord = ({ left }: Noted) => names.some(name => name in left)
  if (!openPayments().some(isOfRecord)) return true

  const now = await dueNow(owed)
  const waiting = withoutArrived(now)
  // All stay noted meanwhile: before he has seen what is due now, no further try gets past this.
  if (names.some(name => minus(now[name], due[name]))) {
    if (names.every(name => now[name] === 0)) throw nothingDue()
    throw new Refusal({ code: 0, message: '应付金额已变更，请核对后再支付！' })
  }

  store.set('openPayments', waiting)
  const ofRecord = waiting.filter(isOfRecord)
  const open = findPaid ? withoutListed(ofRecord, (await orNothing(findPaid)) ?? []) : ofRecord
  if (!open.length) return true
  if (!findPaid && open.some(({ isPaid }) => isPaid)) {
    void alert('您已支付成功，正在等待支付渠道确认，请勿重复支付，稍后刷新即可查看！')
    return false
  }
  const question = ['以下支付还未到账，可能已经扣款：', ...open.map(describe), '请先核对，以免重复支付！']
  return (await confirm(question.join('\n'), { yes: '再次付款', no: '暂不付款' })) === 'yes'
}

/** Pays, unless the user has paid already. Whatever ends otherwise than "paid" or "unpaid" may have been paid. */
export async function payOnce<End extends string = never>(
  owed: Owed,
  { amount, by }: Means,
  payment: Payment<End>,
): Promise<PaymentEnd | End> {
  if (!(await mayPay(owed))) return 'unpaid'
  if (!by) return payment()
  // Where less is due by now than the user sees, a part of it would seem to have come in at once.
  const isPart = Object.values(owed.due).some(due => minus(due, amount) > 0)
  const due = (isPart && (await orNothing(() => dueNow(owed)))) || owed.due
  const noted = note({ ...owed, due }, amount, by.label)
  await store.written()
  try {
    const end = await payment()
    // An app reports it to the back-end by itself, perhaps late.
    if (end === 'paid' && isOnline(by.way)) noted.confirm()
    else if (end === 'paid') noted.settle()
    else if (end === 'unpaid') noted.forget()
    return end
  } catch (error) {
    // It has not begun.
    noted.forget()
    if (error instanceof TransportFailure && error.kind === 'timeout') return 'unanswered'
    throw error
  }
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
