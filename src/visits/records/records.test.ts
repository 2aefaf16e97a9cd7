/*
 * Drives the started test app as a user would and compares the list of visits and clock-ins, and
 * the page behind one entry, with what a simulated server holds. Most tests go through `open`,
 * which ends with the list on the screen, or `openHistory`, which stops just before the page
 * opens. They read requests back with `sent` and replace answers with `world.answer`, which has to
 * happen before the step that sends the request. The helpers from `./history` are also called
 * directly, where only their cases matter.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { visits } from '../../../backend/visits/visits'
import { inView, pressBack, screen, scrollUntil, startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { signInAs } from '../../../test/sign-in'
import { formatMoment } from '@/core/texts/dates'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { canCorrectVisit, visitPhotoUrl } from './history'

// A time set with `setNow` would otherwise still hold in the tests that follow, which compare
// requests with the current day.
afterEach(() => void vi.useRealTimers())

const paths = { work: '/app/employee/query/signin', visit: '/app/user/query/member/visit' }
/**
 * A function, so the day is read when a test compares it and not when the module loads.
 */
const today = () => formatMoment()

/**
 * `opener` names the screen from which the list is opened. The list takes its title, its kind of
 * records and its first filter from it, so the same view behaves differently in each test.
 */
async function open(account: string, opener: string, extrasobj: object = {}) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view: 'page/guide/visitMyCustomerList', extrasobj }, opener)
  const tap = async (text: string, view = list) => app.user.click(await view.findByText(text))
  return { ...app, list, tap }
}

/**
 * Returns `show` instead of opening the page, so a test can still replace the answer to the
 * request that the page sends on opening. `user` changes fields of the signed-in seller, such as
 * the type of the store.
 */
async function openHistory(cusInfo: object, user: object = {}) {
  const app = await startTestApp()
  await signInAs('seller', user)
  const extrasobj = { type: 'visit', cusInfo }
  const show = () => app.open({ view: 'page/guide/visitMyCustomerDetails', extrasobj })
  return { ...app, show }
}

const customer = { memberId: 4009, memberType: 'HY', memberName: '赵敏', memberPhone: '13800004009' }

// Each row gives the opener, the account, the expected title, the key in `paths` and the filter
// expected in the first request. The filter is a function because it may contain the current day.
test.each([
  ['center.html', 'seller', '客户拜访记录', 'visit', () => ({ createTime: today() })],
  ['visitMyCustomer', 'seller', '我的打卡记录', 'work', () => ({ signinTime: today() })],
  ['intentionCusVisit', 'seller', '外部客户拜访记录', 'visit', () => ({ createTime: '' })],
  [
    'intentionCusVisit',
    'operations',
    '外部客户拜访记录',
    'visit',
    () => ({ createTime: '', structureCode: 'ASC001' }),
  ],
] as const)('opened from %s, %s finds %s', async (opener, account, title, kind, fields) => {
  const { list, sent } = await open(account, opener)
  await list.findByText(title)
  await vi.waitFor(() => expect(sent(paths[kind])).toHaveLength(1))
  // These two depend on the account, so they are taken out and checked separately. `toEqual` then
  // compares all the rest, and a further filter with a value would fail the test.
  const { userId, identityType, ...asked } = sent(paths[kind])[0]!
  expect([userId, identityType]).not.toContain('')
  expect(asked).toEqual({ page: '1', size: '10', ...fields() })
  // The list of clock-ins has a tab for each kind of record. Lists of visits alone have no tabs,
  // and `queryAllByRole` gives an empty array for them instead of throwing.
  expect(list.queryAllByRole('tab')).toHaveLength(kind === 'work' ? 2 : 0)
})

