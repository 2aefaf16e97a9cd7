/*
 * Starts the app as on a phone, with or without a stored user, and checks how the launch signs
 * that user in again, where refusals and lost connections lead, and what is loaded meanwhile. Most
 * tests prepare the stored state with startWithStoredUser, replace answers of the test server, and
 * only then call launch, because the launch sends its login straight away. A replaced answer
 * serves one request, and one with endless delay waits until the returned function is called,
 * which lets a test act while a login is under way. Results are read from viewStack, the stored
 * user, the toasts and the request log.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { people } from '../../backend/company/people'
import { expireTokens } from '../../backend/login/sign-in'
import { inView, screen, waitUntilSettled, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { storedLoginKind, removeCredential, saveCredential } from '@/core/user/credential'
import { getToken } from '@/core/server/request'
import { removeLoginState } from '@/core/user/sign-in'
import { endSession } from '@/core/user/sign-in'
import { currentUser, identityType } from '@/core/user'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import {
  closeView,
  findView,
  sendEvent,
  goBack,
  addPermanentView,
  openView,
  restartView,
  showPermanentView,
  viewStack,
} from '@/platform/views'
import { showTab } from './tabs'
// Load this screen in advance: the first load takes longer than a test waits.
import './LaunchView.vue'

/**
 * The home is a permanent view, so it never counts in viewStack. An empty viewStack therefore
 * means that the user is at home, with nothing opened above it.
 */
function launch() {
  addPermanentView('index', 'index')
  showPermanentView('index')
}

/**
 * Leaves the phone as an earlier use would. The log is emptied after the sign-in, so that later
 * counts start with the launch. Without a name nobody is stored, and the launch signs in a
 * visitor.
 */
async function startWithStoredUser(name?: string) {
  const app = await startTestApp()
  store.set('lauchFlag', 'true')
  if (name) await signInAs(name)
  app.world.log.length = 0
  return app
}

type App = Awaited<ReturnType<typeof startWithStoredUser>>

/**
 * Browsers send this event when a page is hidden or shown again. Here it stands for coming back to
 * the app.
 */
const returnToApp = () => document.dispatchEvent(new Event('visibilitychange'))

const goodsPaths = ['/app/goods/hot/list', '/app/goods/often/list'] as const
/**
 * Gives the counts in the order of goodsPaths, so [1, 0] would mean one request for recommended
 * goods and none for those often bought.
 */
const countGoodsRequests = (app: App) => goodsPaths.map(path => app.sent(path).length)

/**
 * Looks for the view by its id wherever it is and compares just the extras given, so further
 * extras don't matter.
 */
const expectOpened = (id: string, extras = {}) =>
  vi.waitFor(() => expect(findView(id)).toMatchObject({ extras }))

test('the first launch shows the welcome screen, and signs in as a visitor after it', async () => {
  const app = await startTestApp()
  launch()
  const button = await (await inView('welcome')).findByText('立即体验')
  // Neither going back nor returning to the app may get past the welcome screen or send a request.
  // The login starts with the button.
  goBack()
  returnToApp()
  expect(app.world.log).toEqual([])

  await app.user.click(button)
  await vi.waitFor(() => expect(currentUser()).toMatchObject({ userId: 1, storeName: '高新旗舰店' }))
  expect(store.get('lauchFlag')).toBe('true')
  expect(identityType()).toBe(6)
  expect(viewStack).toEqual([])
})

test('a later launch signs the user in again, once at a time', async () => {
  const app = await startWithStoredUser('seller')
  const token = getToken()
  launch()
  await inView('index')
  await vi.waitFor(() => expect(app.sent('/app/employee/login')).toHaveLength(1))
  // The first login is still running, so this refresh must join it instead of sending another one.
  sendEvent('index', 'refreshpage')
  await vi.waitFor(() => expect(getToken()).not.toBe(token))
  expect(app.sent('/app/employee/login')).toHaveLength(1)
  expect(currentUser()?.name).toBe('林晓')
  expect(viewStack).toEqual([])

  // This view opens after the home, once the launch has gone through. A refresh from then on is a
  // new sign-in and sends the second login.
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  sendEvent('index', 'refreshpage')
  await vi.waitFor(() => expect(app.sent('/app/employee/login')).toHaveLength(2))
})

