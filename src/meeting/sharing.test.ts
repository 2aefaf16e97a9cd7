/*
 * Shares the pages of the meeting and checks what a friend would get: a text with a title, or a
 * picture. The modules for sharing and for screenshots are mocked, so `send` can tap its way
 * through the share sheet and then read the content from the last call of `share`. In place of an
 * image, the mocked screenshot notes the text of the element in `pictures`, which lets the tests
 * check a picture by its words. `beforeEach` resets this shared state.
 */
import { Capacitor } from '@capacitor/core'
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, readAlert, screen } from '../../test/app'
import { openMeeting, systemFiguresPath } from '../../test/meeting'
import { takeScreenshot } from '@/platform/screenshot'
import { share, installedShareApps } from '@/platform/sharing'
import { findView } from '@/platform/views'

// Vitest moves these calls above the imports, so the page already gets the mocks when its modules
// load.
vi.mock('@/platform/sharing')
vi.mock('@/platform/screenshot')

/** The texts of the pictures that the app has taken. */
const pictures: string[] = []
beforeEach(() => {
  // The array is emptied in place, because the mock below keeps pushing into this same one.
  pictures.splice(0)
  // Without this, `lastCall` in `send` could return a call from an earlier test.
  vi.mocked(share).mockClear()
  vi.mocked(installedShareApps).mockResolvedValue(['weixin'])
  vi.mocked(takeScreenshot).mockImplementation(async element => {
    pictures.push(element.textContent)
    return new Blob(['picture'], { type: 'image/jpeg' })
  })
})

/** With extras, opens the page of a seller. */
async function start(who: string, extrasobj?: object) {
  const view = `page/dailyStatistics/${extrasobj ? 'sellerDetail' : 'sellerLog'}` as const
  const meeting = await openMeeting(who, { view, extrasobj })
  const { page, user } = meeting
  const button = () => page.getByText<HTMLButtonElement>('分享')
  async function tapShare() {
    // A click on a disabled button does nothing, so the tap has to wait until the content can be
    // shared.
    await vi.waitFor(() => expect(button().disabled).toBe(false))
    await user.click(button())
  }
  return {
    ...meeting,
    button,
    tapShare,
    /** Shares the page with a friend, and returns what the friend gets. */
    async send() {
      await tapShare()
      await user.click(await (await inView('shareSheet')).findByText('微信好友'))
      // The closed share sheet is the sign that sharing is done. Only then is the second argument
      // of the call read.
      await vi.waitFor(() => expect(findView('shareSheet')).toBeUndefined())
      return vi.mocked(share).mock.lastCall![1]
    },
  }
}

test('a head shares his sheet with what he has just typed, and that of his store in its name', async () => {
  const { page, user, field, lookAt, send } = await start('head')
  await page.findByText('提交')
  await user.type(field('当日达成（元）'), '12.5')
  const own = await send()
  expect(own.title).toBe('2026年03月18日【陈店长】\n日会流程表')
  expect(own.content).toContain(`${own.title}\n\n1.业绩达成（销量）\n    累计达成：`)
  // `[^]*` also runs across line breaks, which `.` doesn't. The plan for tomorrow is empty, so the
  // text ends in 无, indented by four blanks.
  expect(own.content).toMatch(/当日达成：12.5元；[^]*15.明日安排：\n {4}无$/)

  await lookAt('明细统计')
  const ofStore = await send()
  expect(ofStore.title).toBe('2026年03月18日【高新旗舰店】门店\n日会流程表')
  // The text of a store ends with item 13, because the summary and the plan are left out. Its last
  // "，" has become "；".
  expect(ofStore.content).toMatch(/明日计划跟进：\d+个；$/)
})

test('a table is shared as a picture that tells its day, and whose figures it shows', async () => {
  const { page, lookAt, send, tapShare } = await start('region')
  await lookAt('日报统计')
  await page.findByText('签约前拜访')
  expect(await send()).toMatchObject({ pictures: [expect.stringContaining('drawScreen')] })
  // `textContent` joins the cells without blanks, so the day and the filter stand directly behind
  // the title.
  expect(pictures[0]).toMatch(
    /日报统计2026年03月18日公司：全部公司门店类型：全部类型门店：全部门店.*签约后拜访/,
  )

  // Only the next screenshot fails. The user gets a message, and no share sheet opens.
  vi.mocked(takeScreenshot).mockRejectedValueOnce(new Error('blank'))
  vi.spyOn(console, 'error').mockReturnValue()
  await tapShare()
  await screen.findByText('截图分享失败，请重试！')
  expect(findView('shareSheet')).toBeUndefined()
})

test('a seller’s sheet is shared under his name and day, and not before it is there', async () => {
  const { world, button, lookAt, send } = await start('head', {
    empId: 1202,
    empName: '罗浩',
    tempDate: '2026年03月17日',
  })
  expect(await send()).toMatchObject({
    title: '2026年03月17日【罗浩】\n日会流程表',
    content: expect.stringContaining('14.今日总结：\n    1)完成老客户电话回访'),
  })
  // On an iPhone, the whole text is shared as the title.
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValueOnce('ios')
  const { title, content } = await send()
  expect(title).toBe(content)

  // The answer is held back until `arrive` is called, so the segment stays without content and the
  // button disabled.
  const arrive = world.answer(systemFiguresPath, { delay: Infinity })
  await lookAt('系统数据')
  expect(button().disabled).toBe(true)
  arrive()
  await send()
  // This is the first picture although the page was shared twice before: those two went out as
  // texts.
  expect(pictures[0]).toContain('2026年03月17日【罗浩】')
})

test('each of the system’s figures has its unit, and tells how it is taken', async () => {
  const { page, world, lookAt, user } = await start('seller')
  await page.findByText('提交')
  const content = {
    monthRegisterNumber: 12345,
    firstBargainPackAmount: '1234567.899',
    yearsRegisterNumber: null,
    monthBargainCollectionAmount: -5,
  }
  world.answer(systemFiguresPath, { body: { code: 0, content } })
  await lookAt('系统数据')
  await page.findByText('7.本月成交金额')
  const cells = page.getAllByRole('cell').map(({ textContent }) => textContent)
  // The cells at odd places hold the figures. The amount 1234567.899 is cut to 1,234,567.89, where
  // rounding would give 1,234,567.90. The four zeros are one figure that is null and three that
  // the answer lacks.
  expect(cells.filter((_, index) => index % 2)).toEqual([
    '12,345个',
    '0个',
    '1,234,567.89元',
    '0个',
    '0个',
    '0个',
    '-5.00元',
  ])
  await user.click(page.getByText('1.本月注册Huevra玩家帐号'))
  expect(await readAlert()).toMatch(/项目定义：本月发出的Huevra玩家帐号\n取数原则：-$/)
})
