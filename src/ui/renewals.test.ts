/*
 * Opens small screens in the test app and checks what becomes of a user's step while the data on
 * the screen is being renewed, has changed or has failed to load. `show` fills the queue `answers`
 * before a screen opens, `ask` takes from it, and `late` puts in an answer that hangs.
 * `tellChange` and `tellChangeByOthers` start the renewals. Results are read from `act`, `steps`
 * and the toasts. This state is shared, so a test must set or clear what it uses.
 */
import { h, watchEffect } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { screen, waitUntilSettled, startTestApp } from '../../test/app'
import { tellChange, tellChangeByOthers } from '@/core/server/changes'
import { toastSuccessUnlessSeenSoon } from '@/core/server/success'
import { Refusal, TransportFailure } from '@/core/server/request'
import { useRecordChangeCheck } from '@/core/server/shared-record'
import { useAction, useLoad } from '@/core/server/work'
import { questions, toast, toasts } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { closeView, openByPath } from '@/platform/views'
import ActionButtons from './ActionButtons.vue'
import { usePagedList } from './paged-list'

// These tests show records and lists that could not be renewed, and what happens to the user's next action.

/** The answers of the server, in their order. The last one is repeated. */
let answers: unknown[]
/**
 * The answer is taken when the request starts, so the order of the requests decides which one gets
 * it, even if an earlier one still waits. An `Error` is thrown, also when a promise delivers it.
 */
async function ask() {
  const answer = await (answers.length > 1 ? answers.shift() : answers[0])
  if (answer instanceof Error) throw answer
  return answer as string[]
}
const act = vi.fn(async () => {})
// `void` drops the mock that `mockClear` returns: Vitest would take a returned function for a
// clean-up and call it after the test.
beforeEach(() => void act.mockClear())

/**
 * Returns a screen that loads an answer of the server. Its button "确定" runs an action that depends on this answer, and
 * "刷新" loads the answer again.
 */
const stepAfter = (useShown: () => { refresh?: () => unknown; failure: unknown }) => {
  const setup = () => {
    const { refresh } = useShown()
    const { run } = useAction(act, { changes: 'contract' })
    return () => [h('button', { onClick: run }, '确定'), h('button', { onClick: refresh }, '刷新')]
  }
  return page(async () => ({ default: { setup } }))
}
registerScreens({
  record: stepAfter(() => useLoad(ask, { follows: 'contract' })),
  readFirst: stepAfter(() => useLoad(ask, { follows: 'contract', isSecondary: true })),
  list: stepAfter(() => usePagedList(async () => ({ list: await ask() }), { follows: 'contract' })),
  other: page(async () => ({ default: { render: () => '' } })),
})

/**
 * The queue must be filled before `open`, because the screens ask while they open.
 */
async function show(view: string, ...answered: unknown[]) {
  answers = answered
  const { open, user } = await startTestApp()
  const shown = await open({ view } as never)
  await waitUntilSettled()
  const tap = async (name = '确定') => {
    await user.click(shown.getByText(name))
    await waitUntilSettled()
  }
  return { tap }
}
/** Makes the server wait with its answer. The returned function sends the answer. */
function late(answer: unknown) {
  // The next request hangs until the returned function is called; later ones get the same answer
  // at once. After `show`, this holds up a renewal instead of the first load.
  let come = () => {}
  answers = [new Promise(resolve => (come = () => resolve(answer))), answer]
  return () => {
    come()
    return waitUntilSettled()
  }
}
const said = () => toasts[0]?.text
const none = new Refusal({ code: -1, message: '没有记录' })
const cutOff = new TransportFailure('abort')

test.each(['record', 'list'])(
  'a %s that the server refuses because there is none locks nobody out',
  async view => {
    const { tap } = await show(view, none)
    tellChangeByOthers('contract')
    await tap()
    expect(act).toHaveBeenCalledOnce()
  },
)

test.each(['record', 'list'])(
  'a %s is asked for once after a step that changes several records',
  async view => {
    await show(view, ['a'], cutOff, ['b'], ['c'])
    for (const id of [1, 2]) tellChangeByOthers('contract', id)
    await waitUntilSettled()
    // Opening used `['a']` and the renewal used `cutOff`. A second request for the two changes, or
    // a retry, would have taken `['b']` and left `[['c']]`.
    expect(answers).toEqual([['b'], ['c']])
  },
)