test('whom the app knows sees goods before he is signed in again, and not asked for twice', async () => {
  const app = await startWithStoredUser('seller')
  // The login is held, so the goods found below were loaded for the stored user alone.
  const answer = app.world.answer('/app/employee/login', { delay: Infinity })
  launch()
  const home = await inView('index')
  await home.findByText('查看更多')
  await home.findByText('常购清单')
  answer()
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  // The first sign-in confirms the same user and prices, so useHomeGoods keeps its list. A later
  // sign-in loads again, even if nothing has changed.
  expect(countGoodsRequests(app)).toEqual([1, 1])
  sendEvent('index', 'refreshpage')
  await vi.waitFor(() => expect(countGoodsRequests(app)).toEqual([2, 2]))
})

test.each([
  ['has moved to another store', 'seller'],
  ['is another one', 'member'],
  ['has signed out', undefined],
])('goods that were there early go at once, and none come late, when the user %s', async (_, next) => {
  // In the first round the old goods are already on the screen when the user changes. In the
  // second their answer is still under way and arrives after the change.
  for (const isLate of [false, true]) {
    const app = await startWithStoredUser('seller')
    const list = [{ id: 1, goodsName: '从前的漆', goodsStatus: '1' }]
    const body = { code: 0, content: { list } }
    const former = app.world.answer(goodsPaths[0], { delay: isLate ? Infinity : 0, body })
    const login = next === 'member' ? '/app/customer/login' : '/app/employee/login'
    const answer = app.world.answer(login, { delay: Infinity })
    // The stored user stays the seller while the stored login is already the member's, so the
    // launch turns one into the other.
    if (next === 'member')
      await saveCredential({ kind: 'memberWeChat', fields: { openId: 'oTest0000000000000000000member' } })
    launch()
    const home = await inView('index')
    await vi.waitFor(() => expect([countGoodsRequests(app)[0], app.sent(login).length]).toEqual([1, 1]))
    if (!isLate) await home.findByText('从前的漆')
    // The next goods request gets no answer, so whatever list appears after this could only be the
    // former one.
    app.world.answer(goodsPaths[0], { delay: Infinity })
    // Changes the seller on the server, so that his next login brings another store. This makes
    // the context differ from the one the goods were loaded for.
    people(app.world).find(({ account }) => account === 'seller')!.user.storeId = 299
    if (next) answer()
    else endSession()
    await vi.waitFor(() => expect(home.queryByText('从前的漆')).toBeNull())
    if (next) await vi.waitFor(() => expect(countGoodsRequests(app)[0]).toBe(2))
    // Releases the old answer after the change. The home must drop it, because the user it was
    // loaded for is no longer the current one. The pause gives it time to show up wrongly.
    former()
    answer()
    await new Promise(resolve => setTimeout(resolve, 50))
    expect(home.queryByText('从前的漆')).toBeNull()
  }
})

/**
 * Both replies have the same code and differ in their message alone. Both lead to the logins, but
 * only after a busy server does coming back to the app lead home again.
 */
const busy = { body: { code: -1, message: '系统繁忙', content: null } }
const ended = { body: { code: -1, message: '密码已修改', content: null } }

// Several requests fail together when the token has expired, yet they must share one login. An
// ordinary reply or a 503 leaves the user at home; the other two open the logins once.
test.each([
  [{}, undefined],
  [{ status: 503 }, undefined],
  [busy, 'identify'],
  [ended, 'identify'],
])('a token that has expired costs one login, which answers %j', async (reply, id) => {
  const app = await startWithStoredUser('seller')
  expireTokens(app.world)
  app.world.answer('/app/employee/login', reply)
  launch()
  // The other tabs are opened a moment after the home.
  await vi.waitFor(() => expect(findView(id ?? 'center.html')).toBeTruthy())
  await waitUntilSettled()
  expect([app.sent('/app/employee/login').length, viewStack.length]).toEqual([1, id ? 1 : 0])
})

test.each(['seller', 'member', 'visitor'])(
  'a %s whom a busy server has led to the logins is at home once it is well and the app comes back',
  async name => {
    const app = await startWithStoredUser(name === 'visitor' ? undefined : name)
    expireTokens(app.world)
    const path = name === 'seller' ? '/app/employee/login' : '/app/customer/login'
    // Two busy replies serve the launch and the first return. The second return gets an ordinary
    // answer, so the path has been asked three times at the end.
    for (let tries = 0; tries < 2; tries++) app.world.answer(path, busy)
    launch()
    await expectOpened('identify')
    returnToApp()
    await vi.waitFor(() => expect(app.sent(path)).toHaveLength(2))
    await waitUntilSettled()
    // The second busy reply must neither close the logins nor open them a second time.
    expect(viewStack).toHaveLength(1)
    returnToApp()
    await vi.waitFor(() => expect(viewStack).toEqual([]))
    await (await inView('index')).findByText('查看更多')
    expect(app.sent(path)).toHaveLength(3)
  },
)

