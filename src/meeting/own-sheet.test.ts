/*
 * Drives the meeting sheet through the app's page, checking both what is shown and which requests
 * were sent. The clock starts at 09:07:04 on 2026-03-05. An answer prepared with `world.answer`
 * must be set up before the step that requests it; with an infinite delay it is held until the
 * returned function is called. Submitting loads the server's sheet, sends the rows and then loads
 * the sheet again, so the order in which answers are prepared decides which of these steps gets
 * which.
 */
import { expect, test, vi } from 'vitest'
import { expireTokens } from '../../backend/login/sign-in'
import { pressBack, screen } from '../../test/app'
import { setNow } from '../../test/clock'
import { loseAnswersOf } from '../../test/lost-answer'
import { openMeeting, sheetsPath, submissionsPath } from '../../test/meeting'
import { comeBackAt } from '../../test/phone'
import { isAppCovered } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { sendSheet } from './requests'
import { fillInZeros, sheetFromRows, rowsToSend } from './sheet'

const start = (who = 'seller') => openMeeting(who, { now: '2026-03-05T09:07:04' })

test('what was typed outlasts a look elsewhere and a lost answer, until it has been submitted', async () => {
  const { user, page, tap, field, lookAt, choose, sent, world } = await start()
  await page.findByText('提交')
  await user.type(field('月目标（元）'), '50000')
  await user.type(field('当日达成（元）'), '12.345')
  await lookAt('总结')
  await user.type(field('1.'), '回访 老客户')

  await lookAt('系统数据')
  await lookAt('流程表')
  await choose('04')
  await page.findByText('六、明日工作安排')
  // Only the list of the read-only sheet has this heading with its number, so the 4th has been
  // rendered by now and the missing button is no matter of timing.
  expect(page.queryByText('提交')).toBeNull()
  await choose('05')
  await page.findByText('提交')
  expect(field('1.').value).toBe('回访 老客户')

  // The request goes out but its answer is lost, so `submit` stops before it clears `isUnsaved`.
  // The entries must survive that, already filled in with zeros.
  const reconnect = loseAnswersOf(submissionsPath)
  await tap('提交')
  await screen.findByText('网络连接中断，请重试！')
  reconnect()
  await lookAt('销量')
  // The field takes two decimals and cuts the rest off without rounding: 12.345 becomes 12.34. The
  // untouched target shows 0 because `fillInZeros` ran before sending failed.
  expect(field('当日达成（元）').value).toBe('12.34')
  expect(field('月目标（桶）').value).toBe('0')

  // The first answer serves the load before sending, the second the renewal after it. While the
  // second is held back, success must already be reported; the target turns read-only only once
  // that answer has come.
  world.answer(sheetsPath, {})
  const show = world.answer(sheetsPath, { delay: Infinity })
  await tap('提交')
  await screen.findByText('您的会议流程表提交成功！')
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  show()
  const [first, second] = sent(submissionsPath)
  // The retry must repeat the same rows. Only the time may differ, because the clock has moved on.
  expect(second).toMatchObject({ ...first, subTime: expect.stringMatching(/^2026-03-05 09:0\d:\d\d$/) })
  await vi.waitFor(() => expect(field('月目标（元）').readOnly).toBe(true))
  expect(page.getByText('12.34')).toBeTruthy()
  pressBack()
  expect(findView('sellerLog')).toBeUndefined()
})

test('no figure stands under another day or segment than its own', async () => {
  const { page, lookAt, choose, world } = await start('head')
  await page.findByText('提交')
  // Two requests stay open while the user moves on to the 4th. They are then answered late and in
  // reverse order, and neither may replace the figures on display.
  const ofStore = world.answer(sheetsPath, { delay: Infinity })
  await lookAt('明细统计')
  await lookAt('流程表')
  await page.findByText('提交')
  const ofToday = world.answer(sheetsPath, { delay: Infinity })
  await lookAt('明细统计')
  await choose('04')
  const shown = (await page.findByText('当日达成（元）')).parentElement!.textContent
  ofToday()
  ofStore()
  // Lets the late answers be processed first. Without this pause the check would pass before they
  // could do harm.
  await new Promise(resolve => setTimeout(resolve))
  expect(page.getByText('当日达成（元）').parentElement!.textContent).toBe(shown)
})

