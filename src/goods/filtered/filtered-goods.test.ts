/*
 * Drives the goods lists through the running app and judges them by the requests they send and the
 * headings they show. `openList` starts the app, signs in, opens a view and waits for the first
 * goods; the tests then tap texts on buttons and compare the newest request with the choices made.
 * Late, failing or empty answers are staged with `world.answer` before the step that sends the
 * request. Answers arrive some time after a tap, so most expectations are repeated in `vi.waitFor`
 * until they hold.
 */
import { expect, test, vi } from 'vitest'
import { inView, scrollToEnd, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { store } from '@/platform/store'
import { sendEvent, addPermanentView, showPermanentView } from '@/platform/views'

const filterPath = '/app/goods/filter'

/**
 * Without `tab`, the id is the last part of the view's path, so "page/goodsOilList" is looked up
 * as "goodsOilList". With `tab`, the view is added as a permanent one, and its id is its name plus
 * ".html".
 */
async function openList(view: string, { as = 'member', extras = {}, tab = false } = {}) {
  const app = await startTestApp()
  await signInAs(as)
  const id = tab ? `${view}.html` : view.split('/').at(-1)!
  if (tab) {
    addPermanentView(view, id)
    showPermanentView(id)
  } else await app.open({ view, extrasobj: extras })
  const list = await inView(id)
  // Reads the headings anew at each call and gives an empty array if there are none, so it can be
  // polled.
  const names = () => list.queryAllByRole('heading').map(name => name.textContent.trim())
  /** Taps the buttons with these texts. If several have the same text, the last one is in the open menu. */
  const tap = async (...texts: string[]) => {
    for (const text of texts) {
      const found = await list.findAllByText(text, { selector: 'button, button *, [role] *' })
      await app.user.click(found.at(-1)!)
    }
  }
  // Undefined as long as nothing was sent to the path. `toMatchObject` then fails, and a
  // surrounding `vi.waitFor` tries again.
  const last = (path = filterPath) => app.sent(path).at(-1)
  await vi.waitFor(() => expect(names()).not.toEqual([]))
  return { ...app, id, list, names, tap, last }
}

test('a choice narrows the goods and the other filters; tapped again it is taken back', async () => {
  const { tap, last, sent, names } = await openList('page/goodsOilList')
  expect(last()).toMatchObject({
    firstCategoryCode: 'oil',
    brandId: '',
    sortType: '2',
    page: '1',
    size: '15',
  })
  await tap('品牌', 'Westvale', '类型', '白漆')
  await vi.waitFor(() => expect(names()).toEqual(['Westvale 双组份白漆', 'Westvale 双组份白漆']))
  expect(last()).toMatchObject({ brandId: '12', typeId: '307', categoryId: '' })
  expect(last('/app/goods/category/list')).toMatchObject({ goodsBrand: 'Westvale', goodType: '白漆' })
  // Two requests for two choices: one at the opening, one after the brand. Choosing a type does
  // not ask for the types again, because their values depend on the other filters alone.
  expect(sent('/app/goods/type/list').map(({ goodsBrand }) => goodsBrand)).toEqual(['', 'Westvale'])

  // The list starts with sort 2, which is named "价格降序". The first tap opens the menu, the second
  // hits the option that is already chosen, so `sortType` goes from "2" to "".
  await tap('价格降序', '价格降序')
  await vi.waitFor(() => expect(last()).toMatchObject({ brandId: '12', sortType: '' }))
})

test('tools for walls stand among the paint, and are levelling goods', async () => {
  const { tap, last, names } = await openList('page/goodsOilList')
  await tap('分类', '墙面工具')
  // `loadFilteredGoods` keeps the category's id 19 but replaces the main category, the type and
  // the specification when this category is chosen among paint.
  const asked = { firstCategoryCode: 'LEVELING', categoryId: '19', typeId: '400', specification: '墙面工具' }
  await vi.waitFor(() => expect(last()).toMatchObject(asked))
  await vi.waitFor(() => expect(names()).toContain('Telmar 滚筒刷9寸'))
})

test('a menu with nothing to offer gives up its choice, and the goods follow', async () => {
  const { tap, last, world } = await openList('page/goodsOilList')
  await tap('品牌', 'Harlund')
  await vi.waitFor(() => expect(last()).toMatchObject({ brandId: '11' }))
  // Brands are asked for again when another filter changes, so the tap on "18L" receives this
  // empty answer. The goods must then be loaded without brand 11, but with the new specification.
  world.answer('/app/goods/brand/list', { body: { code: 0, content: [] } })
  await tap('规格', '18L')
  await vi.waitFor(() => expect(last()).toMatchObject({ brandId: '', specification: '18L' }))
})

test('a filter whose values did not come asks for them again', async () => {
  const { tap, world, list } = await openList('page/goodsOtherList')
  world.answer('/app/goods/brand/list', { status: 502 })
  // The change to "木" uses up the failed answer. The tap on the retry text has to bring the brands
  // of wood.
  await tap('木', '加载失败，点击重试')
  await list.findByRole('button', { name: 'Ostrel' })
})

test('a menu whose values did not come asks for them again as it opens', async () => {
  const { tap, world, list, last } = await openList('qdrGoodsList')
  world.answer('/app/goods/brand/list', { status: 502 })
  await tap('木')
  // Makes sure that the change of category, not the opening of the menu, has used up the 502.
  await vi.waitFor(() => expect(last('/app/goods/brand/list')).toMatchObject({ categoryCode: 'wood' }))
  await tap('品牌')
  await list.findByRole('button', { name: 'Ostrel' })
})

test('an answer to an older choice changes nothing', async () => {
  const { tap, names, world, sent } = await openList('page/goodsOtherList')
  // Holds back the goods for "电" for 400 ms, so that those for "木" overtake them.
  world.answer(filterPath, { delay: 400 })
  await tap('电')
  await tap('木')
  await vi.waitFor(() => expect(names()[0]).toBe('Norbeck 杉木芯板'))
  // Outlasts the 400 ms, so the late answer has come in before the names are checked. The three
  // requests are the opening, "电" and "木".
  await new Promise(resolve => setTimeout(resolve, 500))
  expect(sent(filterPath)).toHaveLength(3)
  expect(names().join()).not.toMatch('线')
})

test('a page of hidden goods does not end the list', async () => {
  const { tap, names, world } = await openList('qdrGoodsList')
  // Status 0 is hidden from everybody, so this page adds nothing to the screen although another
  // page follows.
  const list = [{ id: 1, goodsName: 'Harlund 停售漆', goodsStatus: 0 }]
  world.answer(filterPath, { body: { code: 0, content: { list, pages: 2, hasNextPage: true } } })
  await tap('水')
  await vi.waitFor(() => {
    // Scrolls again at each try, since one scroll may come before the list is ready for its next
    // page.
    scrollToEnd()
    expect(names()).not.toEqual([])
  })
  expect(names()).not.toContain('Harlund 停售漆')
})

// The tab bar and the cart, for example, send "refresh" to the lists.
test.each([
  ['qdrGoodsList', { firstCategoryCode: 'oil', sortType: '2' }],
  ['qdrGoodsListV2', { firstCategoryCode: 'oil', sortType: '3' }],
  ['page/goodsOtherList', { firstCategoryCode: 'water', sortType: '3' }],
])('on "refresh" %s begins anew with %j, and asks once', async (view, asked) => {
  const { tap, last, sent, id } = await openList(view)
  await tap('木')
  // The user sorts the goods with a menu, a switch or a row, depending on the screen.
  await tap('价格降序')
  if (view === 'qdrGoodsList') await tap('价格升序')
  if (view === 'page/goodsOtherList') await tap('价格升序')
  // "refresh" has to lead every screen away from wood. Only the first row also changes the order,
  // from "3" back to "2".
  await vi.waitFor(() => expect(last()).toMatchObject({ firstCategoryCode: 'wood', sortType: '3' }))
  const before = sent(filterPath).length
  sendEvent(id, 'refresh')
  await vi.waitFor(() => expect(last()).toMatchObject({ ...asked, categoryId: '', page: '1' }))
  expect(sent(filterPath)).toHaveLength(before + 1)
})

test.each(['qdrGoodsList', 'qdrGoodsListV2'])(
  'a tap on the goods tab takes no goods away while the line is gone: %s',
  async view => {
    const { list, names, id, world } = await openList(view, { tab: true })
    const before = names()
    world.answer(filterPath, { status: 502 })
    sendEvent(id, 'refresh')
    // The message shows that the request has failed. Comparing the names earlier would prove
    // nothing.
    await list.findByText('加载失败，点击重试')
    expect(names()).toEqual(before)
  },
)

test('other prices leave the choices in the goods tab as they are', async () => {
  const { tap, last, sent, id } = await openList('qdrGoodsList', { as: 'seller' })
  await tap('水', '品牌', 'Norbeck')
  await vi.waitFor(() => expect(last()).toMatchObject({ brandId: '13' }))
  const before = sent(filterPath).length
  // Set before the event, which then loads the goods once. Unlike "refresh", it keeps the category
  // and the brand.
  store.set('isUpdateDataGoodsInfo', '1')
  sendEvent(id, 'refreshGoodsInfo')
  await vi.waitFor(() => expect(sent(filterPath)).toHaveLength(before + 1))
  expect(last()).toMatchObject({ firstCategoryCode: 'water', brandId: '13' })
})

test('the goods tab is asked for in its other layout', async () => {
  const { tap, list } = await openList('qdrGoodsList', { tab: true })
  await tap('新版入口')
  expect([store.get('goodsListVersion'), store.get('targetPage')]).toEqual(['V2.0', '商品'])
  expect(list.queryByText('旧版入口')).toBeNull()
})

test.each([
  [{}, '涂料找平水电木瓦', 'oil'],
  [{ ctid: 'water', page: 1 }, '水电木瓦', 'water'],
  [{ ctid: 'oil', page: '1', fromPage: '涂料' }, '', 'oil'],
])('goodList opened with %j shows the categories "%s"', async (extras, categories, first) => {
  const { list, last } = await openList('page/goodList', { extras })
  const tabs = list.queryAllByRole('tab').map(tab => tab.textContent)
  // An empty string means that there are no tabs at all, as in the third row.
  expect(tabs.join('')).toBe(categories)
  expect(last()).toMatchObject({ firstCategoryCode: first })
  // A list that can't be sorted leaves the field out, whereas a sort taken back is sent as "".
  expect(last()).not.toHaveProperty('sortType')
  expect(Boolean(list.queryByText('墙面工具'))).toBe(categories === '')
})

test('goodList shows goods of every status', async () => {
  const { tap, names } = await openList('page/goodList')
  await tap('儿童漆')
  await vi.waitFor(() => expect(names()).toContain('Harlund 旧版儿童漆'))
})

test('quick paint offers the specifications of the goods seen, and a tap asks for goods alone', async () => {
  const { tap, list, last, world, id } = await openList('page/oilFast')
  expect(list.queryByRole('button', { name: '25kg' })).toBeNull()
  // Counts requests to all paths, so a request for filter values would show up too. The two taps
  // may add two requests, one for goods each.
  const before = world.log.length
  await tap('真石漆')
  await list.findByRole('button', { name: '25kg' })
  await tap('25kg')
  await vi.waitFor(() => expect(last()).toMatchObject({ typeId: '305', specification: '25kg', size: '5' }))
  expect(world.log).toHaveLength(before + 2)
  sendEvent(id, 'refresh')
  await vi.waitFor(() => expect(last()).toMatchObject({ typeId: '', specification: '' }))
})