test('who reads that the server is busy for now keeps his home, also as a seller', async () => {
  const app = await startWithStoredUser('seller')
  // The code is again -1, but this message asks to try later, so the seller stays at home instead
  // of being led to the logins.
  const body = { code: -1, message: '账号服务升级中，请稍后再试', content: null }
  app.world.answer('/app/employee/login', { body })
  launch()
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  expect(viewStack).toEqual([])
})

// Coming back to the app may close the logins only if the app opened them for a busy server and
// the user has done nothing there. These rows each break one of these conditions.
test.each([
  ['has tapped something there', busy, ({ user }: App) => user.click(screen.getByText('请选择登录身份'))],
  ['has to sign in', ended, () => {}],
  [
    'has opened them himself',
    {},
    async () => {
      await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
      openView({ view: 'identify', extrasobj: { isVisitors: 'isVisitors' } })
    },
  ],
])('the logins stay for whoever %s', async (_, reply, happens) => {
  const app = await startWithStoredUser('visitor')
  app.world.answer('/app/customer/login', reply)
  launch()
  // Only a reply with a body leads to the logins by itself. In the last row the login succeeds,
  // and the user opens them in happens.
  if ('body' in reply) await inView('identify')
  await happens(app)
  await inView('identify')
  returnToApp()
  await waitUntilSettled()
  expect(viewStack.map(({ id }) => id)).toEqual(['identify'])
})

test.each([
  ['driver', 'dispatching'],
  ['artcentre', 'center'],
])('%s works on a screen of his own, which closes for the next user', async (name, id) => {
  const app = await startWithStoredUser(name)
  launch()
  await expectOpened(id)
  // These users never see the home, so its goods must not be asked for.
  expect(countGoodsRequests(app)).toEqual([0, 0])
  await signInAs('seller')
  // Starting the home anew for a seller must also close the screen of the former user, or the
  // seller would be left on it.
  restartView('index')
  await vi.waitFor(() => expect(viewStack).toEqual([]))
})

test('staff whose password is too old must change it first', async () => {
  const app = await startWithStoredUser('expired')
  launch()
  await vi.waitFor(() => expect(questions).toHaveLength(1))
  // The question is open, and until it is answered the home must not load goods behind it.
  expect(countGoodsRequests(app)).toEqual([0, 0])
  const info = questions[0]!.text
  questions[0]!.answer('yes')
  // The text of the question goes along, so that the password screen can repeat the reason.
  await expectOpened('fix_password', { info, fromVC: 'indexVC' })
})

test('staff who have not logged in themselves for 90 days must do so, and no network change disturbs them', async () => {
  const app = await startWithStoredUser('seller')
  // The store keeps the time in seconds, while Date.now() gives milliseconds. 91 days are one more
  // than the limit of 90.
  store.set('overDateLogin', String(Math.floor(Date.now() / 1000) - 91 * 24 * 60 * 60))
  launch()
  await expectOpened('login', { info: '为了保护您及会员资料安全，请您重新登录账号！', fromVC: 'indexVC' })
  expect(currentUser()).toBeUndefined()
  expect(countGoodsRequests(app)).toEqual([0, 0])

  openView({ view: 'forget_password' })
  await (await inView('forget_password')).findAllByRole('button')
  // A new connection normally makes the app try again. Here the user has been signed out on
  // purpose, so both screens must stay as they are.
  dispatchEvent(new Event('online'))
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(viewStack.map(({ id }) => id)).toEqual(['login', 'forget_password'])
})

/**
 * Imitates a tap on a notification. Its banner leads to the test's own screen, which appears with
 * the path opener.
 */
const tapMessage = () => dispatchEvent(new CustomEvent('push', { detail: { banner: 'opener&7' } }))