test('only the answer of the server opens the form, which also tells that there is no sheet yet', async () => {
  const { page, tap, world, lookAt } = await start()
  await page.findByText('提交')
  await lookAt('系统数据')
  // An error leaves it unknown whether a sheet exists. An empty form would be misleading here,
  // since sending replaces the whole sheet of the day.
  world.answer(sheetsPath, { status: 500 })
  await lookAt('流程表')
  await page.findByText('重试')
  expect(page.queryByText('提交')).toBeNull()
  await tap('重试')
  await page.findByText('提交')
})

// The first refusal has the same code, -1, as the one that means "no sheet yet" in the next test.
// Coming from the login, it must be shown as an error instead.
test.each([
  ['密码已修改', { body: { code: -1, message: '密码已修改', content: null } }],
  ['网络链接异常：503，请联系开发人员！', { status: 503 }],
])('whose expired login is answered with "%s" reads so, and gets no empty form', async (text, answer) => {
  const { page, lookAt, world } = await start()
  await page.findByText('提交')
  await lookAt('系统数据')
  expireTokens(world)
  world.answer('/app/employee/login', answer)
  await lookAt('流程表')
  await page.findByText(text)
  expect(page.queryByText('提交')).toBeNull()
})

test('a server that refuses to read keeps no first sheet of the day back, and none that was read is emptied', async () => {
  const { user, page, tap, field, lookAt, sent, world } = await start()
  await page.findByText('提交')
  await lookAt('系统数据')
  const refuse = () => world.answer(sheetsPath, { body: { code: -1, message: '暂无日会信息' } })
  refuse()
  await lookAt('流程表')
  await page.findByText('提交')
  await user.type(field('当日达成（元）'), '70')
  // This refusal meets the load at the start of `submit`, which has to go on regardless, or the
  // first sheet of a day could never be sent.
  refuse()
  await tap('提交')
  await screen.findByText('您的会议流程表提交成功！')
  await lookAt('系统数据')
  refuse()
  await lookAt('流程表')
  await page.findByText('提交')
  expect(field('当日达成（元）').value).toBe('70')
  expect(sent(submissionsPath)).toHaveLength(1)
})

test('what he submitted from another phone meanwhile stays, and what went well is not called a failure', async () => {
  const { user, page, tap, field, lookAt, sent, world } = await start()
  await page.findByText('提交')
  const there = sheetFromRows([{ scType: 'MSXX012', onMonthConclude: '40', onDayConclude: '2' }])
  // Sent past the page, so the page doesn't know these rows yet. It also counts as the first
  // submission, which makes the page's own the second, at index 1.
  await sendSheet('2026-03-05', rowsToSend(fillInZeros(there)), true)
  await user.type(field('当日达成（元）'), '5')

  const confirm = world.answer(submissionsPath, { delay: Infinity })
  await tap('提交')
  await vi.waitFor(() => expect(sent(submissionsPath)).toHaveLength(2))
  // Prepared only after the rows have gone out, so that the error hits the renewal and not the
  // load before sending.
  world.answer(sheetsPath, { status: 500 })
  confirm()
  await screen.findByText('您的会议流程表提交成功！')
  await vi.waitFor(() => expect(document.querySelector('.waiting')).toBeNull())
  expect(screen.getByText('您的会议流程表提交成功！')).toBeTruthy()
  await lookAt('开发')
  expect(field('今日收集（个）').value).toBe('2')
  expect(JSON.parse(sent(submissionsPath)[1]!.empTodaySchedules!)).toMatchObject(
    expect.arrayContaining([{ scType: 'MSXX012', onMonthConclude: '40', onDayConclude: '2' }]),
  )
})