test('a list that began without a branch goes on without one', async () => {
  const { world, open: show, sent } = await startTestApp()
  await signInAs('operations')
  world.answer('/app/employee/getJurisdictionList', { status: 500 })
  const row = { id: 1, memberName: '邹老板' }
  // One row out of a total of 2 leaves the list unfinished, so scrolling has to ask for page 2.
  world.answer(paths.visit, { body: { code: 0, content: { list: [row], total: 2 } } })
  const list = await show({ view: 'page/guide/visitMyCustomerList' }, 'intentionCusVisit')
  await list.findByText('邹老板')
  await scrollUntil(() => expect(sent(paths.visit)).toHaveLength(2))
  expect(sent(paths.visit)[1]).toMatchObject({ page: '2' })
  // `toMatchObject` ignores additional fields, so the absence of the branch needs its own check.
  expect(sent(paths.visit)[1]).not.toHaveProperty('structureCode')
})

test('clock-ins stand under their days, and one opens without a request', async () => {
  const { list, tap, sent, user } = await open('seller', 'visitMyCustomer')
  // The list starts with the filter for today, on which the seller has no clock-ins. Clearing the
  // filter loads those of all days.
  await list.findByText('您还没有打卡记录哦！')
  await user.click(list.getByRole('button', { name: '清除' }))
  await list.findAllByText('下班')
  // The closing text appears once there is nothing more to load. Counting earlier would miss the
  // days on later pages.
  await scrollUntil(() => list.getByText('我是有底线的...'))
  expect(list.getAllByText('上班')).toHaveLength(13)
  expect(list.getAllByRole('heading', { level: 2 })).toHaveLength(13)

  // Counted before the tap, so the comparison at the end covers only what opening the entry sends.
  // The page gets the whole clock-in through its extras.
  const before = sent(paths.work).length
  await tap('外勤打卡')
  const detail = await inView('visitMyCustomerDetails')
  await detail.findByText('打卡详情')
  for (const text of ['范围外打卡', '四川省成都市锦江区东大街12号', '陪同客户选材料']) detail.getByText(text)
  expect(sent(paths.work)).toHaveLength(before)
})

test('a customer who was not visited can be called; his list does not tell what became of other visits', async () => {
  const { list, tap, sent } = await open('seller', 'customerHomeInfo', { cusInfo: customer })
  // Set only after the list has opened with clock-ins, so that the entry for visits meets nothing
  // but the request of the tab opened next.
  store.set('unanswered', ['visit,100,', 'attendance,100,'])
  await tap('拜访打卡')
  await list.findByText('现在就拜访一下【赵敏 13800004009】吧！')
  // Arrays must agree in length here too, so this also shows that the tab sends just one request,
  // limited to the customer.
  expect(sent(paths.visit)).toMatchObject([{ cusId: '4009', cusType: 'HY' }])
  expect(store.list('unanswered')).toContain('visit,100,')
})

test('what a visit brought in can be corrected while it is new', async () => {
  const { list, tap, user, world } = await open('seller', 'center')
  await user.click(await list.findByRole('button', { name: '清除' }))
  await tap('王女士')
  const page = await inView('visitMyCustomerDetails')
  // Looks the label up anew on each call, because the page can render again after a correction.
  // The value is the element right after its label.
  const valueOf = async (label: string) => (await page.findByText(label)).nextElementSibling!.textContent
  expect(await valueOf('累计业主信息收集数')).toBe('2')
  // A colleague corrects the number of referrals.
  visits(world).find(({ target }) => target.memberName === '王女士')!.attribute6 = '7'
  await tap('更新信息', page)
  const [field] = await (await inView('qdrCustomInputAlertView')).findAllByPlaceholderText('输入数量')
  await user.clear(field!)
  await user.type(field!, '5')
  // Holds back the answer with the history until `answer()` is called. This keeps the page in the
  // state between a saved correction and the new count.
  const answer = world.answer(`${paths.visit}/detailsr`, { delay: Infinity })
  await user.click(screen.getByText('确认'))
  // The dialog closes before the page shows the new count, so the user can correct the visit again.
  await vi.waitFor(() => expect(findView('qdrCustomInputAlertView')).toBeUndefined())
  await tap('更新信息', page)
  await inView('qdrCustomInputAlertView')
  // The second dialog only has to open. Going back closes it without another correction, and then
  // the held answer may arrive.
  pressBack()
  answer()
  await vi.waitFor(async () => expect(await valueOf('累计业主信息收集数')).toBe('5'))
  // The 7 was set after the page had loaded. It shows that the page reads the visit from the
  // server again, and that correcting one count doesn't write old values over the others.
  expect(await valueOf('转介绍信息收集数')).toBe('7')

  await tap('王女士', page)
  await vi.waitFor(() => expect(findView('customerHomeInfo')?.extras).toEqual({ cusid: 4001, cusType: '6' }))
})

