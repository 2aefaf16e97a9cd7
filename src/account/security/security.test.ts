/*
 * Tests everything that changes how a user signs in: switching accounts, new passwords, a new
 * phone number and binding WeChat. The tests work through the real screens, while the backend's
 * people are altered directly to imitate requests that arrived although their answers got lost.
 * After a change, several tests read the stored credential or call `renewToken`, which proves that
 * the app can still sign in by itself later. The helpers wait for toasts, questions and the list
 * of open views, since these appear with a delay.
 */
import { expect, test, vi } from 'vitest'
import { storedLoginKind, readCredential, saveCredential } from '@/core/user/credential'
import { getToken, post } from '@/core/server/request'
import { renewToken, toBase64 } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { questions, toasts } from '@/platform/dialogs'
import { badgeCount, setBadgeCount } from '@/platform/badge'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'
import { people } from '../../../backend/company/people'
import { moveLoginCodes } from '../../../backend/login/sign-in'
import { inView, screen, startTestApp } from '../../../test/app'
import { launchAs, openViewIds } from '../../../test/launched'
import { lastCode, signInAs } from '../../../test/sign-in'
// Imported in advance: the first import takes longer than a test waits.
import './changeAccount.vue'

type App = Awaited<ReturnType<typeof launchAs>>

/**
 * Looks only at the first toast in the list and leaves it there.
 */
const expectToast = (text: string) => vi.waitFor(() => expect(toasts[0]?.text).toBe(text))
/**
 * Compares the whole list of open views in order, with the top one last. Without ids, it waits
 * until the list is empty.
 */
const expectOpen = (...ids: string[]) => vi.waitFor(() => expect(openViewIds()).toEqual(ids))

/**
 * Waits for the question before agreeing to it, so a test also fails if the app acts without
 * asking.
 */
async function answer(text: string | RegExp) {
  await vi.waitFor(() => expect(questions[0]?.text).toMatch(text))
  questions[0]!.answer('yes')
}

/** Logs in on the login screen. With `isKnown`, the account is already filled in, because it has signed in before. */
async function logIn({ press, write, user }: App, account: string, password: string, isKnown = false) {
  const form = await inView('login')
  // Waits until the form has filled in the account. Typing it as well could add the text a second
  // time.
  if (isKnown) await form.findByDisplayValue(account)
  else await write(form, '请输入用户名', account)
  await write(form, '请输入密码', password)
  await user.click(await form.findByRole('checkbox', { name: /用户注册协议/ }))
  await press(form, '登录')
}

/**
 * The repetition is optional, because `edit_password` is submitted with two fields and
 * `fix_password` with three.
 */
async function changePassword({ press, write }: App, id: string, [former, next, repeated]: string[]) {
  const form = await inView(id)
  await write(form, '请输入原密码', former!)
  await write(form, '请输入新密码', next!)
  if (repeated) await write(form, '请再次输入新密码', repeated)
  await press(form, '提交')
}

async function switchTo({ tap, open }: App, name: string) {
  await tap(await open({ view: 'page/personal/shezhi' }), '切换账号')
  await tap(await inView('changeAccount'), name)
}

// The first failure is one of the network, the second a refusal by the server. Neither may touch
// the present login.
test.each([
  ['without a network', { status: 503 }, '网络链接失败:503'],
  ['with a password that no longer counts', { body: { code: -1, message: '密码错误' } }, '密码错误'],
])('%s the user who switches accounts stays who he is, and reads why', async (_, how, text) => {
  const { open, user, world } = await startTestApp()
  // Signing in as head first leaves a saved account to switch to. The seller is the one signed in
  // now.
  await signInAs('head')
  await signInAs('seller')
  store.set('customerInfo', { cusId: 600 })
  // Collects all that a switch would replace, so that one comparison before and after shows
  // whether anything was lost.
  const login = () => [getToken(), currentUser()?.name, store.record('customerInfo'), storedLoginKind()]
  const former = login()
  const form = await open({ view: 'page/personal/changeAccount', extrasobj: { titleName: '切换账号' } })
  world.answer('/app/employee/login', how)
  await user.click(await form.findByText('陈店长'))
  await expectToast(text)
  expect(login()).toEqual(former)
  await expectOpen('changeAccount')
})

