/*
 * Checks how a user gets into the app, stays signed in and leaves it: logins, token renewal,
 * sign-out, saved accounts, the visitor's province and the stored server address. The client code
 * runs against the back-end in `app.world`, where a test can prepare or hold back an answer, and
 * `app.sent` shows the requests that were made. Results are read from the shared store, the open
 * views, the toasts and the questions. Where logins are counted, the order matters: sign in,
 * expire the tokens, empty the log, and only then send requests, or the first login counts too.
 */
import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { expireTokens } from '../../../backend/login/sign-in'
import { startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { fillStore, isStored } from '../../../test/store'
import { findInOutbox, signInAs } from '../../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { loadStoredValues, store, type Stored } from '@/platform/store'
import { closeView, findView } from '@/platform/views'
import { storedLoginKind, readCredential, saveCredential } from './credential'
import { getToken, post } from '../server/request'
import { settings } from '../app/settings'
import {
  switchVisitorProvince,
  isWeChatLoginOffered,
  requireRecentLogin,
  isVisitor,
  refreshRightsByLogin,
  decryptPassword,
  endSession,
  renewToken,
  requestLogin,
  savedAccounts,
  saveAccount,
  saveAccountOwnerName,
  signInFromReply,
  toBase64,
} from './sign-in'
import { migrateStoredSettings } from '../app/start'
import { currentUser, identityType, isStoreStaff, userId } from '.'
import { useAction, useLoad } from '../server/work'

/**
 * Assigned anew before each test, so the tables of `test.each`, which are built earlier, can't use
 * it.
 */
let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
})

/**
 * Waits for pending writes before it reads the stored values back. Without the wait, a value that
 * was set just before could be missing after the restart.
 */
async function restart() {
  await store.written()
  await loadStoredValues()
}

/** A request like any screen's, whose token may have expired. */
const ask = () =>
  post('/app/goods/hot/list', { page: 1, size: 10, userId: userId(), identityType: identityType() })

const password = toBase64('demo1234')