// In the second row the server gives no refusal now, so the mark left by the last start must be
// enough to keep the message closed.
test.each([
  ['was refused for good', { body: { code: 10400, message: '账号已停用', content: null } }, undefined],
  ['was so at the last start, and gets no answer now', { status: 503 }, 'true'],
] as const)('nobody sees what a message leads to when the login %s', async (_, reply, mark) => {
  const app = await startWithStoredUser('seller')
  store.set('isLoginRefused', mark)
  app.world.answer('/app/employee/login', reply)
  launch()
  await expectOpened('identify')
  // Lets modules that load on demand arrive first, so that the tap finds whoever listens for it.
  await vi.dynamicImportSettled()
  tapMessage()
  await waitUntilSettled()
  expect(viewStack.map(({ id }) => id)).toEqual(['identify'])
  // The message was for the former user, so the next user must not see it.
  await signInAs('head')
  // Closing the logins would be the moment for a waiting message to open, so the empty stack shows
  // that it was dropped.
  closeView('identify')
  await waitUntilSettled()
  expect(viewStack).toEqual([])
})

test('a message that a known user taps to start the app opens before he is signed in again', async () => {
  const app = await startWithStoredUser('seller')
  const answer = app.world.answer('/app/employee/login', { delay: Infinity })
  launch()
  await (await inView('index')).findByText('查看更多')
  await vi.dynamicImportSettled()
  tapMessage()
  // Checked without waiting: a known user's message opens at once, although his login is still
  // held.
  expect(viewStack.map(({ path }) => path)).toEqual(['opener'])
  answer()
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  // The finished sign-in must neither close the opened message nor open it a second time.
  expect(viewStack.map(({ path }) => path)).toEqual(['opener'])
})

test('who has to log in again sees what a message leads to only then', async () => {
  const app = await startWithStoredUser('seller')
  store.set('overDateLogin', String(Math.floor(Date.now() / 1000) - 91 * 24 * 60 * 60))
  launch()
  const login = await inView('login')
  // The tap must come after the sign-out, since before it the user would still count as known and
  // the message would open at once.
  await vi.waitFor(() => expect(currentUser()).toBeUndefined())
  tapMessage()
  await login.findByDisplayValue('seller')
  await app.user.type(login.getByPlaceholderText('请输入密码'), 'demo1234')
  await app.user.click(login.getByRole('checkbox', { name: /用户注册协议/ }))
  // The message is held back while the form is being filled in. It opens after the login has
  // succeeded and takes the place of the login screen.
  expect(viewStack.map(({ path }) => path)).toEqual(['login'])
  await app.user.click(login.getByRole('button', { name: '登录' }))
  await vi.waitFor(() => expect(viewStack.map(({ path }) => path)).toEqual(['opener']))
})

const hotlines = [{ name: '客服', supportHotline: '1' }]
// A reply without content still gives an empty hotlineList, so the logins need not handle null.
// With content, the hotlines and the message are passed on together.
test.each([
  ['seller', { code: -1, message: '密码已修改' }, 'identify', {}, '密码已修改'],
  [
    'seller',
    { code: 10500, message: '门店失效', content: null },
    'identify',
    { hotlineList: [] },
    '门店失效',
  ],
  ['member', { code: 10400, message: '未绑定' }, 'identify', {}, '未绑定'],
  [
    'member',
    { code: 10500, message: '门店失效', content: { supportHotlineResponses: hotlines } },
    'identify',
    { hotlineList: hotlines, tipsInfo: '门店失效' },
    '门店失效',
  ],
] as const)('a refusal leads %s on: %o', async (name, body, id, extras, text) => {
  const app = await startWithStoredUser(name)
  const user = currentUser()
  app.world.answer(name === 'member' ? '/app/customer/login' : '/app/employee/login', { body })
  launch()
  await expectOpened(id, extras)
  await screen.findByText(text)
  // A refusal leads to the logins but leaves the stored user as he was.
  expect(currentUser()).toEqual(user)
})

test('a member whose code has run out logs in again', async () => {
  const app = await startWithStoredUser('member')
  await saveCredential({ kind: 'memberCode', fields: { mobile: '13800000006', password: '1' } })
  // The server speaks of a temporary password, but the user reads about a verification code, so
  // the toast must not repeat the server's words.
  app.world.answer('/app/customer/tempPassword/login', { body: { code: -1, message: '请先获取临时密码！' } })
  launch()
  await expectOpened('login', { loginType: 'cus' })
  expect(toasts[0]?.text).toBe('请先获取验证码！')
  await (await inView('login')).findByRole('checkbox')
  // Leaving the login must lead to the choice of logins, not to a home without a valid sign-in.
  goBack()
  await expectOpened('identify')
})

