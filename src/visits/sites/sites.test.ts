/*
 * Works through the list of building sites in the test app: changing a status in the popup,
 * searching, and going on to a visit or to earlier visits. `open` starts the app, signs in and
 * shows the list, and its `asked` reduces the list's requests to pairs of statuses and search
 * words. The number of these pairs tells the tests when the list has loaded again. The last test
 * calls `findSiteStatusReasons` directly, as only the numbering matters there.
 */
import { expect, test, vi } from 'vitest'
import { inView, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { tellChange } from '@/core/server/changes'
import { closeView, findView } from '@/platform/views'
import { findSiteStatusReasons } from './reasons'

const path = '/app/employee/findCustomerMap'
const reasonPath = '/app/parameters/getParametersInfo'
const underWay = '待基检,已基检未报价,已基检已报价,需求延后单'
/**
 * Compared as one text, so the order counts. It is that of `siteStatuses`, whereas the tab for
 * sites under way puts 需求延后单 last.
 */
const everything = '待基检,需求延后单,已基检未报价,已基检已报价,已签约,签约失败,订单取消,无效单'

/**
 * `prepare` runs after the sign-in but before the list opens, so the answers it sets already hold
 * for the list's first requests.
 */
async function open(prepare?: (app: Awaited<ReturnType<typeof startTestApp>>) => unknown) {
  const app = await startTestApp()
  await signInAs('novalith')
  prepare?.(app)
  const list = await app.open({ view: 'page/guide/siteManageList' })
  // Several cards can show the same status or button, so the first match is tapped.
  const tap = async (text: string, view = list) => app.user.click((await view.findAllByText(text))[0]!)
  const asked = () => app.sent(path).map(({ followStatus, keywords }) => [followStatus, keywords])
  return { ...app, list, tap, asked }
}

test('a site that comes to nothing leaves those under way, and its history tells why', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The request for the reasons fails, yet the popup must still offer reasons to choose from
  // further down.
  const { list, tap } = await open(({ world }) => world.answer(reasonPath, { status: 500, body: '' }))
  const site = '成都市金牛区交大路183号1栋101'
  await list.findByText(site)
  await tap('待基检')
  const popup = await inView('qdrCustomPopverView')
  await tap('订单取消', popup)
  // Without a reason the update is refused and the popup stays open, so the status can be chosen
  // again together with a reason.
  await tap('更新', popup)
  await screen.findByText('该状态必须要选择原因哦！')
  await tap('订单取消', popup)
  await tap('2.房屋出售', popup)
  await tap('更新', popup)
  // 订单取消 is not among the statuses of the tab for sites under way, so the card leaves it. The tab
  // for all sites still shows it.
  await vi.waitFor(() => expect(list.queryByText(site)).toBeNull())

  await tap('全部')
  await list.findByText(site)
  await tap('查看')
  await screen.findByText(/【宋屿】.*更新为【订单取消】状态，变更原因：房屋出售。/)
})

test('after a change of status without an answer the list shows whether it was done', async () => {
  const { list, tap, asked, world } = await open()
  await list.findAllByText('去拜访')
  await tap('待基检')
  const popup = await inView('qdrCustomPopverView')
  await tap('已签约', popup)
  // A timeout leaves open whether the server made the change. So the app says that it may have
  // succeeded, closes the popup and loads the list again, which makes the second request.
  world.answer('/app/employee/updateCustomerStatus', { status: 504 })
  await tap('更新', popup)
  await screen.findByText(/操作可能已经成功/)
  await vi.waitFor(() => expect(asked()).toHaveLength(2))
  expect(findView('qdrCustomPopverView')).toBeUndefined()
})