describe('a login', () => {
  // The second column holds the numbers of `identities`. `isStoreStaff` depends on them alone and
  // is true for 0, 4 and 5: the foreman (2) and the worker (3) have a seller type and still aren't
  // store staff.
  test.each([
    ['seller', 0, { isStoreStaff: true, sellerType: 'SELLER', storeType: 'ZY' }],
    ['driver', 1, { isStoreStaff: false, sellerType: undefined, storeType: 'ZY' }],
    ['foreman', 2, { isStoreStaff: false, sellerType: 'COMPANY_BOSS', storeType: 'ZS' }],
    ['worker', 3, { isStoreStaff: false, sellerType: 'WORKING_GROUP', storeType: 'ZS' }],
    ['franchise', 4, { isStoreStaff: true, sellerType: 'SUPERVISOR', storeType: 'JM' }],
    ['manager', 5, { isStoreStaff: true, sellerType: 'MANAGER', storeType: 'ZY' }],
    ['member', 6, { isStoreStaff: false, sellerType: undefined, storeType: 'ZY' }],
    ['admin', 7, { isStoreStaff: false, sellerType: undefined, storeType: 'ZY' }],
    ['artcentre', 8, { isStoreStaff: false, sellerType: undefined, storeType: 'ZY' }],
  ])('of %s keeps the rights of the role after a restart', async (name, type, rights) => {
    const user = await signInAs(name)
    await restart()

    expect(identityType()).toBe(type)
    expect(currentUser()).toEqual(user)
    expect({
      isStoreStaff: isStoreStaff(),
      sellerType: store.get('sellerType'),
      storeType: store.get('storeType'),
    }).toEqual(rights)
    expect(isVisitor()).toBe(false)
    // A renewal needs the stored credential, so this also shows that the encrypted login has
    // survived the restart.
    await expect(renewToken()).resolves.toBe(true)
  })

  test('leaves nothing of the former user', async () => {
    await signInAs('finance')
    expect(store.list('empStructureList')).toHaveLength(1)
    const work = ['customerInfo', 'artPaintGoodsInfo', 'cartNums', 'yaoqiudl'] as const
    for (const key of work) store.set(key, '1')
    await signInAs('finance')
    // The same user has signed in again, so the work in progress must still be there. Only the
    // change to another user, in the next step, removes it.
    expect(work.filter(isStored)).toEqual(work)
    await signInAs('member')
    const former = [...work, 'empStructureList', 'sellerType', 'Acc_pass'] as const
    // `Acc_pass` has to go as well: it holds the encrypted login of the former user, and the store
    // keeps one login at a time.
    expect(former.filter(isStored)).toEqual([])
    expect(storedLoginKind()).toBe('memberWeChat')
  })

  test.each([
    ['a wrong password', { kind: 'staffAccount', fields: { name: 'seller', password: 'x' } }, -1],
    ['an unbound WeChat identity', { kind: 'staffWeChat', fields: { openId: 'nobody' } }, 10400],
    ['a closed store', { kind: 'memberWeChat', fields: { openId: 'oTest0000000000000000000closed' } }, 10500],
    [
      'a code that nobody asked for',
      { kind: 'memberCode', fields: { mobile: '13800000006', password: '1' } },
      -1,
    ],
  ] as const)('with %s is refused', async (_, login, code) => {
    // A refusal doesn't reject the promise: callers must look at the code of the envelope. The
    // pattern only demands a message that isn't empty.
    expect((await requestLogin(login)).envelope).toMatchObject({ code, message: expect.stringMatching(/./) })
  })

  test('by text message works for staff and members, and again by itself', async () => {
    // Both kinds keep their credential under the key `loginSMSCode`, and only `credentialKind`
    // tells them apart. The second round therefore also shows that the member's login takes the
    // place of the staff login.
    for (const [kind, phone, type] of [
      ['staffCode', { phone: '13900000100' }, 'emp-loginSMSCode'],
      ['memberCode', { mobile: '13800000006' }, 'cus-loginSMSCode'],
    ] as const) {
      // The number is in `phone` for staff and in `mobile` for members, so it is taken by position
      // and not by name.
      const [mobile = ''] = Object.values(phone)
      await post('/app/sms/send/tempPassword', { mobile, type }, { token: false })
      const [, code = ''] = await findInOutbox(new RegExp(`${mobile}.*?(\\d{6})<`))
      const login = { kind, fields: { ...phone, password: code } } as Parameters<typeof requestLogin>[0]
      expect(await signInFromReply(login, await requestLogin(login), 'loginSMSCode')).toBeTruthy()
      expect(await renewToken()).toBe(true)
    }
  })

  test('of an account type that the app does not serve is refused and signs nobody in', async () => {
    // With a seller signed in first, the empty token and the missing user below prove that the
    // refused login doesn't leave the former user signed in either. Type 9 is beyond the last
    // number of `identities`, which is 8.
    await signInAs('seller')
    await expect(signInAs('stranger')).rejects.toThrow()
    expect(questions[0]?.text).toBe('您的帐号类型type=9不支持使用App，请检查重新登录或联系客服人员处理！')
    expect(getToken()).toBe('')
    expect(currentUser()).toBeUndefined()
  })

  test('leaves no password readable in the store', async () => {
    await signInAs('seller')
    await store.written()
    const stored = JSON.stringify({ ...localStorage })
    // Shows that the saved accounts have really been written. Otherwise the two checks below would
    // also pass on an empty store.
    expect(stored).toContain('locationLoginList')
    expect(stored).not.toContain('demo1234')
    // The Base64 form counts as readable too, because anyone can decode it without a key.
    expect(stored).not.toContain(password)
  })
})

test('a login tells the back-end which version runs on which phone; visitors are not known by theirs', async () => {
  const { identifier } = await Device.getId()
  for (const [name, userId, deviceId] of [
    ['visitor', '1', settings.deviceId],
    ['member', '600', identifier],
  ] as const) {
    await signInAs(name)
    const record = { userId, deviceId, identityType: '6', systemType: 'Android', appVersion: '4.3.9.0' }
    // The record can arrive after the login has finished, so this polls for it. `at(-1)` takes the
    // latest one, since in the second round the visitor's record may be in the log as well.
    await vi.waitFor(() =>
      expect(app.sent('/app/system/setting/recordAppVersion').at(-1)).toMatchObject(record),
    )
  }
})

test('an iPhone keeps the positions apart, and the user has them all the same', async () => {
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  const user = await signInAs('finance')
  // The stored record has an empty list, which `currentUser` fills from the key
  // `empStructureList`. The comparison after the restart fails if that key wasn't written or isn't
  // read back.
  expect(store.record('userInfo')).toMatchObject({ empStructureList: [] })
  await restart()
  expect(currentUser()).toEqual(user)
})

