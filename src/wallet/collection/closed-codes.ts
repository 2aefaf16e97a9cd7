import { me } from '@/core/user'
import { askYesOrNo } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { codeKinds, findPaymentResult, type Charge, type CodePayment } from './pay-code'

// The payer can still pay a code after it was closed, and the app doesn't hear of it. So before a new code for the same
// charge, the app asks the server about the earlier codes, and tells the user.

interface StoredPayCode extends CodePayment {
  owner: string
  amount: string
}

declare module '@/platform/store' {
  interface Stored {
    shownPayCodes: StoredPayCode[]
  }
}

/**
 * Returns the stored codes. Leaves out those that the server can't be asked about: otherwise the app could create no
 * new code.
 */
const storedPayCodes = () =>
  store
    .list('shownPayCodes')
    .filter(({ kind, orderNumber }) => kind in codeKinds && orderNumber)
    // Codes from older versions of the app have no `endsAt`. With 0, they count as expired.
    .map(code => ({ endsAt: 0, ...code }))
const chargeOwner = ({ owner }: Charge) => [me().userId, owner].join()

/** Returns the codes of a charge whose payments have no known end. */
export const unsettledPayCodes = (charge: Charge) =>
  storedPayCodes().filter(({ owner }) => owner === chargeOwner(charge))

/** Keeps only the newest 50 codes: older ones have expired. */
export function rememberPayCode(charge: Charge, { kind, orderNumber }: CodePayment) {
  const endsAt = Date.now() + codeKinds[kind].hours * 3_600_000
  const shown = { owner: chargeOwner(charge), amount: charge.again?.amount ?? '', kind, orderNumber, endsAt }
  store.set('shownPayCodes', [shown, ...storedPayCodes()].slice(0, 50))
}

/** Call this when the user knows how the payment has ended. */
export const forgetPayCode = ({ orderNumber }: Pick<CodePayment, 'orderNumber'>) =>
  store.set(
    'shownPayCodes',
    storedPayCodes().filter(code => code.orderNumber !== orderNumber),
  )

/** Returns whether the payer gets a new code. If the payer has paid an earlier code, the seller decides. */
export async function askWhetherToChargeAgain(
  charge: Charge,
  payer: string,
  { still }: Pick<ReturnType<typeof useView>, 'still'>,
) {
  const earlier = unsettledPayCodes(charge)
  const results = await still(Promise.all(earlier.map(findPaymentResult)))
  const paid = earlier.filter((_, place) => results[place]?.isPaid)
  const amounts = paid.map(({ amount }) => `¥${amount}`).join('、')
  const question = `${payer}已支付之前的付款码（${amounts}），确认再次收款吗？`
  const answer = paid.length ? await still(askYesOrNo(question, { yes: '再次收款', no: '查看记录' })) : 'yes'
  earlier.filter((_, place) => results[place]).forEach(forgetPayCode)
  return answer === 'yes'
}
