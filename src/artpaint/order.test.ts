/*
 * Checks how the signed-in user, the opener and the order together decide the scope of an order
 * request and the user's roles.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { orderRequestFields, userRoleIn, type ArtPaintOrder, type OrderOpener } from './order'

/**
 * One id is a text and the other a number, because `userRoleIn` compares both as numbers.
 */
const order: ArtPaintOrder = { fwOrderNo: 'FW1', status: 'DISTRIBUTION', sellerId: '100', creatorId: 104 }
const worker = { positionType: 'GZ' } as const
/**
 * Under this title, centre staff who don't dispatch fall back to scope 1 instead of 3.
 */
const workOrders = { parentTitle: '我的工单' }

// `showAppData` widens the scope to 3 only together with `companyFlag`. With `dispatch_MV` but no
// `companyFlag`, the scope is 2.
test.each<[string, object | undefined, OrderOpener, sight: number, role: string]>([
  ['seller', undefined, {}, 1, 'isSeller'],
  ['head', undefined, { configArtInfo: { dispatch_ALL: true } }, 2, 'isDispatcher isCreator'],
  ['seller', undefined, { configArtInfo: { dispatch_SN: true } }, 2, 'isDispatcher isSeller'],
  ['artcentre', undefined, { parentTitle: '效果订单' }, 1, ''],
  ['artcentre', undefined, { configArtInfo: { dispatch_MV: true, showAppData: true } }, 2, 'isDispatcher'],
  [
    'artcentre',
    undefined,
    { configArtInfo: { dispatch_SN: true, showAppData: true, companyFlag: 'MV' } },
    3,
    'isDispatcher',
  ],
  ['artcentre', worker, workOrders, 1, 'isCentre'],
  ['artcentre', worker, { parentTitle: '效果订单' }, 3, 'isCentre'],
])('what %s %o opened from %o sees and is', async (name, fields, opener, sight, role) => {
  await startTestApp()
  await signInAs(name, fields)
  expect(orderRequestFields('FW1', opener).type).toBe(sight)
  const roles = Object.entries(userRoleIn(order, opener)).flatMap(([key, isSo]) => (isSo ? key : []))
  expect(roles.join(' ')).toBe(role)
  // The order's own flag makes any user a dispatcher, even one without rights.
  const handedOut = { ...order, whetherDispatcher: true }
  expect(userRoleIn(handedOut, opener).isDispatcher).toBe(true)
  // Dispatching also narrows the last row from 3 to 2, but the row with a `companyFlag` stays at
  // 3, since that is tested first.
  expect(orderRequestFields('FW1', opener, handedOut).type).toBe(opener.configArtInfo?.companyFlag ? 3 : 2)
})
