import { me } from '@/core/user'
import { confirm } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { codeKinds, findPaymentResult, type Charge, type Payment } from './pay-code'

// A code can be paid after it was closed, and nobody hears of it. Before there is another one for the same charge, the
// user learns what became of those that were shown.

interface ShownCode extends Payment {
  owner: string
  amount: string
}

declare module '@/platform/store' {
  interface Stored {
    shownPayCodes: ShownCode[]
  }
}

/** One that can't be asked for must not stand in the way of the next, nor one whose end an older version has not noted. */
const shownCodes = () =>
  store
    .list('shownPayCodes')
    .filter(({ kind, orderNumber }) => kind in codeKinds && orderNumber)
    .map(code => ({ endsAt: 0, ...code }))
const ownerOf = ({ owner }: Charge) => [me().userId, owner].join()

/** Those whose end is not known. */
export const openCodes = (charge: Charge) => shownCodes().filter(({ owner }) => owner === ownerOf(charge))

/** It can be paid from now on; the oldest no longer can. */
export function keepCode(charge: Charge, { kind, orderNumber }: Payment) {
  const endsAt = Date.now() + codeKinds[kind].hours * 3_600_000
  const shown = { owner: ownerOf(charge), amount: charge.again?.amount ?? '', kind, orderNumber, endsAt }
  store.set('shownPayCodes', [shown, ...shownCodes()].slice(0, 50))
}

/** The user knows how its payment has ended. */
export const forgetCode = ({ orderNumber }: Pick<Payment, 'orderNumber'>) =>
  store.set(
    'shownPayCodes',
    shownCodes().filter(code => code.orderNumber !== orderNumber),
  )

/** Whether the payer is to get a new code: if he has paid an earlier one, the seller reads so and decides. */
export async function mayPayAgain(
  charge: Charge,
  payer: string,
  { still }: Pick<ReturnType<typeof useView>, 'still'>,
) {
  const earlier = openCodes(charge)
  const results = await still(Promise.all(earlier.map(findPaymentResult)))
  const paid = earlier.filter((_, place) => results[place]?.isPaid)
  const amounts = paid.map(({ amount }) => `¥${amount}`).join('、')
  const question = `${payer}已支付之前的付款码（${amounts}），确认再次收款吗？`
  const answer = paid.length ? await still(confirm(question, { yes: '再次收款', no: '查看记录' })) : 'yes'
  earlier.filter((_, place) => results[place]).forEach(forgetCode)
  return answer === 'yes'
}