test.each(['record', 'list'])(
  'whoever waits for a %s that is on its way reads why his step ends',
  async view => {
    const { tap } = await show(view, ['a'])
    const come = late(['b'])
    tellChangeByOthers('contract')
    await tap()
    await come()
    expect([said(), act.mock.calls.length]).toEqual(['内容已更新，请核对后再操作！', 0])
    await tap()
    expect(act).toHaveBeenCalledOnce()
  },
)

test.each(['record', 'list'])(
  'of a %s that failed while he was elsewhere the user reads when he comes back, and goes on',
  async view => {
    // Prepared before `show`, so the first load itself hangs and fails while the user is on
    // `other`. `...answers` hands the pending promise and then `cutOff` to `show`.
    const come = late(cutOff)
    const { tap } = await show(view, ...answers)
    openByPath({ view: 'other' })
    await come()
    expect(said()).toBeUndefined()
    closeView('other')
    await waitUntilSettled()
    expect(said()).toBe('网络连接中断，请重试！')
    await tap()
    expect(act).toHaveBeenCalledOnce()
  },
)

test('of several answers to the same question none is shown that is older than a change', async () => {
  let shown: unknown
  const useShown = () => {
    const { data, load, failure } = useLoad(ask, { follows: 'contract', question: () => 'the same' })
    watchEffect(() => (shown = data.value))
    return { refresh: load, failure }
  }
  registerScreens({ asked: stepAfter(useShown) })
  const { tap } = await show('asked', 'a')
  // Queues three open promises behind the used `'a'`, which the `shift` below removes: the taps
  // then ask for `'b'` and `'c'`, the change for `'d'`.
  const come = ['b', 'c', 'd'].map(answer => {
    let come = () => {}
    answers.push(new Promise(resolve => (come = () => resolve(answer))))
    return () => come()
  })
  answers.shift()
  await tap('刷新')
  await tap('刷新')
  const states = []
  // `'b'` arrives before the change and is shown. `'c'` was asked for before the change but
  // arrives after it, so `'b'` stays until `'d'` comes.
  for (const next of [come[0]!, () => tellChangeByOthers('contract'), come[1]!, come[2]!]) {
    next()
    await waitUntilSettled()
    states.push(shown)
  }
  expect(states).toEqual(['b', 'b', 'b', 'd'])
})

interface Line {
  id: number
  state: string
}
/** The lines on which the actions have run. */
const steps: Line[] = []
/**
 * Tells the change itself, so a tap on a line also starts a renewal of the list that shows it.
 */
async function change(line: Line) {
  steps.push(line)
  tellChange('contract', line.id)
}
const isOpen = ({ state }: Line) => state !== 'closed'
const useLines = () => ({
  list: usePagedList(async () => ({ list: (await ask()) as unknown as Line[] }), {
    follows: 'contract',
    key: ({ id }) => id,
  }),
  ...useAction(change, { changes: ({ id }) => ['contract', id] }),
})
/** A screen with a list. Each line that isn't closed has a button, and the button "通过" decides about the first line. */
registerScreens({
  lines: page(async () => ({
    default: {
      setup() {
        const { list, run } = useLines()
        // A function, because the list can be renewed while `decide` waits: after
        // `mustBeUnchanged` it reads the line that is first by then.
        const first = () => list.items.value[0]
        const mustBeUnchanged = useRecordChangeCheck(list, { seen: () => first()?.state, text: '已变更' })
        const { run: decide } = useAction(
          async () => {
            await mustBeUnchanged()
            steps.push(first()!)
          },
          { changes: () => ['contract', first()!.id] },
        )
        return () => [
          ...list.items.value.map(line =>
            h(
              'p',
              { key: line.id },
              isOpen(line) ? h('button', { onClick: () => run(line) }, `${line.id}号`) : '完',
            ),
          ),
          h('button', { onClick: decide }, '通过'),
        ]
      },
    },
  })),
})

const lines = (...states: string[]) => states.map((state, place) => ({ id: place + 1, state }))

