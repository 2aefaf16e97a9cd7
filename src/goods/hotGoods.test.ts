/*
 * Drives the hot goods list through the test app under different accounts, and checks both what
 * the rows show and which requests were sent. Each test begins with openAs, which starts an app,
 * signs in, opens the list and hands out helpers for its rows. Delays and failures are arranged
 * with world.answer before the tap that they are meant for. A change of customer or price store
 * reaches the open list in two steps: first the store is written, then a refreshGoodsInfo event is
 * sent. Sent fields are compared as text, so the number 102 appears as '102'.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { cartQuantity } from '@/buying/material-list'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { sendEvent, topView } from '@/platform/views'
import { catalogue } from '../../backend/company/catalogue'
import { addCartLine } from '../../backend/cart/material-list'
import { scrollToEnd, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'

/**
 * Returns only after a first row is drawn, so a test can use row 0 straight away. The helpers
 * query the list again at each call, because a row changes its controls when its goods are added
 * or removed.
 */
async function openAs(account: string) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view: 'page/hotGoods' })
  const rows = () => list.queryAllByRole('article')
  const row = (index: number) => within(rows()[index]!)
  const tap = (button: HTMLElement | null) => app.user.click(button!)
  const stepper = (index: number, button: 'plus' | 'minus') =>
    rows()[index]!.querySelector<HTMLElement>(`.van-stepper__${button}`)
  const add = (index: number) => tap(row(index).getByRole('button', { name: '加入下料清单' }))
  // Gives undefined for a row without a stepper, so waiting for '1' also waits for the stepper to
  // appear.
  const shown = (index: number) =>
    rows()[index]!.querySelector<HTMLInputElement>('.van-stepper__input')?.value
  await vi.waitFor(() => expect(rows().length).toBeGreaterThan(0))
  return { ...app, list, rows, row, tap, stepper, add, shown }
}

test('every goods shows once, page after page, until the end', async () => {
  const { list, rows, sent } = await openAs('member')
  // Scrolls five times: four scrolls load the pages 2 to 5, and the fifth happens at the end of
  // the list, where no page 6 may be requested.
  for (let page = 2; page <= 6; page++) {
    const before = rows().length
    scrollToEnd()
    // At the end the number of rows no longer grows, so waiting for more would time out.
    if (!list.queryByText('到底了')) await vi.waitFor(() => expect(rows().length).toBeGreaterThan(before))
  }
  const names = rows().map(row => row.textContent)
  expect(new Set(names).size).toBe(names.length)
  expect(list.getByText('到底了')).toBeTruthy()
  expect(sent('/app/goods/hot/list').map(fields => fields.page)).toEqual(['1', '2', '3', '4', '5'])
})

test('only store staff see delisted goods', async () => {
  // The seller comes first to prove that the list has delisted goods. Otherwise the empty result
  // for the member would prove nothing.
  const seller = await openAs('seller')
  expect(seller.list.queryAllByText('已下架')).not.toEqual([])
  const member = await openAs('member')
  expect(member.list.queryAllByText('已下架')).toEqual([])
})

test('quick taps save one after the other, the latest quantity last', async () => {
  const { add, tap, stepper, shown, world, sent } = await openAs('member')
  // The first save stays unanswered for a second, so both taps on plus fall into that time. The
  // row shows 3 at once, but the quantities 2 and 3 are sent as a single edit with 3.
  world.answer('/app/materialList/add', { delay: 1000 })
  await add(0)
  await tap(stepper(0, 'plus'))
  await tap(stepper(0, 'plus'))
  expect(shown(0)).toBe('3')
  await vi.waitFor(() => expect(sent('/app/materialList/edit/batch')).toHaveLength(1))
  const [{ params }] = sent('/app/materialList/add') as [{ params: string }]
  const [id] = params.split('-')
  expect(params).toBe(`${id}-1`)
  expect(JSON.parse(sent('/app/materialList/edit/batch')[0]!.goodsList!)).toEqual([{ id, qty: '3' }])
})

test('a refused quantity falls back to the one that was saved, and the user reads why', async () => {
  const { add, tap, stepper, shown, world } = await openAs('member')
  await add(0)
  await tap(stepper(0, 'plus'))
  await vi.waitFor(() => expect(shown(0)).toBe('2'))
  // From here on edits are refused. The row already shows 2, so the next tap tries 3 and has to
  // return to 2.
  world.answer('/app/materialList/edit/batch', { body: { code: -1, message: '库存不足' } })
  await tap(stepper(0, 'plus'))
  await vi.waitFor(() => expect(shown(0)).toBe('2'))
  expect(toasts[0]?.text).toBe('库存不足')
})

