import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { findJobs, isOpen, maskedNumber, type Pickup } from './job'

test.each([
  ['XS202612311425380010004799', 'XS202****004799'],
  ['TH202612311425381', 'TH202****311425381'],
  ['XS2026123114253800', 'XS202****'],
  ['XS20', 'XS20****'],
])('lists show %s as %s', (number, shown) => expect(maskedNumber(number)).toBe(shown))

test('a job is open as long as its list has it, and nobody knows without an answer', async () => {
  const { world } = await startTestApp()
  await signInAs('driver')
  const { list = [] } = (await findJobs(1, 1)) ?? {}
  const { returnNumber: orderNumber } = list[0] as Pickup
  expect(await isOpen({ orderNumber, orderType: 1 })).toBe(true)
  expect(await isOpen({ orderNumber, orderType: 0 })).toBe(false)
  world.answer('/app/dispatching/pickUp/list', { status: 504 })
  await expect(isOpen({ orderNumber, orderType: 1 })).rejects.toThrow()

  // Shipments come with an empty field for the number of a return.
  const content = [{ orderNumber: 'XS1', returnNumber: null }]
  world.answer('/app/dispatching/list', { body: { code: 0, content } })
  expect(await isOpen({ orderNumber: 'XS1', orderType: 0 })).toBe(true)
})
