/*
 * Drives the screen on which staff clock in for work and record visits, with the clock, position,
 * camera and server under the tests' control. `start` opens it from an empty screen that notes the
 * changes it hears of, `takePhoto` goes through the whole photo step, and `answer` settles a
 * question. The tests set the time and position, act, and then read from `sent` what reached the
 * server. Most of them turn on one rule: what a clock-in or visit claims must fit the day and
 * place it belongs to.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { openEmptyScreen } from '../../../test/opener'
import { comeBack, leaveApp } from '../../../test/phone'
import { givePhotos } from '../../../test/photos'
import { storePosition, setPosition } from '../../../test/position'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { goToTab } from '@/core/app/navigation'
import type { User } from '@/core/user'
import { questions } from '@/platform/dialogs'
import { canOpenCameraWithoutTap } from '@/platform/live-camera'
import { store } from '@/platform/store'
import { findView, replyAndClose } from '@/platform/views'

// The test environment can't draw on photos.
vi.mock('@/popups/photo/drawing')
vi.mock('@/platform/live-camera')
// Each test begins at the store with a camera that opens by itself. A test that plays elsewhere
// must move the position before it calls `start`.
beforeEach(() => {
  vi.mocked(canOpenCameraWithoutTap).mockReturnValue(true)
  setPosition(storePosition)
})

const clockIns = '/app/employee/add/signin'
const visits = '/app/user/add/member/visit'
const today = '/app/employee/query/signin'
const path = 'page/guide/visitMyCustomer2'
const address = '四川省成都市武侯区天府大道中段88号'
const customer = { cusId: 4002, cusType: 6, name: '王建国', mobile: '13800004002' }

/**
 * `fields` changes the user's record at sign-in, for example to take the store's address away. The
 * location permission is stored before the screen opens, because the screen looks for the position
 * from then on.
 */
async function start(account = 'seller', extrasobj: object = {}, view = path, fields?: Partial<User>) {
  const app = await startTestApp()
  await signInAs(account, fields)
  store.set('permissionLocation', '1')
  const { heard } = openEmptyScreen('siteManageList', 'changed')
  const log = await app.open({ view, id: 'visitMyCustomer', extrasobj }, 'siteManageList')
  // 拜访打卡 is the name of a tab and of the button that sends. The selector "footer" picks the
  // button.
  const tap = async (text: string, selector?: string) =>
    app.user.click(await log.findByText(text, selector ? { selector: `${selector} *` } : {}))
  async function takePhoto(button: string) {
    await tap(button)
    await givePhotos('door.jpg')
    await app.user.click(await (await inView('qdrPhotoWaterMark')).findByText('确定'))
    // Waits until the watermark popup is gone, so that the next tap meets the screen below it.
    await vi.waitFor(() => expect(findView('qdrPhotoWaterMark')).toBeUndefined())
  }
  return { ...app, log, tap, takePhoto, heard }
}

/**
 * Looks at the first open question only, and waits for it, so it may be called before the question
 * appears.
 */
async function answer(text: string, outcome: 'yes' | 'no') {
  await vi.waitFor(() => expect(questions[0]?.text).toContain(text))
  questions[0]!.answer(outcome)
}

test('the first clock-in of a day at the store is for coming, the next for leaving', async () => {
  const { log, tap, takePhoto, sent, user } = await start()
  await log.findByText('在范围内')
  await tap('上班打卡')
  // "no" sends nothing: the two clock-ins counted at the end are the ones made with a photo.
  await answer('您还没有拍照哦！', 'no')
  await user.type(log.getByPlaceholderText('请输入备注内容'), '早 会{Enter}后')
  await takePhoto('上班拍照')
  await tap('上班打卡')
  // The first clock-in has set the last known day to today, so the same button now offers leaving.
  await takePhoto('下班拍照')
  await tap('下班打卡')
  await vi.waitFor(() => expect(sent(clockIns)).toHaveLength(2))
  // "早 会{Enter}后" arrives as "早会 后". The second remark is empty because the form is cleared after
  // a clock-in.
  expect(sent(clockIns)).toMatchObject([
    {
      workStatus: '1',
      isSigninRange: '1',
      remarks: '早会 后',
      signinPosition: expect.stringMatching(address),
    },
    { workStatus: '2', isSigninRange: '1', remarks: '' },
  ])
})

