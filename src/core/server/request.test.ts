/*
 * Checks the way of a request from `post` up to what the user reads, with a test server whose
 * answers are set per path. The first tests cover the reading of answers, the texts for failures
 * and the fields sent. The later ones cover `useLoad`, which drops answers that are out of date,
 * and `useAction`, which guards against double taps, reports failures and tells other screens of
 * changes. Answers with an endless delay stay open until the test releases them or the request
 * times out.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { readAlert, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { registerScreens } from '@/platform/screens'
import { alert, askYesOrNo, isAppCovered, questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, openByPath } from '@/platform/views'
import { listenToChanges } from './changes'
import { failureText, post, Refusal, postAllowingRefusal, readWithFreshToken } from './request'
import { me } from '../user'
import { useAction, useLoad } from './work'

// One test below installs fake timers. Left in place, they would keep the `setTimeout` of later
// tests from firing.
afterEach(() => void vi.useRealTimers())

const path = '/app/city/list'

// The order of checks in `failureText` decides. A 502 takes the fallback before the body is looked
// at; otherwise a message from the server wins, and one with 过期 also gets the request to log in
// again. Without a message, a 404 has its own text even though a fallback is given, while a 500
// takes the fallback.
test.each([
  [{ status: 500, body: { message: '库存不足' } }, '库存不足'],
  [{ status: 500 }, '获取失败'],
  [{ status: 404, body: { message: 'TOKEN过期' } }, 'TOKEN过期，请重新登录！'],
  [{ status: 404 }, '网络链接异常：404，请联系开发人员！'],
  [{ status: 502 }, '获取失败'],
  [{ body: '<html>busy</html>' }, '请求参数错误，请联系开发人员！'],
  [{ body: { code: -1, message: '余额不足' } }, '余额不足'],
  [{ body: { code: -1, message: '' } }, '获取失败'],
])('%j reads "%s"', async (answer, text) => {
  const { world } = await startTestApp()
  world.answer(path, answer)
  const failure = await post(path).catch((error: unknown) => error)
  expect(failureText(failure, '获取失败')).toBe(text)
})

test('a code that comes as text counts like the number', async () => {
  const { world } = await startTestApp()
  world.answer(path, { body: { code: '0', content: ['贵阳市'] } })
  expect(await post(path)).toEqual(['贵阳市'])
  // `Number('')` is 0 in JavaScript, so a plain conversion would take an empty code for a success.
  world.answer(path, { body: { code: '', content: ['贵阳市'] } })
  await expect(post(path)).rejects.toThrow(Refusal)
})

test('an empty text in place of an answer is none', async () => {
  const { world } = await startTestApp()
  world.answer(path, { body: { code: 0, content: '' } })
  expect(await post(path)).toBeUndefined()
})

test('a message that is a number can be read', async () => {
  const { world } = await startTestApp()
  world.answer(path, { body: { code: -1, message: 5003 } })
  // `post` would throw at code -1; this call hands over the envelope, so its message can be shown
  // as it came.
  const { envelope } = await postAllowingRefusal(path)
  void alert(envelope.message!)
  expect(await readAlert()).toBe('5003')
})

test('a server that does not answer in time, and a network that is gone', async () => {
  const { world } = await startTestApp()
  // The fake clock must be in place before the request starts, or its 30-second limit would run on
  // the real one.
  vi.useFakeTimers()
  world.answer(path, { delay: Infinity })
  const failure = post(path).catch((error: unknown) => error)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(failureText(await failure)).toBe('网络连接超时，请重试！')

  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  expect(failureText(await post(path).catch((error: unknown) => error))).toBe('网络连接中断，请重试！')
})

test('fields travel as a form, with the stored token; what is undefined stays out', async () => {
  const { world } = await startTestApp()
  store.set('oldToken', 'abc')
  // The number becomes text and `null` an empty field, while the `undefined` one is left out. What
  // the server answers doesn't matter here, so failures are swallowed.
  await post(path, { page: 1, name: '漆 & 油', storeId: undefined, brandId: null }).catch(() => {})
  await post('/app/customer/login', {}, { token: false }).catch(() => {})
  expect(world.log).toEqual([
    { path, fields: { page: '1', name: '漆 & 油', brandId: '' }, token: 'abc' },
    { path: '/app/customer/login', fields: {}, token: undefined },
  ])
  // Both requests above count as faults of the test world; `splice` takes them out while counting
  // them.
  expect(world.faults.splice(0)).toHaveLength(2)
})

test('a screen shows the answer to its newest question, and none after it has closed', async () => {
  await startTestApp()
  // Holds the `resolve` of the questions in the order asked, so that the test can answer them in
  // another order: 1 before 0, and 2 after the view has closed.
  const answers: ((text: string) => void)[] = []
  let shown!: ReturnType<typeof useLoad<string>>
  const Asking = defineComponent(() => {
    shown = useLoad(() => new Promise<string>(resolve => answers.push(resolve)))
    return () => shown.data.value
  })
  registerScreens({ asking: { load: async () => ({ default: Asking }), popup: false, settings: {} } })
  openByPath({ view: 'asking' })
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  void shown.load()
  answers[1]!('new')
  await vi.waitFor(() => expect(shown.data.value).toBe('new'))
  answers[0]!('old')
  void shown.load()
  closeView('asking')
  await vi.waitFor(() => expect(document.querySelector('[data-view=asking]')).toBeNull())
  answers[2]!('late')
  // A dropped answer changes nothing that could be waited for. A timer runs after the pending
  // promise callbacks, so a late answer would have been shown by then.
  await new Promise(resolve => setTimeout(resolve))
  expect(shown.data.value).toBe('new')
})

test('one tap is one order: an action runs once at a time, and says what went wrong', async () => {
  const { world, sent } = await startTestApp()
  const { run, busy } = useAction(() => post(path))
  const answer = world.answer(path, { delay: Infinity, body: { code: -1, message: '下单失败' } })
  // The three calls start before any answer can come. The first sends the request; the other two
  // end with `false` at once or with it, but send nothing.
  const outcomes = [run(), run(), run()]
  // Read without an `await` in between: the cover has to be there in the same tick as the tap, or
  // a second tap could slip through.
  expect([busy.value, isAppCovered.value]).toEqual([true, true])
  // The focus has left the field, so an open keyboard can no longer type into it.
  await vi.waitFor(() => expect(document.activeElement?.getAttribute('role')).toBe('progressbar'))
  answer()
  expect(await Promise.all(outcomes)).toEqual([false, false, false])
  expect([busy.value, isAppCovered.value]).toEqual([false, false])
  expect(sent(path)).toHaveLength(1)
  expect(toasts[0]?.text).toBe('下单失败')

  world.answer(path, { status: 502 })
  await run()
  expect(toasts[0]?.text).toBe('操作失败，请重试！')
})

test('what an action asks the user right away lies above its cover', async () => {
  const done = useAction(() => askYesOrNo('确定？')).run()
  await vi.waitFor(() => expect(questions).toHaveLength(1))
  // A cover over the question would keep the user from answering it, and the action would wait
  // forever.
  expect(isAppCovered.value).toBe(false)
  questions[0]!.answer('yes')
  await done
})

// After a 502 or an unreadable page nobody knows whether the change was made. A 404 or a refusal
// is taken as a plain no, so nothing is loaded and nothing asked.
test.each([
  [{ status: 502 }, true],
  [{ body: '<html>busy</html>' }, true],
  [{ status: 404 }, false],
  [{ body: { code: -1, message: '已删除' } }, false],
])('after the answer %j to a change, what is true is loaded first: %s', async (answer, isUnclear) => {
  const { world } = await startTestApp()
  // Runs during the reload: the user must not reach the old state while the new one is on its way.
  const reload = vi.fn(async () => expect(isAppCovered.value || questions.length > 0).toBe(true))
  world.answer(path, answer)
  expect(await useAction(() => post(path), { unanswered: reload }).run()).toBe(false)
  expect([reload.mock.calls.length, questions.length]).toEqual(isUnclear ? [1, 1] : [0, 0])
})

// What counts is whether a request was sent outside `sendReadOnlyRequest`. The login that replaces
// an expired token goes through it too, so the third case stays at 0. The last case sends nothing
// at all: the refusal alone is enough to tell the screens.
test.each([
  ['after an action that has sent something all screens are told', () => post(path), 1],
  ['after one that has only read they are not', () => readWithFreshToken(() => post(path)), 0],
  [
    'nor where a login had expired',
    async () => {
      await signInAs('member')
      store.set('oldToken', 'expired')
      // `me()` stands inside the callback because the repeated request has to name the user anew.
      await readWithFreshToken(() => post('/app/user/message/unread/number', me()))
    },
    0,
  ],
  ['unless that was refused', () => Promise.reject(new Refusal({ code: -1 })), 1],
])('%s', async (_, action, times) => {
  await startTestApp()
  const heard = vi.fn()
  const stop = listenToChanges(heard)
  await useAction(action, { changes: 'order' }).run()
  stop()
  expect(heard).toHaveBeenCalledTimes(times)
})

// The 500 brings no message, so `failureText` would use a fallback if it got one. That the first
// case reads the line about the connection shows that an action with `changes` withholds its
// fallback when a mere read fails.
test.each([
  ['changes something names the line', 'order', '网络链接异常：500，请联系开发人员！'],
  ['only asks says what it could not get', undefined, '获取项目失败！'],
] as const)('a question that fails in an action that %s', async (_, changes, text) => {
  const { world } = await startTestApp()
  world.answer(path, { status: 500 })
  await useAction(() => readWithFreshToken(() => post(path)), { changes, fallback: '获取项目失败！' }).run()
  expect(toasts[0]?.text).toBe(text)
})

test('a fault of the app itself is told to the user and logged', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const fault = new TypeError('x is undefined')
  const fail = () => Promise.reject(fault)
  expect(await useAction(fail, { fallback: '保存失败' }).run()).toBe(false)
  expect(toasts[0]?.text).toBe('保存失败')
  // With `later`, nothing is loaded before `load()` is called; otherwise the fault would be logged
  // a third time.
  const { load, failure } = useLoad(fail, { later: true })
  await load()
  expect(failure.value).toBe('操作失败，请重试！')
  expect(logged.mock.calls).toEqual([[fault], [fault]])
})
