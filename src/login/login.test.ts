/*
 * Tests signing in from the user's side: by password, text message code, WeChat, saved account and
 * fingerprint, along with forgotten passwords and the switch of servers. `start` launches the app
 * and returns helpers that fill in the forms as a user would, while `world` stands for the server
 * and can be told to refuse, fail or hold back an answer. `expectSignedIn` then checks the user,
 * the open views and the stored session together. Tests of refused or abandoned logins instead
 * check that the former token and user are still in place. Settings such as `isShown` must be
 * changed before the app starts.
 */
import { waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, pressBack, screen, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { openEmptyScreen } from '../../test/opener'
import { openViewIds } from '../../test/launched'
import { lastCode, signInAs } from '../../test/sign-in'
import { storedLoginKind } from '@/core/user/credential'
import { isShown } from '@/core/app/hidden'
import { getToken } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { endSession, renewToken, savedAccounts } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { questions, toasts, waits } from '@/platform/dialogs'
import { loadStoredValues, store } from '@/platform/store'
import { closeView, goBack, viewStack } from '@/platform/views'
import { setFingerprintLogin } from './fingerprint'

type Form = Awaited<ReturnType<typeof inView>>

/**
 * Each test starts its own app. The helpers take the form as an argument because several forms can
 * be open during one test.
 */
async function start() {
  const app = await startTestApp()
  const tap = async (form: Form, name: string | RegExp, role = 'button') =>
    app.user.click(await form.findByRole(role, { name }))
  // The field is cleared first, because forms can come filled in, for example with the last
  // account.
  const write = async (form: Form, field: string, text: string) => {
    const input = await form.findByPlaceholderText(field)
    await app.user.clear(input)
    await app.user.type(input, text)
  }
  // Both kinds of login begin at the same choice: this opens `identify`, taps the button and waits
  // for the form with the given id.
  const choose = async (button: string, id: string) => {
    await tap(await app.open({ view: 'identify' }), button)
    return inView(id)
  }
  return {
    ...app,
    tap,
    write,
    staffForm: () => choose('员工登录', 'login'),
    memberForm: () => choose('顾客登录', 'loginSMSCode'),
    async logIn(account: string, password = 'demo1234') {
      const form = await choose('员工登录', 'login')
      await write(form, '请输入用户名', account)
      await write(form, '请输入密码', password)
      await tap(form, /用户注册协议/, 'checkbox')
      await tap(form, '登录')
    },
    // Without `code` the helper types the code that was really sent. It waits for the countdown
    // first, since `lastCode` could otherwise be read before the message has gone out. Tests of a
    // wrong code pass their own.
    async logInByCode(form: Form, phone: string, code?: string) {
      await write(form, '请输入手机号', phone)
      await tap(form, '获取验证码')
      await form.findByText('倒计时60s')
      await write(form, '请输入验证码', code ?? (await lastCode()))
      await tap(form, /用户注册协议/, 'checkbox')
      await tap(form, '验证码登录')
    },
  }
}

/**
 * Compares name and views in one `waitFor`, so both must be right at the same moment. `open` lists
 * the ids of the views that may remain; without any, all views must be closed.
 */
async function expectSignedIn(name: string, ...open: string[]) {
  await waitFor(() => expect([currentUser()?.name, openViewIds()]).toEqual([name, open]))
  // Pending writes must end before the stored values are read again, or the reload could miss the
  // new login. The checks after it show that the login was stored and that its token can be
  // renewed.
  await store.written()
  await loadStoredValues()
  expect(currentUser()?.name).toBe(name)
  expect(await renewToken()).toBe(true)
}

// A row may name a view after the user's name. Only the driver and the art centre have one, as
// their roles start on a work screen; the others end with no view open.
test.each([
  ['seller', '林晓'],
  ['head', '陈店长'],
  ['manager', '何经理'],
  ['foreman', '周工长'],
  ['worker', '吴师傅'],
  ['admin', '管理员'],
  ['finance', '郑会计'],
  ['franchise', '沈老板'],
  ['driver', '赵师傅', 'dispatching'],
  ['artcentre', '孙调度', 'center'],
])('%s signs in with the password and begins at the right screen', async (account, name, ...open) => {
  const { logIn } = await start()
  await logIn(account)
  await expectSignedIn(name, ...open)
})

// The first number is typed with a country code and spaces, but the server must get the bare 11
// digits. The prefix of `type` tells the two kinds of user apart: `cus` for members, `emp` for
// staff.
test('members and staff sign in with a code from a text message', async () => {
  const { memberForm, staffForm, user, logInByCode, sent } = await start()
  await logInByCode(await memberForm(), '+86 138 0000 0006')
  await expectSignedIn('李业主')
  await user.click(await (await staffForm()).findByText('验证码登录'))
  await logInByCode(await inView('loginSMSCode'), '13900000100')
  await expectSignedIn('林晓')
  expect(sent('/app/sms/send/tempPassword')).toEqual([
    { mobile: '13800000006', type: 'cus-loginSMSCode' },
    { mobile: '13900000100', type: 'emp-loginSMSCode' },
  ])
})

test.each([
  ['staffForm', '微信员工', '林晓'],
  ['memberForm', '微信会员', '李业主'],
] as const)('WeChat signs in from the %s, and agrees to the terms', async (form, person, name) => {
  // The row's first value is the name of a helper, which is taken from the app under the name
  // `open`. `as const` on the table keeps these names literal, so that the types allow this.
  const { [form]: open, tap } = await start()
  // The checkbox for the terms is not tapped here, unlike in `logIn`: the login through WeChat
  // must work without it.
  await tap(await open(), '微信快捷登录')
  await tap(screen, person)
  await expectSignedIn(name)
})

// The form closes while the choice of WeChat users is still open. The later answer must end the
// wait without any login request to the server.
test('who has left the login before WeChat answers is not signed in', async () => {
  const { staffForm, tap, sent } = await start()
  await tap(await staffForm(), '微信快捷登录')
  await screen.findByText('微信员工')
  closeView('login')
  await tap(screen, '微信员工')
  await waitFor(() => expect(waits.size).toBe(0))
  expect(sent('/app/employee/quick/login')).toEqual([])
})

// Covers a later moment than the test before: the request has already reached the server when the
// user leaves. The driver is signed in beforehand, so a late answer that still took effect would
// show as another token, user or view.
test.each(['/app/employee/login', '/app/customer/tempPassword/login'])(
  'who has left the login before %s answers is not signed in, nor led anywhere',
  async path => {
    const { logIn, logInByCode, memberForm, world, sent } = await start()
    await signInAs('driver')
    const token = getToken()
    world.log.length = 0
    // An infinite delay holds the answer back until the returned function is called, which lets
    // the test close the view in between.
    const answer = world.answer(path, { delay: Infinity })
    await (path.includes('employee') ? logIn('seller') : logInByCode(await memberForm(), '13800000006'))
    // Closing the form before the request is sent would test something else, so the test waits for
    // the request first.
    await waitFor(() => expect(sent(path).length).toBeGreaterThan(0))
    const before = openViewIds()
    closeView(before.at(-1)!)
    answer()
    await waitFor(() => expect(waits.size).toBe(0))
    // Only the closed view may be gone. `slice(0, -1)` is the list from before without its last
    // id.
    expect([getToken(), currentUser()?.name, openViewIds()]).toEqual([token, '赵师傅', before.slice(0, -1)])
  },
)

// The server's text is first shown as a question, and the same text is then handed to the screen
// for the new password. The login stays open beneath it, hence index 1 of the stack.
test('an account whose password is too old must change it first', async () => {
  const { logIn } = await start()
  await logIn('expired')
  await waitFor(() => expect(questions).toHaveLength(1))
  const info = questions[0]!.text
  questions[0]!.answer('yes')
  await waitFor(() => expect(openViewIds()).toEqual(['login', 'fix_password']))
  expect(viewStack[1]!.extras).toEqual({ info, fromVC: 'loginVC' })
  // The rejected password must not remain in the form to which the user returns.
  expect((await inView('login')).getByPlaceholderText<HTMLInputElement>('请输入密码').value).toBe('')
  // The first step back leaves the change of password, the second the login. The user is not
  // signed in, so the way ends at the choice of logins.
  goBack()
  goBack()
  await waitFor(() => expect(openViewIds()).toEqual(['identify']))
})

// A member is signed in first. Unlike the refusals in the table below, this login also ends the
// former session, so the token is empty afterwards.
test('an account that the app does not serve ends at the choice of logins, signed out', async () => {
  const { logIn } = await start()
  await signInAs('member')
  await logIn('stranger')
  await waitFor(() => expect(questions[0]?.text).toMatch('type=9不支持使用App'))
  await waitFor(() => expect(openViewIds()).toEqual(['identify']))
  expect(getToken()).toBe('')
})

// Each row holds a name, the steps that fail, the text the user must read and, where the failure
// leads on, the id of the next view.
test.each<[string, (app: Awaited<ReturnType<typeof start>>) => Promise<void>, string, ...string[]]>([
  ['a wrong password', ({ logIn }) => logIn('seller', 'wrong'), '账号或密码错误，请重新输入！'],
  [
    'a wrong code',
    async ({ logInByCode, memberForm }) => logInByCode(await memberForm(), '13800000006', '000000'),
    '验证码错误，请重新输入！',
  ],
  [
    'a closed store',
    async ({ logInByCode, memberForm }) => logInByCode(await memberForm(), '13800000007'),
    '您所属的门店已失效，请联系客服！',
    'consultTel',
  ],
  [
    "a phone number that is no member's",
    async ({ logInByCode, memberForm }) => logInByCode(await memberForm(), '13700000000'),
    '您还没有注册账号，点击“微信快捷登录”，先来注册一个吧！',
    'reg',
  ],
  [
    "a WeChat identity that is no member's",
    async ({ tap, memberForm }) => {
      await tap(await memberForm(), '微信快捷登录')
      await tap(screen, '未绑定的微信')
    },
    '您还没有注册账号，请先注册！',
    'reg',
  ],
  [
    "a WeChat identity that is no employee's",
    async ({ tap, staffForm }) => {
      await tap(await staffForm(), '微信快捷登录')
      await tap(screen, '未绑定的微信')
    },
    '您的微信该没有绑定员工帐号，请先绑定哦！',
    'accountWeixin',
  ],
  [
    'a user who does not let WeChat tell who he is',
    async ({ tap, staffForm }) => {
      await tap(await staffForm(), '微信快捷登录')
      await tap(screen, '拒绝授权')
    },
    '登录认证失败：用户取消',
  ],
  [
    'a user of whom the server learns nothing',
    async ({ tap, staffForm, world }) => {
      // The server's own message must follow the fixed words, so the user reads `invalid code`
      // after the colon.
      world.answer('/wechat/profile', { body: { code: -1, message: 'invalid code' } })
      await tap(await staffForm(), '微信快捷登录')
      await tap(screen, '微信员工')
    },
    '获取用户信息失败：invalid code',
  ],
  [
    'a server that does not answer',
    async ({ logIn, world }) => {
      world.answer('/app/employee/login', { status: 503 })
      await logIn('seller')
    },
    '网络链接失败:503',
  ],
  [
    'an answer that names no user',
    async ({ logIn, world }) => {
      // The answer has status 200 and code 0 but an empty content. It must count as a failure all
      // the same, and the text shows the status.
      world.answer('/app/employee/login', { body: { code: 0, message: '成功', content: {} } })
      await logIn('seller')
    },
    '网络链接失败:200',
  ],
  [
    'a refusal without a reason',
    async ({ logIn, world }) => {
      world.answer('/app/employee/login', { body: { code: -1, message: '', content: null } })
      await logIn('seller')
    },
    '帐号异常code=-1，请重新登录！',
  ],
  [
    'a refusal without a reason, which does not say that a member has yet to register',
    async ({ logInByCode, memberForm, world }) => {
      // The unknown phone number above leads to the registration. A refusal without a message must
      // not, because nothing says that the member is missing; the text gives just the code.
      world.answer('/app/customer/tempPassword/login', { body: { code: -1, message: null, content: null } })
      await logInByCode(await memberForm(), '13800000006')
    },
    '帐号异常code=-1，请重新登录！',
  ],
  [
    'the same through WeChat',
    async ({ tap, memberForm, world }) => {
      world.answer('/app/customer/login', { body: { code: -1, message: '', content: null } })
      await tap(await memberForm(), '微信快捷登录')
      await tap(screen, '微信会员')
    },
    '帐号异常code=-1，请重新登录！',
  ],
])('%s signs nobody in, and the user reads why', async (_, logIn, text, next) => {
  const app = await start()
  // Somebody is signed in already, so the test can tell a failed login that leaves the session
  // alone from one that damages it.
  await signInAs('member')
  const token = getToken()
  await logIn(app)
  await screen.findByText(text)
  // Rows without a next view must not lead to the registration by mistake.
  if (next) await inView(next)
  else expect(openViewIds().filter(id => id === 'reg')).toEqual([])
  expect(getToken()).toBe(token)
  expect(currentUser()?.name).toBe('李业主')
})

// The account used last, `seller`, is filled in. While it stands there the list leaves out `head`;
// typing `HEA` brings it up, so part of a name is enough and capitals don't matter. One tap then
// signs in without a typed password.
test('a saved account signs in with one tap, or is forgotten', async () => {
  const { staffForm, tap, write } = await start()
  await signInAs('head')
  await signInAs('seller')
  const form = await staffForm()
  const name = await form.findByDisplayValue<HTMLInputElement>('seller')
  name.focus()
  expect(form.queryByText('陈店长 head')).toBeNull()
  await write(form, '请输入用户名', 'HEA')
  await tap(form, '陈店长 head')
  await expectSignedIn('陈店长')

  // After the login as `head`, that name is the one filled in. Deleting it must leave the other
  // account untouched.
  const next = await staffForm()
  ;(await next.findByDisplayValue('head')).focus()
  await tap(next, '删除head')
  expect(savedAccounts().map(({ account }) => account)).toEqual(['seller'])
})

// Shows the typed password as plain text first, since the field could then also reveal a saved
// one. The field must be empty both while the login with the saved password is pending and after
// it has failed.
test('nobody can read the password of a saved account, not even when the login gets no answer', async () => {
  const { staffForm, tap, user, world } = await start()
  await signInAs('seller')
  const form = await staffForm()
  const password = form.getByPlaceholderText<HTMLInputElement>('请输入密码')
  await user.type(password, 'mine')
  await tap(form, '显示密码')
  expect([password.type, password.value]).toEqual(['text', 'mine'])
  const answer = world.answer('/app/employee/login', { status: 503, delay: Infinity })
  await user.click(await form.findByDisplayValue('seller'))
  await tap(form, '林晓 seller')
  // One of the two requests comes from `signInAs`, the other from the tap on the saved account.
  await waitFor(() => expect(world.log.filter(({ path }) => path === '/app/employee/login')).toHaveLength(2))
  expect(password.value).toBe('')
  answer()
  await waitFor(() => expect(toasts[0]?.text).toBe('网络链接失败:503'))
  // A single typed letter must be the whole value. Anything more would be a remainder of the saved
  // password.
  await user.type(password, 'x')
  expect(password.value).toBe('x')
})

// The copy for the fingerprint must outlive `endSession`, because the login with a finger starts
// from it.
test('switched on: staff who allow it sign in with a finger after they have signed out', async () => {
  isShown.fingerprint = true
  const { staffForm, tap, user } = await start()
  await signInAs('seller')
  await setFingerprintLogin(true)
  // The stored copy is encrypted, so the account name must not be readable in it.
  expect(store.get('fingerprint')).not.toContain('seller')
  endSession()
  const form = await staffForm()
  await tap(form, /用户注册协议/, 'checkbox')
  // Both failures leave the form usable: the loop taps 指纹登录 again after each, and the third try
  // succeeds.
  for (const [answer, text] of [
    ['指纹不匹配', '指纹匹配失败，请重新输入'],
    ['取消', '指纹识别失败(userCancel)，请重试'],
  ] as const) {
    await user.click(await form.findByText('指纹登录'))
    await tap(screen, answer)
    await waitFor(() => expect(toasts[0]?.text).toBe(text))
  }
  await user.click(form.getByText('指纹登录'))
  await tap(screen, '指纹匹配')
  await expectSignedIn('林晓')

  // Switching it off deletes the copy, and without a copy the form no longer offers this login.
  await setFingerprintLogin(false)
  expect((await staffForm()).queryByText('指纹登录')).toBeNull()
})

test('staff who have not used the password for 90 days are asked for it after a login by code', async () => {
  const { staffForm, logInByCode, user } = await start()
  // The value is a time in seconds, kept as text. 91 days are 91 × 86,400 = 7,862,400 seconds, one
  // day more than the limit.
  store.set('overDateLogin', String(Math.floor(Date.now() / 1000) - 91 * 24 * 60 * 60))
  await user.click(await (await staffForm()).findByText('验证码登录'))
  await logInByCode(await inView('loginSMSCode'), '13900000100')
  // The password form opens above the code form, and the user must not count as signed in until
  // the password is given.
  await waitFor(() => expect(openViewIds()).toEqual(['loginSMSCode', 'login']))
  expect(currentUser()).toBeUndefined()
  const form = await inView('login')
  await form.findByPlaceholderText('请输入密码')
  // `getByText` throws if the text is missing, so this line is a check in itself.
  form.getByText('为了保护您及会员资料安全，请您重新登录账号！')
  // One step back must close both forms, not uncover the code form again.
  goBack()
  await waitFor(() => expect(openViewIds()).toEqual(['identify']))
})

// Leaves two records behind as a former user would. Both must be gone once the new staff member is
// signed in.
test('a staff login forgets the customer whom the former user served', async () => {
  const { logIn } = await start()
  store.set('customerInfo', { cusId: 600 })
  store.set('changeInfo', { store: { storeId: 71, storeName: '郑东店' } })
  await logIn('seller')
  await expectSignedIn('林晓')
  expect([store.record('customerInfo'), store.record('changeInfo')]).toEqual([undefined, undefined])
})

// Compares the view objects themselves, not just their ids. After the visitor signs in, the goods
// screen has the same id but is a new object. A second login of the same user keeps that object,
// and a login as somebody else closes it.
test('a visitor comes back to what he looked at, begun anew; the pages of a former user close', async () => {
  const { logIn, staffForm, tap } = await start()
  await signInAs('visitor')
  openEmptyScreen('goods')
  const [looked] = viewStack
  await logIn('seller')
  await expectSignedIn('林晓', 'goods')
  const [shown] = viewStack
  expect(shown).not.toBe(looked)
  await tap(await staffForm(), '微信快捷登录')
  await tap(screen, '微信员工')
  await expectSignedIn('林晓', 'goods')
  expect(viewStack[0]).toBe(shown)
  await logIn('head')
  await expectSignedIn('陈店长')
})

test('who must sign in can only quit the app, with two quick presses of the back key', async () => {
  // Hides the imported `pressBack` within this test. Old toasts are removed first, so the result
  // is the text of this press, or `undefined` if it showed none.
  const pressBack = (time: number) => {
    toasts.splice(0)
    setNow(time)
    goBack()
    return toasts[0]?.text
  }
  const chooser = await (await start()).open({ view: 'identify' })
  await chooser.findByText('员工登录')
  expect(chooser.queryByRole('button', { name: '关闭' })).toBeNull()
  // The second press comes 1,100 ms after the first, which is too late and only brings the hint
  // again. The third follows 900 ms later and quits, so it shows no hint.
  expect([10_000, 11_100, 12_000].map(pressBack)).toEqual(['再按一次退出应用', '再按一次退出应用', undefined])
})

// The extra `isVisitors` brings the button 关闭, which the test before finds missing without it.
test('a visitor may go back to looking around', async () => {
  const { open, tap } = await start()
  await tap(await open({ view: 'identify', extrasobj: { isVisitors: 'isVisitors' } }), '关闭')
  expect(openViewIds()).toEqual([])
})

test('switched on: customers log in through WeChat at once, staff by code above the form', async () => {
  Object.assign(isShown, { quickLogins: true, codeLoginPopup: true })
  const { open, user, tap, logInByCode } = await start()
  await user.click(await (await open({ view: 'identify' })).findByText('微信快速登录'))
  await tap(screen, '微信会员')
  await expectSignedIn('李业主')

  await user.click(await (await open({ view: 'identify' })).findByText('账号登录'))
  const form = await inView('login')
  // Opens the login by code above the password form and returns queries limited to that dialog, so
  // `logInByCode` can use it like any form. The selector `a` picks the link among elements with
  // the same text.
  const sheet = async () => {
    await user.click(form.getByText('验证码登录', { selector: 'a' }))
    return within(await form.findByRole('dialog'))
  }
  await sheet()
  // The back key must close just the dialog and leave the form beneath it open.
  pressBack()
  expect(openViewIds()).toContain('login')
  await waitFor(() => expect(form.queryByRole('dialog')).toBeNull())
  await logInByCode(await sheet(), '13900000100')
  await expectSignedIn('林晓')
})

test('a forgotten password is replaced with a code from a text message', async () => {
  const { staffForm, user, tap, write } = await start()
  await signInAs('seller')
  endSession()
  const login = await staffForm()
  await write(login, '请输入密码', 'forgotten')
  await user.click(login.getByText('忘记密码'))
  const form = await inView('forget_password')
  const submit = async (answer: string) => {
    await tap(form, '提交')
    await waitFor(() => expect(toasts[0]?.text).toBe(answer))
  }
  await write(form, '请输入新密码', '123456')
  await submit('密码过于简单，请重新输入！')
  await write(form, '请输入新密码', 'fresh-1')
  await write(form, '确认密码', 'fresh-1')
  await write(form, '请输入手机号', '13900000101')
  await tap(form, '获取验证码')
  await form.findByText('倒计时60s')
  // The code was requested for the number ending in 101, so it doesn't count for the one ending in
  // 100. The form demands a proper code at first; once one is requested for the new number, the
  // same `000000` is refused as wrong or expired.
  await write(form, '请输入手机号', '13900000100')
  await write(form, '请输入验证码', '000000')
  await submit('请输入正确的验证码')
  await tap(form, '获取验证码')
  await form.findByText('倒计时60s')
  await submit('验证码错误或已失效，请重新输入！')
  await write(form, '请输入验证码', await lastCode())
  await submit('修改成功')

  // The old password is deleted, both the typed and the saved one: behind dots, it would look like the new one.
  const password = login.getByPlaceholderText<HTMLInputElement>('请输入密码')
  expect(password.value).toBe('')
  await user.click(login.getByPlaceholderText('请输入用户名'))
  // The saved account no longer brings a password along, so the tap ends in a message about the
  // password instead of a login.
  await tap(login, '林晓 seller')
  await waitFor(() => expect(toasts[0]?.text).toContain('密码'))
  expect(password.value).toBe('')
  await write(login, '请输入密码', 'fresh-1')
  await tap(login, '登录')
  await expectSignedIn('林晓')
})

// `location.reload` is replaced, as the switch restarts the app; the calls are counted at the end.
// The server is set before the sign-in, so the first choice below changes nothing about it.
test('testers switch the server with a double tap on the title, and no login goes to another one', async () => {
  const restart = vi.spyOn(location, 'reload').mockReturnValue()
  const { memberForm, staffForm, user, tap, write } = await start()
  store.set('SURL', settings.releaseServerUrl)
  await signInAs('seller')
  await setFingerprintLogin(true)
  // Sums up what belongs to the present server: a token, the kind of stored login and the copy for
  // the fingerprint.
  const login = () => [getToken() !== '', storedLoginKind(), store.get('fingerprint') !== undefined]
  const choose = async (button: string, text = '') => {
    await user.dblClick(await (await memberForm()).findByText('顾客验证码登录'))
    const form = await inView('serverSwitch')
    if (text) await write(form, '请输入自定义IP', text)
    await tap(form, button)
    await waitFor(() => expect(questions).toHaveLength(1))
    questions[0]!.answer('yes')
    return [store.get('SURL'), store.get('SURLCV')]
  }
  const first = '正式模式或开发模式（输入优先）'
  // Choosing the server already in use keeps the login and the saved accounts.
  expect(await choose(first)).toEqual([settings.releaseServerUrl, settings.partnerReleaseServerUrl])
  expect(login()).toEqual([true, 'staffAccount', true])
  expect(savedAccounts()).toHaveLength(1)
  expect(await choose('测试模式')).toEqual([settings.testServerUrl, settings.partnerTestServerUrl])
  // Another server must not receive these logins, so all three are gone and no saved account is
  // offered.
  expect(login()).toEqual([false, undefined, false])
  expect(savedAccounts()).toEqual([])
  // A typed address takes precedence over the button's own server. The partner address stays that
  // of the test server chosen before.
  expect(await choose(first, 'http://10.0.0.8')).toEqual(['http://10.0.0.8', settings.partnerTestServerUrl])
  for (const form of [await staffForm(), await memberForm()]) await form.findByText('当前为：【开发】模式')
  await choose(first)
  // Back at the first server its saved account appears again: the accounts are kept for each
  // server, not deleted by the switch.
  expect(savedAccounts()).toHaveLength(1)
  // One restart for each of the four calls of `choose`.
  await waitFor(() => expect(restart).toHaveBeenCalledTimes(4))
})