// Seconds are cut off before the 4 hours are measured. At 11:59:30, 08:00:40 counts as 08:00,
// which is 3:59:30 ago and still correctable. 07:59:59 counts as 07:59, which is 4:00:30 ago and
// too old, although the exact difference is below 4 hours. A missing source counts like `APP`,
// while `PC` is refused at any age, and without a time nothing can be corrected.
test.each([
  ['2026-03-05 08:01:59', 'APP', true],
  ['2026-03-05 08:00:40', undefined, true],
  ['2026-03-05 07:59:59', 'APP', false],
  ['2026-03-05 11:00:00', 'PC', false],
  [undefined, 'APP', false],
])('just before noon a visit noted at %s in %s can be corrected: %s', (createTime, source, expected) => {
  setNow('2026-03-05 11:59:30')
  expect(canCorrectVisit({ createTime, source })).toBe(expected)
})

test('sellers of other stores read of visits what was said, not what they brought in', async () => {
  const { show, world } = await openHistory({ memberId: 4001, memberType: 'HY' }, { storeType: 'JM' })
  const page = await show()
  await page.findByText('看了外墙漆')
  expect(page.queryByText(/更新|业主信息/)).toBeNull()
  // The record does contain a result, so its absence above is the choice of the page and not a
  // lack of data.
  expect(visits(world).find(({ remarks }) => remarks === '看了外墙漆')!.attribute4).toBe('2')
})

test('who is no customer yet has no page', async () => {
  const { show, user } = await openHistory({ memberName: '罗先生', memberPhone: '13600008888' })
  const page = await show()
  await user.click(await page.findByText('13600008888'))
  await screen.findByText(/^【罗先生】还未在APP注册会员信息/)
})

// The server can say in three ways that there is no history: by refusing, by sending no content,
// or by sending content full of nulls. For a prospect, each must lead to an empty page without
// showing the server's message.
test.each([
  { code: -1 },
  { code: 0 },
  { code: 0, content: { memberId: null, memberName: null, memberType: null, detailsrDOList: null } },
])('a prospect whom nobody has visited is no failure: %j', async answer => {
  const { show, user, world } = await openHistory({ memberId: 9202, memberType: 'YX' })
  world.answer(`${paths.visit}/detailsr`, { body: { ...answer, message: '没有记录' } })
  const page = await show()
  await page.findByText('没有拜访信息哦！')
  await page.findByText('公司对客户有意向')
  expect(screen.queryByText('没有记录')).toBeNull()
  await user.click(page.getByText('龙姐'))
  // The id still comes from the extras, so the nulls in the third answer must not replace what the
  // page already knew.
  await vi.waitFor(() => expect(findView('intentionCustomerDetail')?.extras).toEqual({ tempId: 9202 }))
})

test('without a history the number of visits stays that of the list', async () => {
  const { show, world } = await openHistory({ ...customer, totalVisitNumber: 3 })
  // Without content, the person's own fields are kept. The count stays 3 instead of becoming 0,
  // the number of visits loaded. Unlike for a prospect, the message is shown.
  world.answer(`${paths.visit}/detailsr`, { body: { code: 0, message: '没有记录' } })
  const page = await show()
  await screen.findByText('没有记录')
  expect(page.getByText('累计拜访次数').nextElementSibling!.textContent).toBe('3')
})

// A text without any `http` is returned unchanged. Otherwise the first part containing it wins, so
// `1.jpg` is skipped in the last row.
test.each([
  ['', ''],
  ['visit/1.jpg', 'visit/1.jpg'],
  ['1.jpg,https://a/2.jpg,https://a/3.jpg', 'https://a/2.jpg'],
])('of the pictures "%s" the first that can be loaded is shown', (visitImgUrl, shown) => {
  expect(visitPhotoUrl({ id: 1, visitImgUrl })).toBe(shown)
})