test.each([
  ['ios', 0, false],
  ['ios', -1, true],
  ['android', 0, true],
])(
  'the WeChat login on %s, when the version record answers %s, is offered: %s',
  async (platform, code, offered) => {
    vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform)
    // The content is the same in all three cases, so only the platform and the code decide: the
    // login is hidden on an iPhone that gets code 0.
    app.world.answer('/app/system/setting/getAppVersion', {
      body: { code, content: { modifierName: 'isHiddenWXLogin' } },
    })
    expect(await isWeChatLoginOffered()).toBe(offered)
  },
)

describe('the token', () => {
  test('is renewed once for all that find it expired: what reads is asked again, what writes is left to the user', async () => {
    await signInAs('seller')
    const user = store.record('userInfo')
    expireTokens(app.world)
    app.world.log.length = 0

    const lists = [useLoad(ask), useLoad(ask)]
    const actions = [useAction(ask), useAction(ask)]
    // An action may write, so it isn't repeated by itself after the renewal. `run` gives `false`,
    // and the user has to start it again, as the last line of this test does.
    expect(await Promise.all(actions.map(({ run }) => run()))).toEqual([false, false])
    await vi.waitFor(() => lists.forEach(({ data }) => expect(data.value).toBeTruthy()))
    expect(questions.map(({ text }) => text)).toEqual(['登录信息失效，已为您更新信息，请重试!'])
    // Four requests found the token expired, but they share one login.
    expect(app.sent('/app/employee/login')).toHaveLength(1)
    expect(store.record('userInfo')).toEqual(user)
    expect(await actions[0]!.run()).toBe(true)
  })

  test.each(['密码已修改', '密码错误次数过多，请稍后再试'])(
    'of a login that ends with "%s" is not renewed: the next step leads to the logins',
    async message => {
      await signInAs('seller')
      expireTokens(app.world)
      app.world.answer('/app/employee/login', { body: { code: -1, message, content: null } })
      app.world.log.length = 0
      const list = useLoad(ask)
      await vi.waitFor(() => expect(list.failure.value).toBe(message))
      expect([toasts[0]?.text, findView('identify')]).toEqual([message, undefined])
      // Time doesn't lift this kind of refusal, unlike the temporary ones below, which end after 5
      // or 60 seconds.
      setNow('2027-03-11 08:00')
      expect(await renewToken()).toBe(false)
      // Loading, acting and refreshing the rights must each lead to the logins. The view is closed
      // after each step, so that the next one has to open it again.
      for (const step of [list.load, useAction(ask).run, () => refreshRightsByLogin('achievement')]) {
        await step()
        expect(findView('identify')).toBeDefined()
        closeView('identify')
      }
      expect(app.sent('/app/employee/login')).toHaveLength(1)
    },
  )

  // The final refusals above have the code -1 too, so the code alone can't tell whether a login
  // may be tried again: the message makes the difference.
  const busy = { code: -1, message: '系统繁忙', content: null }
  const upgraded = { code: 4, message: '账号服务升级中，请稍后再试', content: null }
  test.each([
    ['seller', 'gets no answer', 5, '网络链接异常：503，请联系开发人员！', { status: 503 }],
    ['seller', 'is refused by a busy server', 60, busy.message, { body: busy }],
    ['seller', 'is refused for now', 60, upgraded.message, { body: upgraded }],
    ['member', 'is refused with an unknown code', 60, upgraded.message, { body: upgraded }],
  ])(
    'of a %s whose login %s is asked for once by all, and anew after %s seconds',
    async (name, _, seconds, text, how) => {
      await signInAs(name)
      const path = name === 'member' ? '/app/customer/login' : '/app/employee/login'
      expireTokens(app.world)
      app.world.log.length = 0
      // The infinite delay holds the login back until `answer()` is called. So both lists and the
      // action find the token expired while the same login is under way.
      const answer = app.world.answer(path, { ...how, delay: Infinity })
      const lists = [useLoad(ask), useLoad(ask)]
      const action = useAction(ask)
      const isDone = action.run()
      await vi.waitFor(() =>
        expect([app.sent('/app/goods/hot/list').length, app.sent(path).length]).toEqual([3, 1]),
      )
      answer()
      expect(await isDone).toBe(false)
      expect(toasts[0]?.text).toBe(text)
      await vi.waitFor(() => expect(lists.map(({ failure }) => failure.value)).toEqual([text, text]))

      const failed = Date.now()
      // Half of the pause: 2.5 of 5 seconds, or 30 of 60. The reload starts here, but its answer
      // comes only when the pause is over. It still fails with the old text and without a login,
      // whereas the load that starts after it sends the second login and succeeds.
      setNow(failed + seconds * 500)
      const late = app.world.answer('/app/goods/hot/list', { delay: Infinity })
      const loaded = lists[0]!.load()
      await vi.waitFor(() => expect(app.sent('/app/goods/hot/list')).toHaveLength(4))
      setNow(failed + seconds * 1000)
      late()
      await loaded
      expect([lists[0]!.failure.value, app.sent(path).length, questions.length]).toEqual([text, 1, 0])
      await lists[0]!.load()
      expect([lists[0]!.failure.value, app.sent(path).length, findView('identify')]).toEqual([
        '',
        2,
        undefined,
      ])
    },
  )

  test('is renewed again once a login that was refused for a while has been accepted', async () => {
    await signInAs('seller')
    // The prepared answer serves one request. The refresh then gets the usual reply, although the
    // pause after the refusal is still running, and its success ends that pause: the next renewal
    // works with no change of the clock.
    app.world.answer('/app/employee/login', { body: { code: -1, message: '系统繁忙', content: null } })
    expect(await renewToken()).toBe(false)
    expect(await refreshRightsByLogin('achievement')).toBe(true)
    expect(await renewToken()).toBe(true)
  })

  test('is renewed again at once when the clock was set back after a refusal', async () => {
    await signInAs('seller')
    app.world.answer('/app/employee/login', { body: busy })
    expect(await renewToken()).toBe(false)
    // One hour back puts the refusal in the future. A rule that only waits until 60 seconds after
    // it would block renewals for 3,660 seconds.
    setNow(Date.now() - 3_600_000)
    expect(await renewToken()).toBe(true)
  })

  test('of a login by text message ends with the code: lists say so, and not that a code is wrong', async () => {
    await signInAs('member')
    // The back-end refuses this code, as in the table of refused logins. The user hasn't typed a
    // code now, so a message about a wrong one would make no sense to them.
    await saveCredential({ kind: 'memberCode', fields: { mobile: '13800000006', password: '1' } })
    expireTokens(app.world)
    const list = useLoad(ask)
    await vi.waitFor(() => expect(list.failure.value).toBe('登录已过期，请重新登录！'))
  })

  test.each([
    ['another user has signed in', () => signInAs('member')],
    ['the user has signed out', endSession],
    [
      'the credential of another account was chosen',
      () => saveCredential({ kind: 'staffAccount', fields: { name: 'head', password } }),
    ],
  ])('of a late answer is ignored when %s', async (_, change) => {
    await signInAs('seller')
    const answer = app.world.answer('/app/employee/login', { delay: Infinity })
    const renewal = renewToken()
    // The first request is the login of `signInAs`, because the log isn't emptied here. The second
    // is the renewal, which now waits for its answer.
    await vi.waitFor(() => expect(app.sent('/app/employee/login')).toHaveLength(2))
    await change()
    const token = getToken()
    answer()
    await renewal
    expect(getToken()).toBe(token)
  })

  test('is not renewed with the credential of an account that has not signed in yet', async () => {
    await signInAs('seller')
    await saveCredential({ kind: 'staffAccount', fields: { name: 'head', password } })
    // A renewal with this credential would give the seller's session the token of another account.
    await expect(renewToken()).resolves.toBe(false)
  })
})