test("at the store nobody clocks in before the day's clock-ins are known", async () => {
  const { log, tap, takePhoto, sent, world } = await start()
  await log.findByText('在范围内')
  await takePhoto('上班拍照')
  world.answer(today, { status: 500 })
  await tap('上班打卡')
  // The first of the two requests is the quiet check made when the position became known, the
  // second is made by the tap. Only the second one fails.
  await vi.waitFor(() => expect(sent(today)).toHaveLength(2))
  await screen.findByText('未获取到今日打卡记录，请重试！')
  expect(sent(clockIns)).toEqual([])
  // The failure served one request, so the same tap now goes through, and the button changes to
  // leaving.
  await tap('上班打卡')
  await log.findByText('下班打卡')
})

// Unlike a failure without an answer, both replies count as "not clocked in yet", so the clock-in
// goes out with status 1.
test.each([
  ['refuses to tell', { code: -1, message: '查询失败' }],
  ['sends a page without a list', { code: 0, content: { total: 0 } }],
])("a server that %s the day's clock-ins keeps nobody from coming to work", async (_, body) => {
  const { log, tap, takePhoto, sent, world } = await start()
  await log.findByText('在范围内')
  await takePhoto('上班拍照')
  world.answer(today, { body })
  await tap('上班打卡')
  await vi.waitFor(() => expect(sent(clockIns)).toMatchObject([{ workStatus: '1' }]))
})

test('away from the store the user works outside', async () => {
  // 0.0099 degrees of latitude are about 1.1 km.
  setPosition({ latitude: storePosition.latitude + 0.0099 })
  const { log, tap, takePhoto, sent } = await start()
  await log.findByText('在范围外')
  await takePhoto('外勤拍照')
  await tap('外勤打卡')
  await vi.waitFor(() => expect(sent(clockIns)).toMatchObject([{ workStatus: '3', isSigninRange: '0' }]))
})

test('without the address of a store nobody clocks in', async () => {
  // With the four parts of the address empty, the store's address is empty text. The alert comes
  // on opening and again on the tap.
  const { tap } = await start('seller', {}, path, { province: '', city: '', area: '', detailedAddress: '' })
  const missing = '当前帐号没有门店地址，请联系值班人员维护门店地址!'
  expect(await readAlert()).toBe(missing)
  await tap('外勤打卡')
  expect(await readAlert()).toBe(missing)
})

test('on a screen left open the next day begins with coming', async () => {
  setNow('2026-03-05 18:00')
  // Only intervals are faked. Timeouts stay real, since the waiting in `findByText` needs them.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const { log, takePhoto, tap } = await start()
  await log.findByText('在范围内')
  await takePhoto('上班拍照')
  await tap('上班打卡')
  await log.findByText('下班打卡')
  setNow('2026-03-06 08:30')
  // One tick of the clock that is read once a second. The day becomes 2026-03-06 while the last
  // clock-in is still of 2026-03-05, so the button offers coming again.
  vi.advanceTimersByTime(1000)
  await log.findByText('上班打卡')
  await log.findByText('0830')
})

/** The user goes home with the app open, and begins the next day 40 km away. */
function comeBackNextDayElsewhere() {
  // Time and position change while the app is in the background, so it can learn of them only on
  // its return.
  leaveApp()
  setNow('2026-03-06 08:30')
  setPosition({ latitude: storePosition.latitude + 0.36 })
  comeBack()
}

test('neither the position of yesterday nor its photo proves that somebody has come today', async () => {
  setNow('2026-03-05 18:00')
  const { log, takePhoto, tap, sent, user } = await start()
  await log.findByText('在范围内')
  await user.type(log.getByPlaceholderText('请输入备注内容'), '盘点')
  await takePhoto('上班拍照')
  comeBackNextDayElsewhere()
  await log.findByText('在范围外')
  await tap('外勤打卡')
  // The photo carries the day on which it was taken. "no" keeps the clock-in from being sent.
  await answer('照片是2026-03-05拍的', 'no')
  expect(sent(clockIns)).toEqual([])

  // Only the photo has to be renewed: the remark typed the evening before is still sent.
  await takePhoto('重新拍照')
  await tap('外勤打卡')
  await vi.waitFor(() =>
    expect(sent(clockIns)).toMatchObject([
      { workStatus: '3', signinPosition: expect.stringMatching('新都区'), remarks: '盘点' },
    ]),
  )
})

