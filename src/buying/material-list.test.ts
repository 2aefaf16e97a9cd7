/*
 * Runs the shared quantities of the material list against a simulated server, and compares what
 * screens would show with what that server has stored. Each test signs in through `startAs`, then
 * holds back or fails answers, or changes the list without the app knowing. The order of these
 * steps matters, because an answer counts only by when it was requested.
 */
import { expect, test, vi } from 'vitest'
import { serveCustomer } from '@/core/user/staff'
import { toasts } from '@/platform/dialogs'
import { addCartLine, materialListOf } from '../../backend/cart/material-list'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import {
  addGoods,
  loadMaterialList,
  tellMaterialListChange,
  cartQuantity,
  setQuantity,
} from './material-list'

const goodsId = 2014
const member = { userId: 600, identityType: 6 }

async function startAs(account: string) {
  const app = await startTestApp()
  await signInAs(account)
  await loadMaterialList()
  const savedLines = (owner: object) =>
    materialListOf(app.world, owner).lines.map(line => [line.goodsId, line.qty])
  return { ...app, savedLines }
}

test('goods whose adding got no answer are not added once more', async () => {
  const { world, savedLines } = await startAs('member')
  for (const path of ['/app/materialList/add', '/app/materialList/list']) world.answer(path, { status: 502 })
  await setQuantity(goodsId, 1)
  expect(toasts[0]?.text).toBe('操作失败，请重试！')
  // The server has added the goods, although its answer was lost. Another phone has then added three more.
  addCartLine(world, member, { goodsId, qty: 4 })

  // The list can't be loaded either, so `save` ends with nothing sent and the known quantity stays
  // 0.
  await setQuantity(goodsId, 1)
  expect(cartQuantity(goodsId)).toBe(0)
  // This load succeeds and raises the known quantity from 0 to 4, so `save` drops the wish for 1
  // and sends nothing.
  await setQuantity(goodsId, 1)
  expect([cartQuantity(goodsId), savedLines(member)]).toEqual([4, [[goodsId, 4]]])
  await setQuantity(goodsId, 5)
  expect(savedLines(member)).toEqual([[goodsId, 5]])
})

test('goods go to whom the user served when he added them', async () => {
  const { world, savedLines } = await startAs('seller')
  const answer = world.answer('/app/materialList/add', { delay: Infinity })
  // Both calls note the list owner before they wait. `addGoods` sends its request only after the
  // held save has ended, when another customer is already being served.
  const added = [setQuantity(2015, 2), addGoods(goodsId, 3)]
  serveCustomer({ cusId: 102, cusName: '周工长', cusPhone: '', identityType: '2', customerType: 'COMPANY' })
  answer()
  await Promise.all(added)
  expect(savedLines({ userId: 102, identityType: 2 })).toEqual([])
  expect(savedLines({ userId: 100, identityType: 0 })).toEqual([
    [2015, 2],
    [goodsId, 3],
  ])
})

test('what has come into the list by other ways is shown, whatever was asked before it', async () => {
  const { world } = await startAs('member')
  const answer = world.answer('/app/materialList/list', { delay: Infinity })
  const before = loadMaterialList()
  addCartLine(world, member, { goodsId, qty: 2 })
  // Raises `changeCount`, so this load sends its own request instead of sharing the one that still
  // hangs.
  await tellMaterialListChange()
  expect(cartQuantity(goodsId)).toBe(2)
  answer()
  await before
})

test('two lines of the same goods have a quantity each, and the goods their sum', async () => {
  const { world, savedLines } = await startAs('member')
  const { lines } = materialListOf(world, member)
  for (const [id, qty] of [3, 5].entries()) lines.push({ id, goodsId, qty, section: 'goods' })
  const [first, second] = (await loadMaterialList()).lines
  const shown = () => [cartQuantity(goodsId, first), cartQuantity(goodsId, second), cartQuantity(goodsId)]
  expect(shown()).toEqual([3, 5, 8])
  await setQuantity(goodsId, 6, second)
  expect(savedLines(member)).toEqual([
    [goodsId, 3],
    [goodsId, 6],
  ])
  // The sum comes from a reload that `setQuantity` starts but doesn't wait for, so the 9 may come
  // later than the 6.
  await vi.waitFor(() => expect(shown()).toEqual([3, 6, 9]))
})