test('a rights refresh brings the new role', async () => {
  const user = await signInAs('seller')
  const { people } = await import('../../../backend/company/people')
  // Changes the record in the back-end after the login, so the app can learn of the new role only
  // by signing in again.
  people(app.world)[0]!.user.sellerType = 'MANAGER'
  await expect(refreshRightsByLogin('achievement')).resolves.toBe(true)
  expect(store.get('sellerType')).toBe('MANAGER')
  expect(currentUser()).toEqual({ ...user, sellerType: 'MANAGER' })
})

// The limit is 7,776,000 seconds, or 90 days of 86,400, and the last second still counts. Going on
// within the limit leaves the stamp as it was, so using the app doesn't prolong the time. A
// missing stamp and the login screen start it anew.
test.each([
  ['index', undefined, true, 'now'],
  ['index', 7_776_000, true, 'before'],
  ['index', 7_776_001, false, 'before'],
  ['login', 7_776_001, true, 'now'],
])('staff on %s whose last login is %s seconds ago may go on: %s', (viewId, age, answer, stamp) => {
  // The clock runs in milliseconds and the stamp is in seconds, hence the three zeros fewer below.
  setNow(2_000_000_000_000)
  if (age) store.set('overDateLogin', String(2_000_000_000 - age))
  expect(requireRecentLogin(viewId)).toBe(answer)
  expect(store.get('overDateLogin')).toBe(String(2_000_000_000 - (stamp === 'now' ? 0 : age!)))
})

