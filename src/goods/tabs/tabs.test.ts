/*
 * Opens goods lists with tabs in a started app and checks which requests reach the test backend
 * and what the user then sees. `openList` prepares each test: it signs an account in, may store a
 * customer being served, opens the view and waits for goods. The tests then tap tabs and filters,
 * search or switch the customer, and compare the latest request for a path with the fields they
 * expect. The expected fields are strings, also where the tabs pass numbers.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { serveCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import { sendEvent, topView } from '@/platform/views'
import { addCartLine } from '../../../backend/cart/material-list'

const levellingTools = '/app/goods/gatchingArtifactType/goods/list'
const filter = '/app/goods/filter'

/**
 * The order matters: the account is signed in and the customer stored before the view opens, so
 * the first request for goods is already made for the right buyer. It returns once there is at
 * least one row, so a test may call `last` at once. A view that stays empty makes it fail.
 */
async function openList(name: string, account: string, extrasobj = {}, customerInfo?: object) {
  const app = await startTestApp()
  await signInAs(account)
  if (customerInfo) store.set('customerInfo', customerInfo)
  const list = await app.open({ view: `page/${name}`, extrasobj })
  // Queries the view anew on each call, so it can be polled while rows come and go.
  const rows = () => list.queryAllByRole('article')
  const row = async (text: string) => (await list.findByText(new RegExp(text))).closest('article')!
  const loaded = () => vi.waitFor(() => expect(rows().length).toBeGreaterThan(0))
  // Taps one text after the other and waits for each to appear, because filter values are loaded
  // later than the goods. At the end it asks for at least one row, which rows from before the tap
  // can also satisfy. Wait separately for anything that depends on the new answer.
  const tap = async (...names: string[]) => {
    for (const name of names) await app.user.click(await list.findByText(name))
    await loaded()
  }
  const last = (path: string) => app.sent(path).at(-1)
  await loaded()
  return { ...app, list, rows, row, tap, last }
}

test('levelling goods: tools by kind and wall, the other tabs by brand and specification', async () => {
  const { tap, last, rows, list } = await openList('leveling', 'member', { page: 1 })
  // `toEqual` rejects extra fields, so this also shows that no kind of tool, wall or search words
  // are sent at first. The size is 15 here, but 10 in the tabs for special supply.
  expect(last(levellingTools)).toEqual({
    userId: '600',
    identityType: '6',
    typeNumberOneId: '1',
    sortType: '2',
    page: '1',
    size: '15',
  })
  // The two filters add up: the kind of tool has the id 72 and the wall 81, and both are in the
  // last request.
  await tap('水泥找平', '红砖墙')
  expect(last(levellingTools)).toMatchObject({ typeNumberTwoId: '72', typeNumberThreeId: '81' })
  expect(list.queryByText('旧墙翻新')).toBeNull()
  // Tapping the filter's label takes its value away. `type?.id` is then undefined and the field is
  // left out of the request, while the wall stays chosen.
  await tap('分类')
  expect(last(levellingTools)).not.toHaveProperty('typeNumberTwoId')

  // Choosing 5kg after the brand loads the values of the other filter again. That is why the last
  // request for brands already has the package size.
  await tap('墙地固', 'Westvale', '5kg')
  expect(last('/app/goods/brand/list')).toMatchObject({
    categoryCode: 'LEVELING',
    categorySecond: '找平基材',
    goodType: '界面剂',
    specification: '5kg',
  })
  expect(last(filter)).toMatchObject({ categoryId: '19', brandId: '12', typeId: '465', specification: '5kg' })
  // Needs its own wait, because `tap` can return while the rows of a wider choice are still shown.
  await vi.waitFor(() => expect(rows()).toHaveLength(1))

  // The last request for tools was made before the change of tab and still had the wall 81. Once
  // that field is missing, the tools must have been asked for again, without the old choices.
  sendEvent('leveling', 'refresh')
  await vi.waitFor(() => expect(last(levellingTools)).not.toHaveProperty('typeNumberThreeId'))
  expect(list.getByText('分类')).toBeTruthy()
})

test('customer managers look at tools in special supply, and store heads order them', async () => {
  const manager = await openList('leveling', 'seller', { page: 1 })
  const tool = within(await manager.row('专供重质石膏'))
  expect(tool.getByText('专供商品')).toBeTruthy()
  expect(tool.queryByRole('button', { name: '加入下料清单' })).toBeNull()
  await manager.user.click(tool.getByText('专供商品'))
  // The details get the flag `isRetailMembers` here too, although a customer manager is looking.
  expect(topView.value?.extras).toMatchObject({ goodId: 2007, isRetailMembers: 'isRetailMembers' })

  const head = await openList('leveling', 'head', { page: 1 })
  // `getByRole` throws if the button is missing, so this line is itself the check.
  within(await head.row('专供重质石膏')).getByRole('button', { name: '加入下料清单' })
})

const firm = { cusId: 102, identityType: '2', storeId: 30001, storeName: '晨光装饰' }
const member = { cusId: 600, identityType: '6' }
const own = { userId: '100', identityType: '0' }
const add = '加入下料清单'