test.each([
  ['the same line waits for the new state, and goes on with that', '1号', ['paid', 'new'], ['paid']],
  ['another line waits for nothing', '2号', ['closed', 'new'], ['new']],
  [
    'a line that has gone ends, and the user reads why',
    '1号',
    ['closed', 'new'],
    ['内容已更新，请核对后再操作！'],
  ],
  ['the record on which others have decided meanwhile ends', '通过', ['paid', 'new'], ['已变更']],
])('after a change of his own, a step with %s', async (_, button, states, outcome) => {
  const { tap } = await show('lines', lines('new', 'new'))
  steps.length = 0
  const come = late(lines(...states))
  // This tap runs `change`, whose renewal now hangs. `steps` is cleared after it, so that what
  // follows in `steps` comes from the second tap.
  await tap('1号')
  steps.length = 0
  await tap(button)
  const wasWaiting = !steps.length
  await come()
  // Gives the state of the line on which the step ran, or else the toast that ended it. With
  // `['paid', 'new']`, `1号` waits and then runs on `paid`; with `['closed', 'new']` its button
  // goes and the toast appears.
  expect([wasWaiting, steps[0]?.state ?? said()]).toEqual([button !== '2号', ...outcome])
})

test.each(['', 1])(
  'a step goes on with the line that was tapped, though others are numbered %j, too',
  async id => {
    const all = ['closed', 'new'].map(state => ({ id, state }))
    const { tap } = await show('lines', all)
    // The copies are new objects, so the tapped line can't be recognised by identity after the
    // renewal, and its number fits the closed line as well.
    const come = late(all.map(line => ({ ...line })))
    tellChange('contract')
    await tap(`${id}号`)
    await come()
    expect(steps.at(-1)?.state).toBe('new')
  },
)

registerScreens({
  asking: page(async () => ({
    default: {
      setup() {
        const { list, run } = useLines()
        const actions = ({ id }: Line) => [
          { id: 'pass', text: `${id}号通过`, question: { text: '确认通过吗？' } },
        ]
        return () =>
          list.items.value.map(line =>
            h(ActionButtons, { key: line.id, actions: actions(line), onAct: () => run(line) }),
          )
      },
    },
  })),
})

test('a line that goes while the user is asked about it ends the step, though the next line takes its place', async () => {
  const all = lines('new', 'new')
  const { tap } = await show('asking', all)
  steps.length = 0
  await tap('1号通过')
  answers = [all.slice(1)]
  tellChangeByOthers('contract')
  await waitUntilSettled()
  questions[0]!.answer('yes')
  await waitUntilSettled()
  expect([said(), steps]).toEqual(['内容已更新，请核对后再操作！', []])
})

test('a step that reads the record by itself waits for no earlier answer', async () => {
  const { tap } = await show('readFirst', ['a'])
  // The returned function is left unused, so this renewal never ends: `act` can run only if the
  // step doesn't wait for it.
  late(['b'])
  tellChangeByOthers('contract')
  await tap()
  expect(act).toHaveBeenCalledOnce()
})

test('a change and the return to the screen ask once, however soon that fails', async () => {
  const load = vi.fn(async () => 'a')
  registerScreens({
    once: page(async () => ({
      default: { setup: () => (useLoad(load, { follows: 'contract' }), () => '') },
    })),
  })
  await show('once')
  openByPath({ view: 'other' })
  await waitUntilSettled()
  load.mockRejectedValue(cutOff)
  // Nothing is awaited between the return and the two changes, so they fall together. One call at
  // the opening and one for all three make 2; the failure must not cause a third.
  closeView('other')
  tellChange('contract', 1)
  tellChange('contract', 2)
  await waitUntilSettled()
  expect(load).toHaveBeenCalledTimes(2)
})

test('whoever refreshes a screen whose parts have all failed asks for each once', async () => {
  // Separate mocks count the requests of each part, while both draw on one queue: two failures at
  // the opening, then `[]` for the refresh.
  const parts = [vi.fn(ask), vi.fn(ask)]
  const setup = () => {
    const loads = parts.map(part => useLoad(part))
    return () => h('button', { onClick: () => loads.forEach(({ load }) => load()) }, '刷新')
  }
  registerScreens({ parts: page(async () => ({ default: { setup } })) })
  const { tap } = await show('parts', cutOff, cutOff, [])
  await tap('刷新')
  for (const part of parts) expect(part).toHaveBeenCalledTimes(2)
})