// The code can't tell success from failure: the first and the last row both carry -1. Only the
// message of the first row signs the user out and leads to `identify`; with the other two the user
// stays in `accountSafe`.
test.each([
  [{ code: -1, message: '解除微信绑定成功，请重新登录' }, 'identify'],
  [{ code: 0, message: '处理中' }, 'accountSafe'],
  [{ code: -1, message: '' }, 'accountSafe'],
])('only the words %o tell that WeChat was unbound', async (body, id) => {
  const { open, user, world } = await startTestApp()
  await signInAs('member')
  const form = await open({ view: 'page/personal/accountSafe' })
  expect(form.queryByText('修改密码')).toBeNull()
  world.answer('/app/customer/unbinding/weChat', { body })
  await user.click(await form.findByText('解绑微信'))
  await answer('确认解绑吗？')
  // An empty message is replaced by a text of the app's own.
  await expectToast(body.message || '解绑微信失败，请重试！')
  await expectOpen(id)
  expect(currentUser() === undefined).toBe(id === 'identify')
})

// The rows also fix the order of the checks. With the former password empty throughout,
// `fix_password` complains first about a differing repetition, then about a simple password, then
// about a missing repetition, and only asks for the former password once the new one is fine.
test.each([
  ['fix_password', ['', '123456', '1'], '两次输入的密码不一致，请确认!'],
  ['fix_password', ['', '123456', '123456'], '密码过于简单，请重新输入！'],
  ['fix_password', ['', 'fresh-1'], '请确认新密码'],
  ['fix_password', ['', 'fresh-1', 'fresh-1'], '请输入原密码'],
  ['edit_password', ['demo1234', ''], '请输入6位及以上的密码！'],
  ['edit_password', ['wrong', 'fresh-1'], '原密码错误，请重新输入！'],
])('%s with %o: %s', async (screenName, passwords, text) => {
  const { open, user } = await startTestApp()
  await signInAs('seller')
  const form = await open({ view: `page/personal/${screenName}` })
  const fields = ['请输入原密码', '请输入新密码', '请再次输入新密码']
  // An empty string means that the field is left alone. The index still moves on, so the next
  // password goes into its own field.
  for (const [index, password] of passwords.entries())
    if (password) await user.type(await form.findByPlaceholderText(fields[index]!), password)
  await user.click(await form.findByRole('button', { name: '提交' }))
  await expectToast(text)
  expect(findView(screenName)).toBeTruthy()
})

// The flags say whether the backend took the new password, and whether the login that could prove
// this fails too.
test.each([
  ['the server has it', true, false],
  ['the server has it, and answers nothing else either', true, true],
  ['the server never got it', false, false],
])('a new password without an answer counts in the end: %s', async (_, isChanged, isCutOff) => {
  const app = await launchAs('seller')
  const form = await app.open({ view: 'page/personal/edit_password' })
  // Sets the password as the lost request would have done. The planted 502 then hides this from
  // the app.
  if (isChanged) people(app.world).find(({ account }) => account === 'seller')!.password = 'fresh-1'
  app.world.answer('/app/employee/password/edit', { status: 502 })
  // The app tries the new password with a login to learn what happened. If that fails as well, it
  // can't know and has to ask the user.
  if (isCutOff) app.world.answer('/app/employee/login', { status: 502 })
  await changePassword(app, 'edit_password', ['demo1234', 'fresh-1'])
  // When the change is confirmed by a login, no question appears. Otherwise the user submits
  // again, and that must succeed even if the server already has the new password and the former
  // one no longer fits.
  if (isCutOff || !isChanged) {
    await answer('没有收到服务器的确认')
    await app.press(form, '提交')
  }
  await expectToast('修改成功')
  await expectOpen()
  // Renewing works only if the stored password is the one that the server now has.
  expect(await renewToken()).toBe(true)
  expect((await readCredential())?.fields).toEqual({ name: 'seller', password: toBase64('fresh-1') })
})

test('who signs in with an old password gets to the new one or back to the logins, and nowhere else', async () => {
  const app = await launchAs('visitor')
  await app.tap(await app.open({ view: 'identify' }), '员工登录')
  await logIn(app, 'expired', 'demo1234')
  await answer('6个月')
  // The login screen stays beneath the change of password, so going back leads there and not into
  // the app.
  await expectOpen('login', 'fix_password')
  await inView('fix_password')
  goBack()
  await inView('login')
  goBack()
  await expectOpen('identify')

  await app.tap(await inView('identify'), '员工登录')
  // The account has been used in the first attempt, so the form already shows it.
  await logIn(app, 'expired', 'demo1234', true)
  await answer('6个月')
  await changePassword(app, 'fix_password', ['demo1234', 'fresh-1', 'fresh-1'])
  await expectToast('修改成功')
  // A changed password doesn't sign the user in. He returns to the login screen and enters the new
  // one himself.
  await expectOpen('login')
  await logIn(app, 'expired', 'fresh-1', true)
  await expectToast('登录成功!')
  await expectOpen()
  expect([currentUser()?.name, currentUser()?.info]).toEqual(['韩久', undefined])
})