test('staff in another store begin without the customers and drafts of the last one', async () => {
  await signInAs('seller')
  // The first round moves the seller to store 299 and loses the customer. The second stays there
  // and keeps him, so the change of store is what counts, as the user is the same.
  for (const [storeId, isLeft] of [
    [299, false],
    [299, true],
  ] as const) {
    store.set('customerInfo', { cusId: 102, identityType: '2' })
    await signInAs('seller', { storeId })
    expect(store.record('customerInfo') !== undefined).toBe(isLeft)
  }
})

test('signing out removes the user and what he was working on, and keeps what belongs to the phone', async () => {
  await signInAs('finance')
  const kept: Partial<Stored> = {
    SURL: 'x',
    lauchFlag: 'true',
    fingerprint: 'x',
    goodlists: [],
    giftList: [],
  }
  fillStore(kept)
  const own = [
    'customerInfo',
    'cartNums',
    'materialList',
    '$addressStorage',
    'mobile',
    'cooperateSignInfo',
    'cashWarrantCodeInfo',
  ] as const
  for (const key of own) store.set(key, '1')
  endSession()
  await store.written()
  const left = Object.keys(localStorage).map(key => key.replace('CapacitorStorage.', ''))
  // The lists must match exactly, so a new key that outlives a sign-out has to be added here. The
  // login itself has written the last two. Both sides are sorted because the order of keys in
  // `localStorage` isn't defined.
  expect(left.filter(key => !key.startsWith('_')).toSorted()).toEqual(
    [...Object.keys(kept), 'locationLoginList', 'overDateLogin'].toSorted(),
  )
  expect(isVisitor()).toBe(true)
})

test('a saved account is one entry however its name is written', async () => {
  const user = await signInAs('seller')
  await signInAs('head')
  // Saving under another spelling replaces the entry along with its spelling and password. The
  // next call only changes the owner's name, so `head` stays in lower case.
  await saveAccount({ name: 'SELLER', password: toBase64('新密码') }, user)
  saveAccountOwnerName({ number: 'Head', name: '陈明' })
  expect(savedAccounts().map(({ account, name }) => [account, name])).toEqual([
    ['SELLER', '林晓'],
    ['head', '陈明'],
  ])
  // Chinese characters show that the way through Base64 and back keeps text beyond Latin-1, which
  // a bare `btoa` rejects.
  expect(await decryptPassword(savedAccounts()[0]!)).toBe('新密码')
})

test.each([
  ['重庆', '渝北店'],
  ['河南省', '郑东店'],
  ['广东省', '高新旗舰店'],
])('a visitor who chooses %s sees the store %s', async (province, storeName) => {
  await switchVisitorProvince(province, { mustBeOpen: () => {} })
  // The login is made with what the store holds, so the choice of a province must be part of the
  // stored credential. The user id is 1 for every province here, and only the store differs.
  const login = await readCredential()
  expect((await requestLogin(login!)).envelope.content).toMatchObject({ userId: 1, storeName })
  expect(isVisitor()).toBe(true)
})

test.each([
  [undefined, 'release'],
  ['http://old.example', 'release'],
  ['http://old-test.example', 'test'],
  ['http://192.168.1.5:8080', 'http://192.168.1.5:8080'],
])('the stored server address %s becomes %s at start', (before, after) => {
  Object.assign(settings, {
    retiredRelease: ['http://old.example'],
    retiredTest: ['http://old-test.example'],
  })
  if (before) store.set('SURL', before)
  migrateStoredSettings()
  const names = { release: settings.releaseServerUrl, test: settings.testServerUrl }
  // `release` and `test` stand for the current addresses in the settings. Any other expected value
  // is taken literally, as for the last row, whose address isn't on a retired list and is kept.
  expect(settings.serverUrl).toBe(names[after as 'release'] ?? after)
})

test('what a build for trials has left on the phone is no address for a release', () => {
  store.set('SURL', `${location.origin}/servers/trial`)
  // In this mode an address on the app's own origin isn't kept, although it is on no retired list
  // either.
  vi.stubEnv('MODE', 'production')
  migrateStoredSettings()
  expect(settings.serverUrl).toBe(settings.releaseServerUrl)
})