test('a visitor whose login can no longer be read gets another one', async () => {
  await startWithStoredUser('visitor')
  // The stored login cannot be read, but a visitor has nothing to enter. He gets a new token
  // without any screen, and is user 1 again.
  store.set('openId', 'unreadable')
  const token = getToken()
  launch()
  await vi.waitFor(() => expect(getToken()).not.toBe(token))
  expect(currentUser()?.userId).toBe(1)
  expect(viewStack).toEqual([])
})

test('nothing is asked for in the name of nobody after a sign-out', async () => {
  const app = await startWithStoredUser('seller')
  launch()
  // Sign out only after the home has begun to load, so that its requests are there to be
  // disturbed.
  await vi.waitFor(() => expect(app.sent('/app/goods/often/list')).toHaveLength(1))
  endSession()
  await new Promise(resolve => setTimeout(resolve, 100))
  // A block that loads again after the sign-out would send an empty userId, and the log would show
  // it.
  expect(app.world.log.filter(({ fields }) => fields.userId === '')).toEqual([])
})

test('a user without a readable login is asked to sign in', async () => {
  await startWithStoredUser('seller')
  // The user is still stored, but nothing is left to sign him in with. Unlike a visitor, he must
  // be asked.
  removeCredential()
  launch()
  await expectOpened('identify')
})

test('a login chosen while another one waits for its answer wins', async () => {
  const app = await startWithStoredUser('seller')
  const answer = app.world.answer('/app/employee/login', { delay: Infinity })
  launch()
  await vi.waitFor(() => expect(app.sent('/app/employee/login')).toHaveLength(1))
  // The new login is stored while the seller's is unanswered. When the old answer arrives, it must
  // not overwrite the choice; the member's login has to follow.
  await saveCredential({ kind: 'memberWeChat', fields: { openId: 'oTest0000000000000000000member' } })
  answer()
  await vi.waitFor(() => expect(currentUser()?.name).toBe('李业主'))
  expect(storedLoginKind()).toBe('memberWeChat')
})

test('a staff login whose connection breaks is sent again, three times in all', async () => {
  await startWithStoredUser('seller')
  const logins = vi.fn()
  // A rejected TypeError is what fetch gives when there is no connection. Other requests fail too,
  // but the counter takes staff logins only.
  vi.stubGlobal('fetch', (address: string) => {
    if (address.endsWith('/employee/login')) logins()
    return Promise.reject(new TypeError('Failed to fetch'))
  })
  launch()
  await vi.waitFor(() => expect(logins).toHaveBeenCalledTimes(3))
  sendEvent('index', 'refreshpage')
  // Giving up after three attempts is not final, since a refresh starts a new login.
  await vi.waitFor(() => expect(logins).toHaveBeenCalledTimes(4))
})

test('when the server does not answer, a user goes on as he was, and everybody can try again', async () => {
  const app = await startWithStoredUser('member')
  app.world.answer('/app/customer/login', { status: 500 })
  // The home loads its goods during the sign-in, and again after it. Let both requests fail.
  for (let question = 0; question < 2; question++) app.world.answer(goodsPaths[0], { status: 500 })
  launch()
  const retry = await (await inView('index')).findByRole('button', { name: '重试' })
  expect(currentUser()?.name).toBe('李业主')
  await app.user.click(retry)
  await (await inView('index')).findByText('查看更多')

  const driver = await startWithStoredUser('driver')
  // A failed login does not keep a known driver from his own screen.
  driver.world.answer('/app/employee/login', { status: 500 })
  launch()
  await expectOpened('dispatching')

  const empty = await startTestApp()
  // Removes both the stored login and the state, so that no user is left to go on with. The retry
  // button must then sign in a visitor as well as load the goods.
  removeCredential()
  removeLoginState()
  empty.world.answer('/app/customer/login', { status: 500 })
  launch()
  await empty.user.click(await (await inView('index')).findByRole('button', { name: '重试' }))
  await vi.waitFor(() => expect(currentUser()?.userId).toBe(1))
  // Nothing was loaded for an unknown user before the sign-in, so this is the first request for
  // goods.
  await vi.waitFor(() => expect(empty.sent('/app/goods/hot/list')).toHaveLength(1))
})

