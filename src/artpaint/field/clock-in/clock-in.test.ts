/*
 * Drives the clock-in screen as a worker would and checks three things: what is shown, which
 * question waits at `questions[0]`, and what has been sent to `path` or stored with the order.
 * `openAs` starts an app, signs in, opens the screen for an order and returns helpers bound to
 * that view. Tests that need a position set it before `openAs`, so that the screen's first look
 * already finds it. After a later `setPosition`, a tap or an answered question makes the screen
 * look again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { trackServices } from '../../../../backend/maps/amap-tracks'
import { artOrders } from '../../../../backend/artpaint/orders'
import { inView, readAlert, screen, startTestApp } from '../../../../test/app'
import { setNow } from '../../../../test/clock'
import { givePhotos } from '../../../../test/photos'
import { storePosition, setPosition } from '../../../../test/position'
import { signInAs } from '../../../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import { questions } from '@/platform/dialogs'
import { canOpenCameraWithoutTap } from '@/platform/live-camera'
import { closeView, findView } from '@/platform/views'
import { siteSearchText } from './site'

// Tests have no canvas on which a watermark could be drawn.
vi.mock('@/popups/photo/drawing')
vi.mock('@/platform/live-camera')
// `void` matters here: `mockReturnValue` returns the mock, which is a function, and Vitest would
// call a function returned from `beforeEach` as its cleanup.
beforeEach(() => void vi.mocked(canOpenCameraWithoutTap).mockReturnValue(true))
// The last test fakes the interval timers. Left in place, they would stand still for whatever runs
// next.
afterEach(() => void vi.useRealTimers())

const path = '/app/artLacquer/punchClock'
const site = {
  deliveryProvince: '四川省',
  deliveryCity: '成都市',
  deliveryCounty: '武侯区',
  detailedAddress: '天府大道中段88号',
}

/**
 * With `-amap` appended, this names the same screen with `tracked` set.
 */
const screenPath = 'page/artPaint/artPaintWorkerSignin'

/**
 * `extras` is spread last, so a test can replace `type` or `orderInfo`. `tap` searches only within
 * the opened view and waits for the text to appear, so it can follow a step that is still loading.
 */
async function openAs(account: string, extras: object = {}, opener = 'artPaintManager', view = screenPath) {
  const app = await startTestApp()
  await signInAs(account)
  const order = artOrders(app.world).find(({ status }) => status === 'UNDER_CONSTRUCTION')!
  const extrasobj = { artLacquerNo: order.number, type: 'signIn', orderInfo: JSON.stringify(site), ...extras }
  const shown = await app.open({ view, extrasobj }, opener)
  const tap = async (text: string) => app.user.click(await shown.findByText(text))
  async function takePhoto(name: string) {
    await app.user.click(await shown.findByLabelText('添加图片'))
    await givePhotos(name)
    await app.user.click(await (await inView('qdrPhotoWaterMark')).findByText('确定'))
    // The watermark view has to be gone before the next step, or a second photo could find the
    // view of the first one.
    await vi.waitFor(() => expect(findView('qdrPhotoWaterMark')).toBeUndefined())
  }
  return { ...app, order, view: shown, tap, takePhoto }
}