test('a status that was just changed can be changed again before the list shows it', async () => {
  const { list, tap, world, sent } = await open()
  await list.findAllByText('去拜访')
  await tap('待基检')
  const first = await inView('qdrCustomPopverView')
  await tap('已基检未报价', first)
  // Holds back the list that is loaded after the change, so the card still shows the old status
  // when it is tapped again.
  const answerList = world.answer(path, { delay: Infinity })
  await tap('更新', first)
  await vi.waitFor(() => expect(sent(path)).toHaveLength(2))
  await tap('待基检')
  answerList()
  const popup = await inView('qdrCustomPopverView')
  // The popup has to start from the status just saved, not from the one on the tapped card.
  // `getByRole` throws if that radio button isn't checked.
  popup.getByRole('radio', { checked: true, name: '已基检未报价' })
})

test('a search narrows by words and statuses; another tab keeps the words', async () => {
  const { list, tap, asked, user } = await open()
  await list.findAllByText('去拜访')
  await user.click(await list.findByRole('button', { name: '搜索' }))
  const chip = (name: string) => screen.findByRole('button', { name })
  // The chips start with the statuses of the open tab, so this first tap selects all. Removing 无效单
  // releases the chip for all, and adding it again presses it. The next tap on that chip clears
  // the selection, which leaves just the two statuses chosen afterwards.
  await user.click(await chip('全部/反选'))
  await user.click(await chip('无效单'))
  expect((await chip('全部/反选')).getAttribute('aria-pressed')).toBe('false')
  await user.click(await chip('无效单'))
  expect((await chip('全部/反选')).getAttribute('aria-pressed')).toBe('true')
  await user.click(await chip('全部/反选'))
  await user.click(await chip('已签约'))
  await user.click(await chip('订单取消'))
  // Spaces are removed from the words, also inside them: the request contains 孙女士.
  await user.type(screen.getByPlaceholderText('工地地址/客户姓名/电话'), ' 孙 女士{Enter}')
  await tap('全部')
  await user.click(await list.findByRole('button', { name: '搜索' }))
  await user.click(await screen.findByText('重置'))
  // The four requests come from opening the list, searching, changing the tab and resetting.
  // Comparing the whole list also shows that tapping chips sends nothing by itself.
  await vi.waitFor(() =>
    expect(asked()).toEqual([
      [underWay, ''],
      ['已签约,订单取消', '孙女士'],
      [everything, '孙女士'],
      [everything, ''],
    ]),
  )
})

test('a visit begins on the card; "更多" shows those before, also where only the site knows them', async () => {
  const { list, tap, asked, world } = await open()
  await list.findAllByText('第 2 次拜访 • 宋屿 • 工地')
  // With no content from the server, the page falls back on the visits that came with the site.
  world.answer('/app/user/query/member/visit/detailsr', { body: { code: 0 } })
  await tap('更多')
  const history = await inView('visitMyCustomerDetails')
  await history.findByText('现场量房')
  // The button for earlier visits must not start a new visit as well.
  expect(findView('visitMyCustomer')).toBeUndefined()
  closeView('visitMyCustomerDetails')

  await tap('去拜访')
  await vi.waitFor(() => expect(findView('visitMyCustomer')).toBeTruthy())
  const { fromView, cusInfo } = findView('visitMyCustomer')!.extras as { fromView: string; cusInfo: string }
  expect(fromView).toBe('siteManageList')
  expect(JSON.parse(cusInfo)).toMatchObject({ cusType: 6, mobile: '15800001100' })
  closeView('visitMyCustomer')
  // No visit is noted here. Announcing the change is enough to make the list load again.
  tellChange('visit')
  await vi.waitFor(() => expect(asked()).toHaveLength(2))
})

// The text splits into three parts. Numbers are given before the empty part is dropped, so the
// second reason keeps id 3. A missing attribute gives an empty list.
test('reasons keep the numbers of their places', async () => {
  const { world } = await open()
  world.answer(reasonPath, { body: { code: 0, content: { attribute1: '价格高||服务不满意' } } })
  expect(await findSiteStatusReasons()).toMatchObject({
    failList: [
      { id: 1, desc: '价格高' },
      { id: 3, desc: '服务不满意' },
    ],
    cancelList: [],
  })
})