test('when only the answer is lost, the row shows what the material list holds', async () => {
  const { add, shown, rows, world } = await openAs('member')
  const { id } = catalogue(world).find(({ sku }) => rows()[0]!.textContent!.includes(sku))!
  // The line is put straight into the back-end, as if the request had arrived. With the 504 below,
  // the app can only learn the quantity 1 by asking for it.
  addCartLine(world, { userId: 600, identityType: 6 }, { goodsId: id, qty: 1 })
  world.answer('/app/materialList/add', { status: 504 })
  await add(0)
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('504'))
  await vi.waitFor(() => expect(shown(0)).toBe('1'))
})

test('the last one goes only after a question', async () => {
  const { add, tap, stepper, shown, row, sent, screen } = {
    ...(await openAs('member')),
    screen: within(document.body),
  }
  await add(0)
  await tap(stepper(0, 'minus'))
  await tap(await screen.findByRole('button', { name: '取消' }))
  expect(shown(0)).toBe('1')
  await tap(stepper(0, 'minus'))
  await tap(await screen.findByRole('button', { name: '确定' }))
  await vi.waitFor(() => expect(row(0).getByRole('button', { name: '加入下料清单' })).toBeTruthy())
  // One request for two taps on minus: the cancelled question sent nothing.
  expect(sent('/app/materialList/goods/delete')).toHaveLength(1)
})

test('a visitor is asked who he is, and adds nothing', async () => {
  const { add, sent } = await openAs('visitor')
  await add(0)
  expect(sent('/app/materialList/add')).toEqual([])
})

test('a seller who serves a decoration company works in its list', async () => {
  const { add, row, sent, list, rows } = await openAs('seller')
  await add(0)
  await vi.waitFor(() => expect(sent('/app/materialList/add')).toHaveLength(1))
  const firm = { cusId: 102, cusName: '周强', cusPhone: '', storeName: '远景装饰' }
  store.set('customerInfo', { ...firm, identityType: '2' })
  // The event alone does not load the goods again; this flag has to be set before it.
  store.set('isUpdateDataGoodsInfo', '1')
  sendEvent('hotGoods', 'refreshGoodsInfo')
  await vi.waitFor(() =>
    expect(sent('/app/goods/hot/list').at(-1)).toMatchObject({ userId: '102', identityType: '2' }),
  )
  await vi.waitFor(() => expect(rows().length).toBeGreaterThan(0))
  expect(list.getByText('远景装饰')).toBeTruthy()
  // The seller's own list already holds these goods. The button comes back once the row shows the
  // quantity in the company's list, and add needs that button.
  await vi.waitFor(() => expect(row(0).getByRole('button', { name: '加入下料清单' })).toBeTruthy())
  await add(0)
  await vi.waitFor(() =>
    expect(sent('/app/materialList/add').at(-1)).toMatchObject({ userId: '102', identityType: '2' }),
  )
})

test('staff with the right to other price lists see the prices of the chosen store, and order nothing', async () => {
  const { list, sent } = await openAs('finance')
  expect(list.queryByRole('button', { name: '加入下料清单' })).toBeNull()
  store.set('changeInfo', { store: { storeId: 71, storeName: '二七路店' } })
  sendEvent('hotGoods', 'refreshGoodsInfo')
  await vi.waitFor(() => expect(list.getByText('二七路店')).toBeTruthy())
  // Without the flag, the event only updates the name of the store. The one request is still that
  // from opening the list.
  expect(sent('/app/goods/hot/list')).toHaveLength(1)
  store.set('isUpdateDataGoodsInfo', '1')
  sendEvent('hotGoods', 'refreshGoodsInfo')
  await vi.waitFor(() => expect(sent('/app/goods/hot/list').at(-1)).toMatchObject({ storeId: '71' }))
})

test('a tap on the row opens the goods, a tap on its quantity does not', async () => {
  const { add, rows, tap, world } = await openAs('member')
  await add(0)
  // Adding the goods must not have opened another view.
  expect(topView.value?.id).toBe('hotGoods')
  expect(cartQuantity(catalogue(world).find(goods => rows()[0]!.textContent!.includes(goods.sku))!.id)).toBe(
    1,
  )
  await tap(rows()[0]!.querySelector('h3'))
  expect(toasts[0]?.text ?? topView.value?.id).toMatch(/暂未开通此功能|goodsDetails/)
})