const come: ((answer: string) => void)[] = []
registerScreens({
  twice: page(async () => ({
    default: {
      setup() {
        const ask = () => new Promise<string>(resolve => come.push(resolve))
        const { data, load } = useLoad(ask, { follows: 'contract', question: () => 'all' })
        return () => h('button', { onClick: () => load() }, `答：${data.value}`)
      },
    },
  })),
})

test.each([
  ['is shown until the newest comes', false],
  ['is not shown after a change', true],
])('the first answer to a question asked twice %s', async (_, isChanged) => {
  come.length = 0
  const { tap } = await show('twice')
  await tap('答：undefined')
  if (isChanged) tellChangeByOthers('contract')
  await waitUntilSettled()
  // Opening made request 0 and the tap made request 1. The older answer may fill the wait, but
  // after a change it is out of date and `undefined` stays.
  come[0]!('1')
  await waitUntilSettled()
  screen.getByText(isChanged ? '答：undefined' : '答：1')
  come.at(-1)!('2')
  await waitUntilSettled()
  screen.getByText('答：2')
})

test('what waits until it is asked for follows no change before', async () => {
  const load = vi.fn(async () => 'a')
  const waiting = { setup: () => (useLoad(load, { follows: 'contract', later: true }), () => '') }
  registerScreens({ waiting: page(async () => ({ default: waiting })) })
  await show('waiting')
  tellChangeByOthers('contract')
  await waitUntilSettled()
  expect(load).not.toHaveBeenCalled()
})

test('no step overtakes a list that the user refreshes because it could not be renewed', async () => {
  const { tap } = await show('list', ['a'], cutOff)
  tellChangeByOthers('contract')
  await waitUntilSettled()
  // The renewal has already failed, so it is the user's own refresh that hangs. The step tapped
  // after it must wait, too.
  const come = late(['b'])
  await tap('刷新')
  await tap()
  await come()
  expect([said(), act.mock.calls.length]).toEqual(['内容已更新，请核对后再操作！', 0])
})

test.each([
  ['fails', ['a'], cutOff],
  ['is refused', none, none],
])(
  'a change without words of its own is told where the user is when the new state %s',
  async (_, was, is) => {
    await show('record', was)
    openByPath({ view: 'record', id: 'above' })
    await waitUntilSettled()
    // From here on no request succeeds, so the screen can't show the result of the change. The
    // toast must then report the success, not the failed renewal.
    answers = [is]
    toastSuccessUnlessSeenSoon()
    tellChangeByOthers('contract')
    await waitUntilSettled()
    expect(said()).toBe('操作成功')
  },
)

test('where no screen shows the new state he reads it, too, and never in place of a later failure', async () => {
  await show('other')
  toastSuccessUnlessSeenSoon()
  tellChangeByOthers('contract')
  await vi.waitFor(() => expect(said()).toBe('操作成功'))
  vi.useFakeTimers()
  toastSuccessUnlessSeenSoon()
  toast('请选择客户！')
  vi.advanceTimersByTime(1000)
  // After another change, the app waits 1.5 seconds again before it shows the message.
  toastSuccessUnlessSeenSoon()
  vi.advanceTimersByTime(1000)
  // 2 seconds have passed since the first call, whose message was due after 1.5. The second call,
  // made after 1 second, has put it off to 2.5.
  expect(said()).toBe('请选择客户！')
  vi.advanceTimersByTime(1000)
  expect(said()).toBe('操作成功')
  toastSuccessUnlessSeenSoon()
  toast('请选择客户！')
  // The message would be due by now, but a toast that came after the change must not be replaced
  // by it.
  vi.advanceTimersByTime(2000)
  expect(said()).toBe('请选择客户！')
  vi.useRealTimers()
  answers = [cutOff]
  openByPath({ view: 'record' })
  await waitUntilSettled()
  expect(said()).toBe('网络连接中断，请重试！')
})