// The columns are the view, the account, the customer served, the part of the path that differs,
// the expected fields and whether goods can be ordered. A seller who serves a firm gets the firm's
// list in both views. A seller who serves a member gets the member's list only in
// `guide/rankList`; `specialGoods` keeps asking for the seller.
test.each<[string, string, object | undefined, string, object, canOrder: boolean]>([
  ['specialGoods', 'member', undefined, 'rank', { userId: '600' }, true],
  ['specialGoods', 'foreman', undefined, 'zs/rank', { userId: '102' }, true],
  ['specialGoods', 'worker', undefined, 'zs/rank', { userId: '103' }, true],
  ['specialGoods', 'seller', undefined, 'seller/rank', { ...own, rankCode: 'ZZZZZ' }, false],
  ['specialGoods', 'seller', member, 'seller/rank', own, false],
  ['specialGoods', 'seller', firm, 'zs/rank', { userId: '102', identityType: '2' }, false],
  ['specialGoods', 'manager', undefined, 'zs/rank', { userId: '105' }, false],
  ['guide/rankList', 'seller', undefined, 'seller/rank', { ...own, rankCode: 'A' }, true],
  ['guide/rankList', 'seller', member, 'rank', { userId: '600', identityType: '6' }, true],
  ['guide/rankList', 'seller', firm, 'zs/rank', { userId: '102', identityType: '2' }, true],
  ['guide/rankList', 'finance', undefined, 'seller/rank', { rankCode: 'A' }, false],
])('%s for %s serving %o asks %s as %o', async (screen, account, customer, path, fields, canOrder) => {
  // Every row passes the rank ZZZZZ to the view. The rows that expect A therefore show that
  // `guide/rankList` doesn't use the passed rank for the seller's list.
  const { last, list } = await openList(screen, account, { rankCode: 'ZZZZZ' }, customer)
  // No tab is tapped, so this also proves that the view starts with oil, though the tools come
  // first in `specialSupplyTabs`.
  expect(last(`/app/goods/${path}/list`)).toMatchObject({ firstCategoryCode: 'oil', size: '10', ...fields })
  expect(list.queryAllByRole('button', { name: add }).length > 0).toBe(canOrder)
})

test('special supply has the prices of the member served, and goes into the own material list', async () => {
  // The same goods get the quantity 9 in the member's material list and 2 in the seller's, so the
  // number in the field tells which list was read.
  const { last, list, world } = await openList('guide/rankList', 'seller', { rankCode: 'ZZZZZ' })
  addCartLine(world, { userId: 600, identityType: 6 }, { goodsId: 1014, qty: 9 })
  addCartLine(world, { userId: 100, identityType: 0 }, { goodsId: 1014, qty: 2 })
  serveCustomer({ ...member, cusName: '李业主', cusPhone: '', identityType: '6' })
  // Serving a customer while the list is open must load it again from page 1, from the path for
  // members.
  await vi.waitFor(() => expect(last('/app/goods/rank/list')).toMatchObject({ userId: '600', page: '1' }))
  expect((await list.findByRole<HTMLInputElement>('spinbutton')).value).toBe('2')
})

test('special supply is searched in the open tab, together with the filters', async () => {
  const { list, tap, last, user, sent } = await openList('guide/rankList', 'seller', { rankCode: 'ZZZZZ' })
  await tap('Harlund')
  await user.type(list.getByPlaceholderText('请输入商品关键字'), '工 程 {Enter}')
  const path = '/app/goods/seller/rank/list'
  await vi.waitFor(() => expect(last(path)).toMatchObject({ keywords: '工程', brandId: '11' }))
  // The three requests come from opening the view, choosing the brand and pressing Enter. Typing
  // alone sends none, and the spaces in the typed words are removed.
  expect(sent(path)).toHaveLength(3)
  // A newly opened tab drops both the brand and the search words, and the search field is emptied
  // with them.
  await tap('找平')
  expect(last(path)).toMatchObject({ keywords: '', brandId: '', firstCategoryCode: 'LEVELING' })
  expect(list.getByPlaceholderText<HTMLInputElement>('请输入商品关键字').value).toBe('')
  await user.click(await list.findByText(/专供重质石膏/))
  expect(topView.value?.id).toBe('goodsInfoVip')
  expect(topView.value?.extras).toMatchObject({ goodId: 2007, rankCode: 'ZZZZZ' })
})

// Without the flag in `extrasobj`, the same account can order in this view, as the first row of
// the table above shows. The flag must also be passed on to the details of the goods.
test('retail members read why they can only look', async () => {
  const { list, user } = await openList('specialGoods', 'member', { isRetailMembers: 'isRetailMembers' })
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  expect(list.queryByRole('button', { name: add })).toBeNull()
  expect(list.queryByRole('button', { name: '下料清单' })).toBeNull()
  await user.click(list.getAllByRole('article')[0]!)
  expect(topView.value?.extras).toMatchObject({ isRetailMembers: 'isRetailMembers' })
})