test('a clock-in without an answer shows the records first, and can then be sent again as it was', async () => {
  setPosition(storePosition)
  const app = await openAs('painter')
  await app.view.findByText('在范围内')
  await app.user.type(app.view.getByPlaceholderText('请输入备注内容'), '客厅 已遮蔽')
  await app.takePhoto('one.jpg')
  await app.takePhoto('two.jpg')

  app.world.answer(path, { status: 503, body: '' })
  await app.tap('打卡')
  await screen.findByText('上传图片较大，请修改图片再试！！')
  // A refused clock-in leaves both photos in the form.
  expect(app.view.getAllByRole('img', { name: /^图片/ })).toHaveLength(2)
  // Only the next request is cut off. Later ones go through the wrapped, working `fetch`.
  vi.stubGlobal('fetch', vi.fn(fetch).mockRejectedValueOnce(new TypeError('cut off')))
  await app.tap('打卡')
  // Until a question is there, `questions[0]!` throws, and `waitFor` tries again.
  await vi.waitFor(() => questions[0]!.answer('yes'))
  expect(await readAlert()).toContain('操作可能已经成功')
  await app.view.findAllByText('交付通知书')
  // The worker is sent to the records to look for himself. His remark is not among them, so this
  // clock-in has not arrived.
  expect(app.view.queryByText('客厅已遮蔽')).toBeNull()

  await app.tap('拍照打卡')
  expect(app.view.getAllByRole('img', { name: /^图片/ })).toHaveLength(2)
  await app.tap('打卡')
  // The form remembers the unclear outcome and asks before it sends the same clock-in again.
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('上次打卡可能已经成功'))
  questions[0]!.answer('yes')
  await screen.findByText('打卡成功！')
  expect(app.order.clockIns[0]).toMatchObject({
    workStatus: '每日打卡',
    signinPosition: '四川省成都市武侯区天府大道中段88号高新旗舰店',
    signinImgUrl: expect.stringMatching(/^[^,]+,[^,]+$/),
  })
  // Success empties the form, so the next tap on 打卡 is refused instead of sending the photos
  // twice.
  expect(app.view.queryByRole('img', { name: /^图片/ })).toBeNull()

  await app.tap('打卡')
  await screen.findByText('请选择拍照节点！')
  await app.tap('打卡记录')
  await app.view.findByText('客厅已遮蔽')
})

test('a tapped photo opens before the others', async () => {
  setPosition(storePosition)
  const app = await openAs('painter')
  await app.view.findByText('在范围内')
  await app.takePhoto('one.jpg')
  await app.takePhoto('two.jpg')
  await app.user.click(app.view.getByRole('img', { name: '图片2' }))
  const { title, list } = findView('pictureBrowser')!.extras as { title: string; list: object[] }
  // Both photos are in the list, whichever was tapped.
  expect([title, list.length]).toEqual(['拍照打卡', 2])

  closeView('pictureBrowser')
  // Deleting the first photo turns 图片2 into 图片1. That its list now equals `[list[0]]` proves that
  // the second photo stood first before.
  await app.user.click((await app.view.findAllByRole('button', { name: '删除图片' }))[0]!)
  await app.user.click(app.view.getByRole('img', { name: '图片1' }))
  expect(findView('pictureBrowser')!.extras).toEqual({ title, list: [list[0]] })
})

test('nobody clocks in away from the site', async () => {
  // 0.0099 degrees of latitude are about 1.1 km.
  setPosition({ latitude: storePosition.latitude + 0.0099 })
  const app = await openAs('painter')
  await app.view.findByText('在范围外')
  await app.tap('打卡')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('打卡范围外'))
  // The new position must be set before the answer, because "yes" makes the screen look again at
  // once.
  setPosition(storePosition)
  questions[0]!.answer('yes')
  await app.view.findByText('在范围内')
  await screen.findByText('手机定位已更新！')
  expect(app.sent(path)).toEqual([])
})

test('a worker is asked before photos of another day are sent, and keeps them', async () => {
  setNow('2026-03-05 18:00')
  setPosition(storePosition)
  const app = await openAs('painter')
  await app.view.findByText('在范围内')
  await app.takePhoto('one.jpg')
  setNow('2026-03-06 08:30')
  // About 40 km away. The form said 在范围内 the evening before, yet the tap finds the worker outside,
  // so the earlier position no longer counts.
  setPosition({ latitude: storePosition.latitude + 0.36 })
  await app.tap('打卡')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('打卡范围外'))
  setPosition(storePosition)
  questions[0]!.answer('yes')
  await app.view.findByText('在范围内')
  // The check at the top of the second round shows that "no" has sent nothing. The same question
  // then comes again because the photo is still in the form, and "yes" sends it.
  for (const outcome of ['no', 'yes'] as const) {
    expect(app.sent(path)).toEqual([])
    await app.tap('打卡')
    await vi.waitFor(() => expect(questions[0]?.text).toContain('有照片是2026-03-05拍的'))
    questions[0]!.answer(outcome)
  }
  await screen.findByText('打卡成功！')
})

/**
 * About 1.7 km from the store, but only accurate to 2 km: the worker may well be at the site, so
 * 在范围外 would be a false claim.
 */
