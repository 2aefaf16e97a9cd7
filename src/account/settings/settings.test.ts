/*
 * Runs the settings screen inside a started test app with a simulated server, and checks what the
 * user sees, what the phone stores and what the server holds afterwards. Most tests sign in, open
 * the screen, tap and answer the question that appears. Screens, toasts and stored values change
 * asynchronously, so the checks wait for them. Flags in `isShown` and values in `store` are set
 * before the screen opens, since they decide which rows it has.
 */
import { expect, test, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { isThroughAllinpay } from '@/core/money/online-payment'
import { settings } from '@/core/app/settings'
import { savedAccounts } from '@/core/user/sign-in'
import { currentUser, type User } from '@/core/user'
import { badgeCount, setBadgeCount } from '@/platform/badge'
import { questions, toasts } from '@/platform/dialogs'
import { saveFile } from '@/platform/files'
import { store } from '@/platform/store'
import { permanentViews, findView, shownPermanentId } from '@/platform/views'
import { people } from '../../../backend/company/people'
import { inView, screen, startTestApp } from '../../../test/app'
import { launchAs, openViewIds } from '../../../test/launched'
import { signInAs } from '../../../test/sign-in'
import { measureCache } from './cache'
// Imported in advance: the first import takes longer than a test waits.
import './shezhi.vue'

/**
 * Requires that exactly one question is open, so an unexpected second one fails the test. Returns
 * the text, so that the caller can check what was asked.
 */
const answer = async (outcome: 'yes' | 'no') => {
  await vi.waitFor(() => expect(questions).toHaveLength(1))
  const { text } = questions[0]!
  questions[0]!.answer(outcome)
  return text
}

test('after a sign-out the next user finds nothing of the former one, and may look around', async () => {
  const { tap, user, world } = await launchAs('seller')
  await tap(screen, '我的')
  const centre = await inView('center.html')
  await centre.findByText('林晓')
  await tap(centre, '设置')
  const form = await inView('shezhi')
  // These records give the search through `localStorage` below something to find. Without them it
  // would pass even if the sign-out left such data behind.
  for (const key of ['customerInfo', 'configArtInfo', 'mobile', 'cooperateSignInfo'] as const)
    store.set(key, {})

  await tap(form, '退出登录')
  // Refusing must leave the session as it was; only the second attempt signs out.
  expect(await answer('no')).toBe('确认退出登录？')
  expect(currentUser()?.name).toBe('林晓')
  await tap(form, '退出登录')
  await answer('yes')
  const logins = await inView('identify')
  expect(toasts[0]?.text).toBe('退出成功')
  // `signOut` leaves the settings open until `identify` closes them, so the list of open screens
  // is right only after a moment.
  await vi.waitFor(() => expect([openViewIds(), shownPermanentId.value]).toEqual([['identify'], 'index']))
  expect(permanentViews.map(({ id }) => id)).toEqual(['index'])
  // The next lines read `localStorage` directly, so pending writes must be finished first.
  await store.written()
  // The saved accounts outlive a sign-out on purpose, as the last check on them shows, so the two
  // keys about logins are left out of the search.
  const left = Object.entries(localStorage).filter(([key]) => !/locationLoginList|overDateLogin/.test(key))
  expect(JSON.stringify(left)).not.toMatch(/林晓|1390000|userInfo|customerInfo|ArtInfo|mobile|SignInfo/)
  expect(savedAccounts()).toHaveLength(1)

  // The number on the app's icon still grows with messages for the member who has signed out.
  await setBadgeCount(3)
  await user.click(await logins.findByRole('button', { name: '关闭' }))
  await vi.waitFor(() => expect(currentUser()?.name).toBe('游客'))
  await vi.waitFor(async () => expect(await badgeCount()).toBe(0))
  await tap(screen, '我的')
  await (await inView('center.html')).findByText('登录 / 注册')
  // Once signed out, the app must not send requests that carry an empty user id.
  expect(world.log.filter(({ fields }) => fields.userId === '')).toEqual([])
})

// Each row holds the account, a part of the question, the reply of the server and whether the
// deletion counts as confirmed. With `{}` the simulated server answers as usual.
test.each<[string, string, { status?: number; body?: object }, boolean]>([
  ['member', '确认注销账号？', {}, true],
  ['member', '确认注销账号？', { status: 500 }, false],
  ['member', '确认注销账号？', { body: { code: -1, message: '系统繁忙' } }, false],
  ['worker', '所属客户经理/老板', {}, true],
  ['seller', '运营人员', {}, true],
])('%s deletes the account after "%s", and the server says %o', async (name, question, how, isDone) => {
  const { tap, open, world } = await launchAs(name)
  const path = '/app/customer/unbinding/weChat'
  // Only a member's deletion sends a request. For staff, `askToUnbindAndSignOut` signs out before
  // it gets to `unbindWeChat`.
  if (name === 'member' && !isDone) world.answer(path, how)
  await tap(await open({ view: 'page/personal/shezhi' }), '注销账号')
  expect(await answer('yes')).toContain(question)
  await inView('identify')
  // The user is signed out even if the server failed; only the message differs.
  expect(currentUser()).toBeUndefined()
  if (isDone) expect(toasts[0]?.text).toBe('注销成功')
  else expect(await answer('yes')).toContain('微信可能仍与该账号绑定')
  const member = people(world).find(({ user }) => user.userId === 600)
  // The WeChat id may disappear in one case only: a member asked and the server agreed. Deletions
  // by staff must not touch it.
  expect(member?.openId === '').toBe(name === 'member' && isDone)
})

test('recommendations are switched off only by who confirms it', async () => {
  const { open, user } = await startTestApp()
  await signInAs('member')
  const form = await open({ view: 'page/personal/shezhi' })
  const button = await form.findByRole('switch', { name: '个性化推荐' })
  // The stored key has the opposite sense of the switch: its presence means that recommendations
  // are off.
  const isOff = () => store.get('disShowNoticeInfoForYou') !== undefined
  for (const [outcome, off] of [
    ['no', false],
    ['yes', true],
  ] as const) {
    await user.click(button)
    await answer(outcome)
    await vi.waitFor(() =>
      expect([isOff(), button.getAttribute('aria-checked')]).toEqual([off, String(!off)]),
    )
  }
  // Switching on again asks nothing, so there is no answer to give here.
  await user.click(button)
  expect(isOff()).toBe(false)
})

test('switched on: staff allow themselves to sign in with a finger, and take that back', async () => {
  isShown.fingerprint = true
  const { open, user } = await startTestApp()
  await signInAs('seller')
  const form = await open({ view: 'page/personal/shezhi' })
  const button = await form.findByRole('switch', { name: '指纹登录' })
  for (const isOn of [true, false]) {
    await user.click(button)
    await vi.waitFor(() => expect(button.getAttribute('aria-checked')).toBe(String(isOn)))
    expect(store.get('fingerprint') !== undefined).toBe(isOn)
  }
  // A member has no password that the phone could store.
  await signInAs('member')
  // The form has stayed open while the user changed, so the switch must vanish without the screen
  // being opened again.
  await vi.waitFor(() => expect(form.queryByRole('switch', { name: '指纹登录' })).toBeNull())
})

test('the cache is measured and cleared, with the saved accounts and the price list chosen', async () => {
  const { open, user } = await startTestApp()
  await signInAs('finance')
  store.set('changeInfo', { store: { storeId: 71, storeName: '郑东店' } })
  // The limit is checked on both sides: 1024 Kb isn't more than 1024 and stays in Kb, while 1025 /
  // 1024 = 1.0009… becomes "1.00M" and 1537 / 1024 = 1.5009… becomes "1.50M".
  for (const [size, text] of [
    [1024, '1024Kb'],
    [1025, '1.00M'],
    [1537, '1.50M'],
  ] as const) {
    // The same path is written each time, so the sizes don't add up. The last file remains for the
    // screen to show and clear.
    await saveFile('_doc/downloads/bill', new Blob(['x'.repeat(size * 1024)]))
    expect(await measureCache()).toBe(text)
  }
  const form = await open({ view: 'page/personal/shezhi' })
  await user.click(await form.findByText('1.50M'))
  await form.findByText('0Kb')
  expect(toasts[0]?.text).toBe('缓存清理完成')
  // `clearCache` doesn't remove `changeInfo` itself; the store chosen there is given up through
  // `choosePriceList`.
  expect([savedAccounts(), store.record('changeInfo')]).toEqual([[], undefined])
  expect(store.get('isUpdateDataGoodsInfo')).toBe('1')
})

test.each([
  ['driver', false],
  ['artcentre', false],
  ['member', true],
  ['worker', true],
])('%s manages addresses: %s', async (name, isThere) => {
  const { open } = await startTestApp()
  await signInAs(name)
  const form = await open({ view: 'page/personal/shezhi' })
  // `queryByText` doesn't wait. A row that all these users have shows that the list is there,
  // before a missing row can prove anything.
  await form.findByText('个人资料')
  expect(form.queryByText('地址管理') !== null).toBe(isThere)
})

test('on a test server the version says so, and payments can take the direct way', async () => {
  const { open, user } = await startTestApp()
  store.set('SURL', settings.testServerUrl)
  await signInAs('seller')
  const form = await open({ view: 'page/personal/shezhi' })
  await form.findByText(/版本 [\d.]+ beta/)
  expect(isThroughAllinpay()).toBe(true)
  await user.click(form.getByText('直连'))
  expect([isThroughAllinpay(), store.get('isPayMethodWithTL')]).toEqual([false, 'YS'])

  // The open form must follow the stored server address at once, and lose both the mark and the
  // choice of payment.
  store.remove('SURL')
  await vi.waitFor(() => expect(form.queryByText(/beta|直连/)).toBeNull())
})

/**
 * The order is that of the record in `artPaintNotes`, where the `false` entries drop out.
 * `toSpliced` below returns a copy, so the rows can share this list.
 */
const artNotes = ['Morvane艺术漆', 'Westvale下单', '主题墙绘', '原浆', '效果单全屋']
test.each<[string, Partial<User>, string[]]>([
  ['退换货注意事项', {}, ['一、退换货']],
  ['服务单下单流程及协议', {}, artNotes],
  ['服务单下单流程及协议', { storeId: 13643 }, artNotes.toSpliced(1, 0, '公装艺术漆')],
  ['服务单下单流程及协议', { storeId: 11289 }, ['效果单全屋']],
])('%s of %o', async (title, fields, headings) => {
  const { open, user } = await startTestApp()
  await signInAs('seller', fields)
  await user.click(await (await open({ view: 'page/personal/qdrDelegate' })).findByText(title))
  const form = await inView('qdrTips')
  const shown = (await form.findAllByRole('heading', { level: 3 })).map(({ textContent }) => textContent)
  // Only the beginning of each heading is compared, but their number and order must match exactly.
  expect(shown).toEqual(headings.map(heading => expect.stringMatching(`^${heading}`)))
})

test('switched on: each branch company has a points policy of its own', async () => {
  isShown.pointsPolicy = true
  const { open, user } = await startTestApp()
  await signInAs('member')
  await user.click(await (await open({ view: 'page/personal/qdrDelegate' })).findByText('会员积分政策'))
  const apiUrl = `${settings.pointsPolicyUrl}?number=ASC001`
  expect(findView('qdrWeb')?.extras).toEqual({ apiUrl, title: 'Quendry会员积分政策' })
})