test('a visit keeps the day and the place of its photo, wherever it is sent from', async () => {
  setNow('2026-03-05 18:00')
  const { log, takePhoto, tap, sent } = await start('guizhou', { cusInfo: JSON.stringify(customer) })
  await tap('拜访打卡')
  await takePhoto('第1次拍照')
  comeBackNextDayElsewhere()
  await log.findByText(/新都区/)
  // The day shown is that of the photo, though the phone's date is already 2026-03-06.
  log.getByDisplayValue('2026-03-05')
  await tap('拜访打卡', 'footer')
  // The next draft has no day of its own and no photo, so it shows today.
  await log.findByDisplayValue('2026-03-06')
  // The details travel as JSON text. The pattern leaves the last digit of the minutes open, and
  // the place is the store, although the phone is 40 km away when the visit is sent.
  expect(JSON.parse(sent(visits)[0]!.clockDetailsr!)).toMatchObject({
    visitTime: expect.stringMatching('^2026-03-05 18:0'),
    visitPosition: expect.stringMatching(address),
  })
})

test('whoever expressly chooses today as the day of his visit has chosen: it stays over night', async () => {
  setNow('2026-03-05 18:00')
  const { log, tap, user } = await start('guizhou', { cusInfo: JSON.stringify(customer) })
  await tap('拜访打卡')
  await user.click(await log.findByDisplayValue('2026-03-05'))
  // Confirming the proposed day stores it in the draft. Without that, the field would be empty and
  // follow the phone's date.
  await user.click(await screen.findByText('确认'))
  comeBackNextDayElsewhere()
  await log.findAllByText(/新都区/)
  log.getByDisplayValue('2026-03-05')
})

/**
 * With only this part filled, the store's address is "月球", the very text that the error message
 * quotes.
 */
const unknownStoreAddress = { province: '', city: '', area: '', detailedAddress: '月球' }

// In the first case the phone is about 1.7 km away but may be wrong by 2000 m, so the store can
// lie inside or outside the range. In the second the store has no position to compare with. Either
// way the app can't tell, and asks.
test.each<[string, Partial<typeof storePosition>, Partial<User>, string, string]>([
  [
    'the phone knows only roughly where it is',
    { latitude: storePosition.latitude + 0.015, accuracy: 2000 },
    {},
    '手机只给出了大致位置',
    '请在系统设置中开启权限',
  ],
  [
    'no map knows the store',
    {},
    unknownStoreAddress,
    '暂时无法确认您是否在打卡范围内',
    '【月球】信息异常，请联系客服检查！',
  ],
])('where %s, the user says himself that he works outside', async (_, position, fields, question, help) => {
  setPosition(position)
  const { log, takePhoto, tap, sent } = await start('seller', {}, path, fields)
  await log.findAllByText(/四川省成都市武侯区/)
  await tap('外勤拍照')
  // "yes" only opens the settings or looks for the position again. It settles nothing, so the next
  // tap asks once more.
  await answer(question, 'yes')
  await screen.findByText(help)
  // This answer counts for the photo and for the clock-in.
  void answer(question, 'no')
  // The question appears only after this tap, which is why the answer to it was not awaited.
  // "外勤打卡" is then remembered for the day, and the clock-in below asks nothing.
  await takePhoto('外勤拍照')
  await tap('外勤打卡')
  await vi.waitFor(() => expect(sent(clockIns)).toMatchObject([{ workStatus: '3', isSigninRange: '0' }]))
})

const point = { longitude: storePosition.longitude, latitude: storePosition.latitude }

test('a place that was picked counts for the visit alone, as does the photo', async () => {
  const { log, tap, takePhoto, sent } = await start()
  await log.findByText('在范围内')
  await takePhoto('上班拍照')
  await tap('拜访打卡')
  // The visit asks for its first photo, so the one taken for the clock-in was not carried over.
  await log.findByText('第1次拍照')
  await tap('高新旗舰店')
  // The map opens at the phone's own position.
  await vi.waitFor(() => expect(findView('visitChooseAddress')?.extras).toMatchObject(point))
  replyAndClose(findView('visitChooseAddress'), { addressInfo: { ...point, addresses: '成都市武侯区工地' } })
  await log.findByText('成都市武侯区工地')
  // The phone moves about 40 km and an hour passes, yet the picked place stays, because it doesn't
  // depend on where the phone is.
  setPosition({ latitude: storePosition.latitude + 0.36 })
  setNow(Date.now() + 3600_000)
  comeBack()
  await log.findByText(/新都区/)
  log.getByText('成都市武侯区工地')

  setPosition(storePosition)
  // Refreshing by hand gives up the picked place and returns to the phone's position.
  await tap('刷新')
  await log.findAllByText(new RegExp(address))
  expect(log.queryByText('成都市武侯区工地')).toBeNull()
  await tap('上下班打卡')
  await takePhoto('上班拍照')
  await tap('上班打卡')
  // The clock-in names the phone's address and not the building site picked for the visit.
  await vi.waitFor(() =>
    expect(sent(clockIns)).toMatchObject([{ signinPosition: expect.stringMatching(address) }]),
  )
})