const rough = { latitude: storePosition.latitude + 0.015, accuracy: 2000 }

test.each([
  ['no position', { code: 3 }, '请刷新您的位置信息！', screenPath],
  ['a rough position', rough, '手机只给出了大致位置', screenPath],
  ['a rough position for the track service', rough, '手机只给出了大致位置', `${screenPath}-amap`],
])(
  'with %s nobody is told that he is away from the site, nor clocks in',
  async (_, position, question, view) => {
    isShown.trackedClockIn = true
    setPosition(position)
    const app = await openAs('painter', {}, 'artPaintManager', view)
    await app.tap('打卡')
    await vi.waitFor(() => expect(questions[0]?.text).toContain(question))
    expect(app.view.queryByText('在范围外')).toBeNull()
    expect(app.sent(path)).toEqual([])
  },
)

test('an order without an address has no site to clock in at', async () => {
  // `'null'` is valid JSON, so the screen gets an order that is null rather than text it cannot
  // parse.
  const app = await openAs('painter', { orderInfo: 'null' })
  expect(await readAlert()).toBe('当前项目没有工地地址，请反馈客户经理!')
  await app.view.findByText('无工地地址')
})

test.each([
  ['painter', 'artPaintManager', 'signInRecord', '打卡记录'],
  ['painter', 'artPaintDetail-Work', 'signInRecord', '拍照打卡'],
  ['painter', 'artPaintSigninList', 'signInRecord', '拍照打卡'],
  ['seller', 'artPaintManager', 'signIn', undefined],
])('%s, coming from %s for %s, begins with %s', async (account, opener, type, tab) => {
  setPosition(storePosition)
  const { view } = await openAs(account, { type }, opener)
  // Only a worker coming from `artPaintManager` begins with the records he asked for. From the
  // other two openers, `signInRecord` still leads to the form.
  if (tab) await view.findByRole('tab', { name: tab, selected: true })
  else await view.findByText('打卡记录')
  // A worker has the form's tab even while the records are selected. A seller has no form at all,
  // even when `signIn` is asked for.
  expect(view.queryAllByText('拍照打卡')).toHaveLength(tab ? 1 : 0)
})

test('the track service tells who is at the site, which the worker picks from places of one name', async () => {
  isShown.trackedClockIn = true
  setPosition(storePosition)
  // 6栋 does not contain 花园, so the places are searched by 花园 alone, which finds several and opens
  // the picker.
  const orderInfo = JSON.stringify({ ...site, residenceName: '花园', detailedAddress: '6栋' })
  const app = await openAs('painter', { orderInfo }, 'artPaintManager', `${screenPath}-amap`)
  const choose = async (name: string) =>
    app.user.click(await (await inView('qdrCommonView')).findByText(name))
  await choose('光华花园')
  await app.view.findByText('在范围外')
  await app.tap('打卡地址')
  await choose('天府花园')
  await app.view.findByText('在范围内')

  setPosition({ latitude: storePosition.latitude + 0.02 })
  await app.tap('刷新')
  await app.view.findByText('在范围外')
  // Two places were chosen, but one ring is left: choosing the second took away the ring around
  // the first. `toMatchObject` also compares the lengths of arrays.
  expect(trackServices(app.world)).toMatchObject([
    { name: '四川省', rings: [{ name: siteSearchText(JSON.parse(orderInfo)) }] },
  ])
  closeView('artPaintWorkerSignin-amap')
  // Closing the view removes the ring by a request that nobody awaits, hence the wait.
  await vi.waitFor(() => expect(trackServices(app.world)[0]!.rings).toEqual([]))
})

test('who does not allow his position is asked once, however often the form looks', async () => {
  isShown.trackedClockIn = true
  setPosition({ code: 1 })
  // Faked before the screen opens, or an interval started there would run on the real clock.
  // Timeouts and promises stay real, so requests still finish.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await openAs('painter', {}, 'artPaintManager', `${screenPath}-amap`)
  await vi.waitFor(() => expect(questions).toHaveLength(1))
  await vi.advanceTimersByTimeAsync(90_000)
  expect(questions).toHaveLength(1)
})