test('the user switches to a saved account and back, also after a change of password', async () => {
  // The last account in the list is the one signed in, here the seller.
  const app = await launchAs(['head', 'seller'])
  const { open, tap } = app
  store.set('customerInfo', { cusId: 600 })
  await tap(await open({ view: 'page/personal/accountSafe' }), '修改密码')
  await changePassword(app, 'edit_password', ['demo1234', 'fresh-1'])
  await expectOpen('accountSafe')
  // The saved account must take over the new password, or the switch back to it in the loop below
  // would fail.
  expect((await readCredential())?.fields).toEqual({ name: 'seller', password: toBase64('fresh-1') })
  expect(await renewToken()).toBe(true)

  // The first round goes to the other account, the second back to the one whose password was
  // changed.
  for (const name of ['陈店长', '林晓']) {
    // Each round plants a badge and a signature again, so both switches have to clear what
    // belonged to the former user.
    await setBadgeCount(3)
    store.set('cooperateSignInfo', { signURL: 'https://example.com/1.jpg' })
    await switchTo(app, name)
    await vi.waitFor(() => expect(currentUser()?.name).toBe(name))
    await vi.waitFor(async () => expect(await badgeCount()).toBe(0))
    await expectOpen()
    expect([store.record('customerInfo'), store.record('cooperateSignInfo')]).toEqual([undefined, undefined])
  }
})

// With one account the old password is noticed at the start, with two only when the user switches
// to it.
test.each([
  ['starts the app', ['expired']],
  ['switches to the account', ['expired', 'seller']],
])('who %s with an old password comes back only to the logins', async (_, accounts) => {
  const app = await launchAs(accounts)
  if (accounts.length > 1) await switchTo(app, '韩久')
  await answer('6个月')
  await expectOpen('fix_password')
  await inView('fix_password')
  goBack()
  // The user never opened this login screen. It has to be put beneath the change of password, so
  // that going back doesn't end in the app.
  await expectOpen('login')
  // The login screen repeats why the password must be changed.
  await (await inView('login')).findByText(/6个月/)
  goBack()
  await expectOpen('identify')
})

test('an account is forgotten where accounts are managed', async () => {
  const { open, tap, press } = await launchAs(['head', 'seller'])
  const form = await open({ view: 'page/personal/changeAccount', extrasobj: { titleName: '切换账号' } })
  await tap(form, '管理')
  await press(form, '删除head')
  await vi.waitFor(() => expect(form.queryByText('陈店长')).toBeNull())
  // Going back ends only the managing: the list stays open, without its delete buttons.
  goBack()
  await form.findByText('关闭')
  expect(form.queryByRole('button', { name: '删除seller' })).toBeNull()
})

test('staff bind a WeChat identity, sign in with it, unbind it, and bind it again to sign in', async () => {
  const app = await launchAs('head')
  const { open, tap, press, write, sent } = app
  // Taken once and read again later, so it must be the backend's own record: its `openId` shows
  // the binding and, near the end, the unbinding.
  const head = people(app.world).find(({ account }) => account === 'head')!
  // The countdown shows that a code has been requested. Reading the last code before that could
  // give an older one or none.
  const bind = async (button: string) => {
    const form = await inView('accountWeixin')
    await tap(form, '获取验证码')
    await form.findByText('倒计时60s')
    await write(form, '请输入验证码', await lastCode())
    await press(form, button)
  }
  const safety = await open({ view: 'page/personal/accountSafe' })
  await tap(safety, '绑定微信')
  // A refused authorisation ends with a toast and leaves the button in place for a second attempt.
  await tap(screen, '拒绝授权')
  await expectToast('登录认证失败：用户取消')
  await tap(safety, '绑定微信')
  await tap(screen, '未绑定的微信')
  const phone = await (await inView('accountWeixin')).findByPlaceholderText<HTMLInputElement>('请输入手机号')
  // Someone already signed in can bind only the number of his own account, so the field is filled
  // in and locked.
  expect([phone.value, phone.readOnly]).toEqual(['13900000104', true])
  const token = getToken()
  await bind('绑定')
  await safety.findByText('解绑微信')
  // The `userId` tells the server to bind the signed-in account. The later login through WeChat
  // must leave it out, since nobody is signed in by then.
  expect(sent('/app/employee/quick/login').at(-1)).toMatchObject({ userId: '104', phone: '13900000104' })
  // Binding alone changes neither the token nor the kind of login. Only signing in through WeChat,
  // as below, stores `staffWeChat`.
  expect([getToken(), storedLoginKind(), currentUser()?.openId]).toEqual([token, 'staffAccount', head.openId])

  await tap(await open({ view: 'page/personal/changeAccount' }), '微信登录（员工）')
  await tap(screen, '未绑定的微信')
  await vi.waitFor(() => expect(storedLoginKind()).toBe('staffWeChat'))

  await tap(await open({ view: 'page/personal/accountSafe' }), '解绑微信')
  await answer('确认解绑吗？')
  // Unbinding signs the user out, even though he also has an account with a password.
  await expectOpen('identify')
  expect([head.openId, currentUser(), toasts[0]?.text]).toEqual(['', undefined, '解除微信绑定成功！'])

  const chooser = await inView('identify')
  await chooser.findByText('员工登录')
  expect(chooser.queryByRole('button', { name: '关闭' })).toBeNull()
  await tap(chooser, '员工登录')
  await tap(await inView('login'), '微信快捷登录')
  await tap(screen, '未绑定的微信')
  // Nobody is signed in now, so the phone number has to be typed.
  await write(await inView('accountWeixin'), '请输入手机号', '13900000104')
  await bind('绑定')
  await vi.waitFor(() => expect(currentUser()?.name).toBe('陈店长'))
  expect(sent('/app/employee/quick/login').at(-1)).not.toHaveProperty('userId')
  await expectOpen()
})

