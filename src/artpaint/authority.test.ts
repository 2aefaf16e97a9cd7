/*
 * Takes one order through the answers that `mustStillBeAssigned` can get: consent, a failing
 * server, a failing login and at last a refusal. Two detail screens stay open meanwhile, one of
 * this order and one of another, to show that only a refusal closes screens, and only those of the
 * refused order.
 */
import { expect, test } from 'vitest'
import { artOrders } from '../../backend/artpaint/orders'
import { expireTokens } from '../../backend/login/sign-in'
import { readAlert, startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { findView, openByPath } from '@/platform/views'
import { mustStillBeAssigned } from './authority'

test('whose order was given to others reads so, and what he has open of it closes', async () => {
  const { world, sent } = await startTestApp()
  const { userId } = await signInAs('painter')
  const status = 'UNDER_CONSTRUCTION'
  const order = artOrders(world).find(one => one.status === status && one.lines.length === 2)!
  const step = { userId, fwOrderNo: order.number, status, companyFlags: ['MV'] }
  const list = openEmptyScreen('artPaintManager', 'changed')
  const others = artOrders(world).find(one => one !== order)!
  for (const [id, { number }] of Object.entries({ artPaintDetail: order, 'artPaintDetail-2': others }))
    openByPath({ view: 'opener', id, extrasobj: { artLacquerNo: number } })
  const path = '/app/artLacquer/checkWorkerOperationAuthority'

  await mustStillBeAssigned(step)
  world.answer(path, { status: 500 })
  await expect(mustStillBeAssigned(step)).rejects.toThrow()
  // With the tokens expired, the check needs a new login, and that fails with 503. This is no
  // refusal either, so the detail must still be open afterwards.
  expireTokens(world)
  world.answer('/app/employee/login', { status: 503 })
  await expect(mustStillBeAssigned(step)).rejects.toThrow('503')
  expect(findView('artPaintDetail')).toBeTruthy()
  await signInAs('painter')

  // Not awaited yet: the function throws only after its alert has been answered, so waiting here
  // would block the test.
  const refused = expect(mustStillBeAssigned({ ...step, companyFlags: ['MV', 'SN'] })).rejects.toThrow()
  expect(await readAlert()).toBe('主题墙绘已改派，您不能再操作！')
  await refused
  expect(await list.answered('artPaintDetail')).toHaveLength(1)
  expect(findView('artPaintDetail-2')).toBeTruthy()
  // The product lines travel as JSON text, not as an array.
  expect(sent(path).at(-1)).toMatchObject({ fwOrderNo: order.number, companyFlags: '["MV","SN"]' })
})
