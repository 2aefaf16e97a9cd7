/*
 * Checks how the money left in a contract, typed balances and an advance receipt add up for a
 * shipment, and which message follows if they exceed its price. Drafts are made directly, without
 * a screen, and go through the real totals.
 */
import { expect, test } from 'vitest'
import { makeDraft, type DraftChanges } from '../../../test/draft'
import { balanceProblem } from '@/checkout/balance-limits'
import { contractShipment } from '@/checkout/order-kind'
import { checkoutTotals } from '@/checkout/totals'
import type { ShipmentDraft } from './draft'
import { shipmentPaymentProblem } from './payment-problem'

const needless = '工程款余额充足，不必使用预存款！'
const wrong = '付款金额有错，请检查后重新输入！'

/** Returns a shipment of goods for 500 yuan. `contractPrice` is the money that the contract has left. */
const shipment = (contractPrice: number, settled: DraftChanges = {}) =>
  makeDraft(
    { type: 0, number: 'PCC001', storeId: 510 },
    {
      kind: contractShipment,
      ...settled,
      order: { totalPrice: 500, contractPrice, storePreDeposit: 1000, ...settled.order },
    },
  ) as ShipmentDraft

const typed = (preDeposit: string) => ({ amounts: { preDeposit } })
const receipt = { receipt: { payAmount: 600 } }
/**
 * 500 less 623.456 is -123.456: the subtotal stops at 0 and the rest becomes the refund.
 */
const refund = { order: { orderDiscount: 623.456 } }

// The columns are the contract's money, changes to the draft, expected totals and expected
// message. In the second row 500 + 20 + 30 = 550, less 100.5 and 49.5 leaves 400. With 800 in the
// contract, the whole deposit of 300 is too much, so it is needless. With 400, only 200 of the 300
// is too much, so the message is the general one.
test.each<[string, number, DraftChanges, object, string | undefined]>([
  ['the contract pays all', 500, {}, { fromContract: 500, payable: 0 }, undefined],
  [
    'the contract pays a part, freight and the way upstairs included',
    100.5,
    { order: { upstairsFee: 20 }, delivery: { freight: [{ changeAmount: 30 }] }, ...typed('49.5') },
    { subtotal: 550, fromContract: 100.5, payable: 400 },
    undefined,
  ],
  ['money comes back', 100, refund, { subtotal: 0, refund: 123.456, fromContract: 0, payable: 0 }, undefined],
  ['money comes back, and a balance would pay', 100, { ...refund, ...typed('5') }, { payable: 0 }, wrong],
  ['a balance that the contract makes needless', 800, typed('300'), { payable: -300 }, needless],
  ['a balance of which a part is needless', 400, typed('300'), { payable: -200 }, wrong],
  ['a receipt above what the contract leaves', 100, receipt, { payable: -100 }, wrong],
  ['the same without the contract’s money', 0, receipt, { payable: 0 }, undefined],
  ['and with a balance besides', 0, { ...receipt, ...typed('5') }, { payable: 0 }, wrong],
])('what is left to pay: %s', (_, balance, settled, totals, problem) => {
  const draft = shipment(balance, settled)
  expect(checkoutTotals(draft)).toMatchObject(totals)
  expect(shipmentPaymentProblem(draft)?.text).toBe(problem)
})

test('a balance pays no more than the contract leaves', () => {
  expect(balanceProblem(shipment(200, typed('300')), 'preDeposit')).toBe('')
  // The contract leaves 500 - 200 = 300 to pay. Exactly 300 passes, and one cent more is refused.
  expect(balanceProblem(shipment(200, typed('300.01')), 'preDeposit')).toMatch('大于应付金额300元')
})