test('what a known user starts without a connection is made up for once he has one', async () => {
  await startWithStoredUser('member')
  // Keeps the test server's fetch, so that the connection can be restored below.
  const reached = fetch
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  launch()
  const home = await inView('index')
  await home.findByText('网络连接中断，请重试！')
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  showPermanentView('center.html')
  const centre = await inView('center.html')
  // The personal centre must show its labels even while the name cannot be loaded.
  await centre.findByText('用户名：')
  vi.stubGlobal('fetch', reached)
  // One event must repair both screens, although the home is hidden behind the personal centre at
  // this moment.
  dispatchEvent(new Event('online'))
  await centre.findByText(/林晓/)
  await home.findByText('查看更多')

  const pictures = () => home.getByText('查看更多').parentElement!.querySelectorAll('img')
  const { length } = pictures()
  // A picture that fails is taken out of the list. The next connection must bring it back, so the
  // count returns to its former value.
  fireEvent.error(pictures()[0]!)
  await vi.waitFor(() => expect(pictures()).toHaveLength(length - 1))
  dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(pictures()).toHaveLength(length))
})

test.each([
  ['the phone is connected again', () => dispatchEvent(new Event('online'))],
  [
    'he asks for goods a little later',
    () => {
      // Moves the clock a minute on, so that the request for goods counts as a later attempt and
      // not as part of the failed start.
      setNow(Date.now() + 60_000)
      openView({ view: 'page/goodsOilList' })
    },
  ],
])('who could not be signed in at the start is so when %s', async (_, happens) => {
  const app = await startWithStoredUser()
  app.world.answer('/app/customer/login', { status: 500 })
  launch()
  await (await inView('index')).findByRole('button', { name: '重试' })
  // Drops the toasts of the failed start. The check at the end then proves that the later sign-in
  // stays silent.
  toasts.splice(0)
  happens()
  await vi.waitFor(() => expect(currentUser()?.userId).toBe(1))
  if (findView('goodsOilList')) await (await inView('goodsOilList')).findAllByText(/8001004/)
  expect(toasts).toEqual([])
})

test('the tabs begin anew for another user', async () => {
  const app = await startWithStoredUser('seller')
  // Reads the userId of the latest request, since the tab may have asked more than once.
  const lastBuyer = () => app.sent('/app/goods/filter').at(-1)?.userId
  launch()
  showTab('商品')
  await vi.waitFor(() => expect(lastBuyer()).toBe('100'))
  // Stores another login, and the refresh signs in with it. The goods tab must not keep what it
  // loaded for user 100, but ask again for 600.
  await saveCredential({ kind: 'memberWeChat', fields: { openId: 'oTest0000000000000000000member' } })
  sendEvent('index', 'refreshpage')
  await vi.waitFor(() => expect(currentUser()?.name).toBe('李业主'))
  showTab('商品')
  await vi.waitFor(() => expect(lastBuyer()).toBe('600'))
})

test('a seller who was moved over night serves nobody of his former store when he comes back to the app', async () => {
  const app = await startWithStoredUser('seller')
  launch()
  await vi.waitFor(() => expect(findView('center.html')).toBeTruthy())
  store.set('customerInfo', { cusId: 102, identityType: '2' })
  returnToApp()
  await vi.waitFor(() => expect(app.sent('/app/employee/login')).toHaveLength(2))
  await waitUntilSettled()
  // The first return brings the same store, so the customer being served is kept. This shows that
  // the later removal comes from the move and not from every sign-in.
  expect(store.record('customerInfo')).toBeDefined()
  people(app.world).find(({ account }) => account === 'seller')!.user.storeId = 299
  returnToApp()
  await vi.waitFor(() => expect(currentUser()?.storeId).toBe(299))
  expect(store.record('customerInfo')).toBeUndefined()
})

test('the token is renewed every two hours and when the app comes back', async () => {
  await startWithStoredUser('member')
  // Must come before the launch, so that the interval set there is a fake one. Only intervals are
  // faked; setTimeout and the clock go on as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  // The old token is read once, but the action is repeated with each attempt until a new token is
  // there.
  const renewed = async (action: () => void) => {
    const token = getToken()
    await vi.waitFor(() => {
      action()
      expect(getToken()).not.toBe(token)
    })
  }
  await renewed(launch)
  await renewed(() => vi.advanceTimersByTime(2 * 60 * 60 * 1000))
  vi.useRealTimers()
  await renewed(returnToApp)
})