test('the sheet that was begun before midnight is submitted for its own day, and not lost on the way out', async () => {
  const { user, page, tap, field, sent } = await start()
  await page.findByText('提交')
  await user.type(field('当日达成（元）'), '5')
  // The day of the sheet stays the 5th while the time comes from the new clock: 00:10 on the 6th
  // is sent as "2026-03-05 00:10" plus seconds. As the 5th is no longer today, the message has
  // that day as its title.
  setNow('2026-03-06 00:10')
  pressBack()
  await user.click(await screen.findByText('取消'))
  await tap('提交')
  await screen.findByText('您的会议流程表提交成功！')
  await screen.findByText('2026年03月05日')
  expect(sent(submissionsPath)[0]!.subTime).toMatch(/^2026-03-05 00:1/)
})

test('a submitted sheet makes room for that of the next day, and a day that was chosen stays', async () => {
  const { user, page, tap, field, day, choose, sent } = await start()
  await page.findByText('提交')
  await user.type(field('当日达成（元）'), '5000')
  await tap('提交')
  await screen.findByText('您的会议流程表提交成功！')
  comeBackAt('2026-03-06 08:30')
  await vi.waitFor(() => expect(day().value).toBe('2026年03月06日'))
  await page.findByText('提交')
  expect(field('当日达成（元）').value).toBe('0')
  // Typing adds to what the field holds, here "0", so it is cleared first.
  await user.clear(field('当日达成（元）'))
  await user.type(field('当日达成（元）'), '80')
  await tap('提交')
  await vi.waitFor(() => expect(sent(submissionsPath)).toHaveLength(2))
  expect(sent(submissionsPath).map(({ subTime }) => subTime!.slice(0, 10))).toEqual([
    '2026-03-05',
    '2026-03-06',
  ])

  await choose('05')
  await page.findAllByText('5000')
  comeBackAt('2026-03-07 08:30')
  await choose('07')
  await page.findByText('提交')
  expect(sent(sheetsPath).slice(-2)).toMatchObject([
    { selectTime: '2026-03-05' },
    { selectTime: '2026-03-07' },
  ])
})

// `enter` compares the sheet with the server's after every change, so an emptied field counts as
// unchanged again.
test('whoever deletes what he has typed leaves without a question', async () => {
  const { user, page, field, lookAt } = await start()
  await page.findByText('提交')
  await user.type(field('当日达成（元）'), '5')
  await user.clear(field('当日达成（元）'))
  await lookAt('总结')
  await user.type(field('1.'), '回访')
  await user.clear(field('1.'))
  pressBack()
  expect(findView('sellerLog')).toBeUndefined()
})

test('a list grows by one item when the last is written, up to ten, and loses the one that is crossed out', async () => {
  const { user, page, lookAt, field } = await start()
  await page.findByText('提交')
  await lookAt('总结')
  // This tab has two lists, today's summary and tomorrow's plan; the first button belongs to the
  // summary.
  const add = () => user.click(page.getAllByLabelText('添加')[0]!)
  await add()
  await screen.findByText('请您先输入第1项，不够用再添加哦！')
  // The tenth `add` finds the list full and brings up the message. Items are typed with a space
  // and expected back without it.
  for (let item = 1; item <= 10; item++) {
    await user.type(field(`${item}.`), `第${item} 项`)
    await add()
  }
  await screen.findByText('最多添加10条内容！')
  await user.click(page.getByLabelText('删除第2项'))
  // The items after the deleted one move up: the third becomes number 2 and the tenth number 9.
  expect([field('1.').value, field('2.').value, field('9.').value]).toEqual(['第1项', '第3项', '第10项'])
  expect(page.queryByText('10.')).toBeNull()
})
