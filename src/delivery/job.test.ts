/*
 * Checks how job numbers are masked and how a job's state is looked up in the lists of the
 * simulated server.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { findJobState, findJobs, maskedJobNumber, type ReturnPickup } from './job'

// A return keeps its first five characters and everything from the ninth on, so only three digits
// are hidden.
test.each([
  ['XS202612311425380010004799', 'XS202****004799'],
  ['TH202612311425381', 'TH202****311425381'],
  ['XS2026123114253800', 'XS202****'],
  ['XS20', 'XS20****'],
  [undefined, '-'],
])('lists show %s as %s', (number, shown) => expect(maskedJobNumber(number)).toBe(shown))

test('a job is open as long as its list has it; found nowhere, or without an answer, nobody knows', async () => {
  const { world } = await startTestApp()
  await signInAs('driver')
  const { list = [] } = (await findJobs(1, 1)) ?? {}
  const { returnNumber: orderNumber } = list[0] as ReturnPickup
  expect(await findJobState({ orderNumber, orderType: 1 })).toMatchObject({ isOpen: true })
  // Looked up as a shipment, the return's number matches no `orderNumber` in tabs 0, 3 and 2.
  expect(await findJobState({ orderNumber, orderType: 0 })).toBeUndefined()
  world.answer('/app/dispatching/pickUp/list', { status: 504 })
  // A failed request must throw, or it would look like a job that no list contains.
  await expect(findJobState({ orderNumber, orderType: 1 })).rejects.toThrow()

  // The server sends shipments with an empty `returnNumber`.
  const content = [{ orderNumber: 'XS1', returnNumber: null }]
  world.answer('/app/dispatching/list', { body: { code: 0, content } })
  expect(await findJobState({ orderNumber: 'XS1', orderType: 0 })).toMatchObject({ isOpen: true })
})