test('staff who signed in by text message stay signed in through WeChat, once that is bound', async () => {
  const { open, tap, press, write } = await launchAs('head')
  const mobile = '13900000104'
  // Replaces the stored login by one with a text message code that the backend never sent. The
  // renewal at the end can then succeed only if binding has stored a login through WeChat.
  await saveCredential({ kind: 'staffCode', fields: { phone: mobile, password: 'expired' } })
  // `as const` keeps `fromView` as the literal `accountSafe`. As a plain string it wouldn't fit
  // the extras of this screen.
  const extrasobj = { openId: 'oTest0000000000000000000nobody', mobile, fromView: 'accountSafe' } as const
  const form = await open({ view: 'page/personal/accountWeixin', extrasobj })
  await tap(form, '获取验证码')
  await form.findByText('倒计时60s')
  await write(form, '请输入验证码', await lastCode())
  await press(form, '绑定')
  await expectOpen()
  expect(await renewToken()).toBe(true)
})

test.each([
  ['a phone number is changed with the code sent to it, and the login by text message goes on', false],
  ['so it does when the answer gets lost', true],
])('%s', async (_, isLost) => {
  const { open, tap, press, write, sent, world } = await launchAs('member')
  await post('/app/sms/send/tempPassword', { mobile: '13800000006', type: 'cus-loginSMSCode' })
  const login = { mobile: '13800000006', password: await lastCode() }
  await saveCredential({ kind: 'memberCode', fields: login })
  // Proves that the login by text message works before the change, so that a failure at the end
  // can only come from the new number.
  expect(await renewToken()).toBe(true)
  const safety = await open({ view: 'page/personal/accountSafe' })
  await tap(safety, '13800000006')
  const form = await inView('editPhone')
  const submit = async (text: string) => {
    await press(form, '提交')
    await expectToast(text)
  }
  await submit('请输入正确的手机号')
  await write(form, '请输入手机号', '13800000010')
  await submit('请输入验证码')
  await tap(form, '获取验证码')
  await form.findByText('倒计时60s')
  await write(form, '请输入验证码', await lastCode())
  // The code was sent to the number ending in 10. With another number in the field it must be
  // rejected, and no change may be requested.
  await write(form, '请输入手机号', '13800000011')
  await submit('请输入正确的验证码')
  expect(sent('/app/user/setting/set/mobile')).toEqual([])
  await write(form, '请输入手机号', '13800000010')
  if (isLost) {
    // Imitates a change that reached the server: the account has the new number, and the login
    // codes move along with it. The 502 then hides the success from the app.
    people(world).find(({ user }) => user.userId === 600)!.user.mobile = '13800000010'
    moveLoginCodes(world, '13800000006', '13800000010')
    world.answer('/app/user/setting/set/mobile', { status: 502 })
  }
  await submit('修改成功')
  await safety.findByText('13800000010')
  expect(findView('editPhone')).toBeUndefined()
  expect(await renewToken()).toBe(true)
  // The stored login must carry the new number too, because later renewals sign in with it.
  expect(sent('/app/customer/tempPassword/login').at(-1)).toMatchObject({ mobile: '13800000010' })
})
