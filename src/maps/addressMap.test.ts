/*
 * Checks the two address pickers, from finding a place to the answer that the asking form
 * receives. `start` sets a known position before the app starts, and its `search` types a keyword
 * and presses the button in either picker. The other tests cover a refused position and a map
 * without a key.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { storePosition, setPosition } from '../../test/position'
import { settings } from '@/core/app/settings'
import { questions, toasts } from '@/platform/dialogs'

async function start() {
  setPosition(storePosition)
  const app = await startTestApp()
  const search = async (screen: Awaited<ReturnType<typeof app.open>>, keyword: string) => {
    const field = await screen.findByPlaceholderText('输入地址关键字')
    // A picker is searched several times in one test, so the previous keyword has to go first.
    await app.user.clear(field)
    await app.user.type(field, keyword)
    await app.user.click(screen.getByText('搜索'))
  }
  return { ...app, search }
}

test('the place found by its name goes to the form that asked', async () => {
  const app = await start()
  // `answer` is a promise for the chosen place, so it is awaited only after the click that picks
  // one.
  const { popup: picker, answer } = await app.ask({ view: 'page/personal/addressMap' })
  await picker.findByText('四川省成都市武侯区天府大道中段88号高新旗舰店')

  const status = { infocode: 3000, cndesc: '服务器错误' }
  app.world.answer('/map/v2/search', { body: { status } })
  await app.search(picker, '天府')
  await picker.findByText(status.cndesc)
  // The blank inside the keyword is dropped, as the message below shows.
  await app.search(picker, '没有的 地方')
  await picker.findByText('没有找到【没有的地方】内容哦！')
  await app.search(picker, '天府')
  await picker.findByText('搜索到【10】条信息。')
  await app.user.click(picker.getByText('天府花园'))

  expect(await answer).toMatchObject({ province: '四川省', district: '武侯区', poi: '天府花园' })
})

test('without a position the map is there and places can be found', async () => {
  const app = await start()
  // Comes after `start`, which sets a working position itself.
  setPosition({ code: 1 })
  const picker = await app.open({ view: 'page/personal/addressMap' })
  await vi.waitFor(() => expect(questions[0]?.text).toBe('您还没有开启定位权限'))
  questions[0]!.answer('no')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('定位失败，请重新获取定位信息！'))
  await app.search(picker, '天府花园')
  await picker.findByText('成都市武侯区天府大道200号')
})

test('without a key the screen says that there is no map', async () => {
  const app = await start()
  const { key } = settings.nationalMap
  // `settings` is shared, so the key is put back even if the test fails.
  onTestFinished(() => void (settings.nationalMap.key = key))
  settings.nationalMap.key = ''
  const picker = await app.open({ view: 'page/personal/addressMap' })
  await picker.findByText('地图服务尚未开通，请手动填写地址！')
})

test("AMap's picker offers what is around, by kind, and a search moves it", async () => {
  const app = await start()
  // The picker opens at this point and lists 渝北店. The button 定位 then moves it to the position set
  // in `start`, near 高新旗舰店.
  const extrasobj = { longitude: 106.52, latitude: 29.585 }
  const { popup: picker, answer } = await app.ask({ view: 'page/personal/addressMap-amap', extrasobj })
  await picker.findByText('渝北店')
  await app.user.click(picker.getByLabelText('定位'))
  await picker.findByText('高新旗舰店')
  await app.user.click(picker.getByText('小区'))
  await vi.waitFor(() => expect(picker.queryByText('高新旗舰店')).toBeNull())

  await app.search(picker, '红锦花园')
  await app.user.click(await picker.findByText('红锦花园'))
  // The first click only moves the map to the search result. The second picks a place listed
  // around it, so the answer names 红锦家园 and not the place searched for.
  await app.user.click(await picker.findByText('红锦家园'))
  expect(await answer).toMatchObject({ province: '重庆市', city: '重庆市', poi: '红锦家园' })
})
