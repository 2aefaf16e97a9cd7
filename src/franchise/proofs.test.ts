/*
 * Checks how `mergeProofs` reconciles the payments on the screen with a newly loaded list from the
 * server. Small builders put proofs into the states that matter: known to the server, added,
 * changed, or sent without an answer. The table merges such lists and compares the results in a
 * short notation, where the order counts too. The last test follows an entry that was edited after
 * it was sent, up to the voucher made from it.
 */
import { expect, test } from 'vitest'
import type { RequisitionPayment } from './order'
import { mergeProofs, newPaymentProof, toVoucher, type PaymentProof } from './proofs'

// Returns a cash payment. All payments are of the same day, and `photoUrl` distinguishes those of the same amount.
const paid = (id: number | undefined, money: number, photoUrl?: string): RequisitionPayment => ({
  id,
  payType: 'CASH',
  payTime: new Date(2026, 2, 5, 9).getTime(),
  money,
  photoUrl,
})
/**
 * Has the same day as `paid`, but the date is text and the amount a string. `isSamePayment`
 * compares days and the difference of the amounts, so '80.00' here equals 80 there.
 */
const noted = (money: string, photoUrl = '') => ({
  orderNo: 'Y1',
  payType: 'CASH',
  payTime: '2026-03-05',
  money,
  photoUrl,
})

const known = (...payments: RequisitionPayment[]) => mergeProofs([], payments)
const added = (money: string, photoUrl?: string) => newPaymentProof({ entered: noted(money, photoUrl) })
const changed = ([proof]: PaymentProof[], money: string) => ({ ...proof!, entered: noted(money) })
/**
 * `sent` must be the same object as `entered`, not a copy. `mergeProofs` compares the two by
 * identity, and a copy would leave an arrived entry standing as a change.
 */
const unanswered = (...proofs: PaymentProof[]) => proofs.map(proof => ({ ...proof, sent: proof.entered }))

/**
 * "7:100" is a payment of the server, "7:100→120" a change by the user, and "+80" a payment that the user has added.
 */
const written = (proofs: PaymentProof[]) =>
  proofs.map(({ payment, entered }) =>
    payment
      ? `${payment.id ?? '-'}:${payment.money}${entered ? `→${entered.money}` : ''}`
      : `+${entered!.money}`,
  )

const seven = known(paid(7, 100))
/**
 * Each matcher goes through all proofs before the next one starts, and a payment can be claimed
 * once. In the case with "+100", proof 7 claims the server's payment by its id, so nothing is left
 * for the added 100 to match, and it stays an entry.
 */
const cases: Record<string, [shown: PaymentProof[], payments: RequisitionPayment[], merged: string[]]> = {
  'a payment made online comes before what is noted, even under the next number': [
    [...seven, added('80')],
    [paid(7, 100), paid(8, 50)],
    ['7:100', '8:50', '+80'],
  ],
  'an equal payment of a colleague takes nothing away': [
    [...seven, added('80')],
    [paid(7, 100), paid(8, 80)],
    ['7:100', '8:80', '+80'],
  ],
  'a payment without a number takes the place of nothing': [
    [...seven, added('80')],
    [paid(7, 100), paid(undefined, 500), paid(undefined, 60)],
    ['7:100', '-:500', '-:60', '+80'],
  ],
  'others change and take back what the user has left alone': [
    known(paid(7, 100), paid(8, 50)),
    [paid(7, 110)],
    ['7:110'],
  ],
  'a change stays, also when the payment has got another number': [
    [changed(seven, '120')],
    [paid(12, 100)],
    ['12:100→120'],
  ],
  'a change goes with its payment': [[changed(seven, '120')], [paid(12, 90)], ['12:90']],
  'what was sent without an answer has arrived, under new numbers': [
    unanswered(changed(seven, '120'), added('120'), added('80.00')),
    [paid(12, 120), paid(13, 120), paid(14, 80)],
    ['12:120', '13:120', '14:80'],
  ],
  'it has not arrived, though an equal payment was there before': [
    unanswered(...seven, added('100'), added('80')),
    [paid(7, 100)],
    ['7:100', '+100', '+80'],
  ],
  'pictures tell equal payments apart': [
    unanswered(added('80', 'https://pictures/1.jpg'), added('80', 'https://pictures/2.jpg')),
    [paid(7, 80, 'https://pictures/2.jpg')],
    ['7:80', '+80'],
  ],
}

test.each(Object.entries(cases))('%s', (_, [shown, payments, merged]) => {
  expect(written(mergeProofs(shown, payments))).toEqual(merged)
})

test('what was changed once more after it was sent is a change of what arrived', () => {
  const [sent] = unanswered(added('80'))
  // `sent` still holds 80, which matches payment 7. `entered` is now another object, so the merge
  // keeps 85 as a change.
  const later = { ...sent!, entered: noted('85') }
  const merged = mergeProofs([later], [paid(7, 80)])
  expect(written(merged)).toEqual(['7:80→85'])
  expect(toVoucher(merged[0]!, 'Y1').money).toBe('85')
})