test('a visit from a site tells what it brought in; the next one begins with the same customer', async () => {
  const extras = { fromView: 'siteManageList', cusInfo: JSON.stringify(customer) }
  const { log, tap, takePhoto, sent, heard, user } = await start('seller', extras)
  await log.findByText('在范围内')
  await takePhoto('第1次拍照')
  await tap('拜访打卡', 'footer')
  await screen.findByText('请选择客户类型！')
  await tap('新开')
  // The three counts start at "0". The first one is sent as `attribute4`.
  const [owners] = log.getAllByDisplayValue('0')
  await user.clear(owners!)
  await tap('拜访打卡', 'footer')
  await screen.findByText('请输入业主信息收集数！')
  // Only the number is kept: "2个" is sent as "2".
  await user.type(owners!, '2个')
  await tap('拜访打卡', 'footer')

  await log.findByText('第2次拍照')
  // The screen that opened this one is told of the visit, so that it can renew what it shows.
  await vi.waitFor(() => expect(heard).toMatchObject([['changed', { kind: 'visit' }]]))
  const [visit] = sent(visits)
  expect(JSON.parse(visit!.clockDetailsr!)).toMatchObject({
    visitType: '工地',
    visitPosition: expect.stringMatching(address),
    attribute3: '新开客户',
    attribute4: '2',
    attribute5: '0',
  })
  // The next draft has its counts back at "0" but keeps the customer with whom the screen was
  // opened.
  expect(log.getAllByDisplayValue('0')).toHaveLength(3)
  log.getByText('王建国')
  await tap('记录')
  await (await inView('visitMyCustomerList')).findByRole('tab', { name: '拜访打卡', selected: true })
})

test('a visit by phone to several people proves nothing; without an answer the form stays', async () => {
  const { log, tap, sent } = await start('guizhou', { cusInfo: JSON.stringify(customer) })
  await tap('拜访打卡')
  await tap('王建国')
  const known = { empId: 100, memberType: 'HY', memberPhone: '1' }
  // The ids serve as names too, so that each person can be found on the screen by a text of his
  // own.
  const targets = [4002, 4001].map(memberId => ({ ...known, memberId, memberName: `${memberId}` }))
  await vi.waitFor(() => expect(findView('visitChooseCustom')).toBeTruthy())
  replyAndClose(findView('visitChooseCustom'), targets)
  await log.findByText('4001')
  await tap('微信')
  // A visit by WeChat needs no photo, and its place is sent empty.
  expect(log.queryByText('打卡照片')).toBeNull()
  // Only the next request is cut off, and it never reaches the test server. That is why a single
  // visit is counted after the second attempt.
  vi.stubGlobal('fetch', vi.fn(fetch).mockRejectedValueOnce(new TypeError('cut off')))
  await tap('拜访打卡', 'footer')
  expect(await readAlert()).toContain('操作可能已经成功')
  expect(findView('visitMyCustomerList')?.extras).toEqual({ type: 'visit' })
  // The form must survive the failure, or the user would have to enter the visit again.
  log.getByText('4001')
  await tap('拜访打卡', 'footer')
  await answer('上次打卡可能已经成功', 'yes')
  await vi.waitFor(() => expect(sent(visits)).toHaveLength(1))
  expect(JSON.parse(sent(visits)[0]!.clockDetailsr!)).toMatchObject({ visitType: '微信', visitPosition: '' })
  // Once the visit is sent the draft is empty again, so leaving for another tab raises no
  // question.
  await vi.waitFor(() => expect(log.queryByText('4001')).toBeNull())
  expect(await turnBack(() => goToTab())).toBe(false)
})

test('by the track service the screen looks for the user from the start', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  setPosition({ latitude: storePosition.latitude + 0.0099 })
  const { log } = await start('seller', {}, `${path}-amap`)
  await log.findByText('在范围外')
  // The phone moves while the app stays open, with no return or tap to make it look again. Only
  // the timer can notice it.
  setPosition(storePosition)
  // The asynchronous variant lets the promises started by the timers settle while the time
  // advances.
  await vi.advanceTimersByTimeAsync(30_000)
  await log.findByText('上班打卡')
})
