/*
 * Runs the view stack inside a test app and checks which views are open, who can be seen and what
 * reaches them. The screens registered here all show one small component, which writes its starts,
 * events and timer ticks to `heard` and puts its `useView` object into `views`. A test opens views
 * through the functions of `./views`, lets the fake clock run with `settle`, then compares `heard`
 * or the ids in `viewStack`. Calls that need a mounted component, such as `onBack` or `reply`, go
 * through `views`, so the view must have settled first.
 */
import { defineComponent, h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { toasts } from './dialogs'
import { preloadScreens, registerScreensLater, registerScreens, type Screen } from './screens'
import { useView } from './use-view'
import {
  askPopup,
  closeView,
  findView,
  sendEvent,
  goBack,
  notAvailableText,
  addPermanentView,
  openByPath,
  restartView,
  replyAndClose,
  showPermanentView,
  viewStack,
  topView,
  visibleViews,
} from './views'

// What the test's screens report: their starts, events and timers.
let heard: string[] = []
/**
 * The loader of `page/late` puts its resolver here, so a test decides when that screen has
 * finished loading.
 */
let loaded: Record<string, (load: () => void) => void> = {}
/**
 * Holds the newest instance for each id: a restarted view overwrites the entry when it mounts,
 * while a variable taken earlier still refers to the old instance.
 */
const views: Record<string, ReturnType<typeof useView>> = {}

const Notebook = defineComponent(() => {
  const view = useView()
  views[view.id] = view
  // Setup runs once for each mounted instance, so one such line means one start. A view that just
  // comes to the front adds none.
  heard.push(`${view.id} starts ${JSON.stringify(view.extras)} from ${view.opener}`)
  const text = ref('')
  for (const event of ['refresh', 'updateData'] as const)
    view.on(event, detail => heard.push(`${view.id} ${event} ${JSON.stringify(detail)}`))
  view.every(1000, () => heard.push(`${view.id} ticks`))
  return () =>
    h('input', {
      value: text.value,
      onInput: (event: Event) => (text.value = (event.target as HTMLInputElement).value),
    })
})
const ready = async () => ({ default: Notebook })
const later = () =>
  new Promise<{ default: typeof Notebook }>(resolve => (loaded.late = () => resolve({ default: Notebook })))
const screen = (load: Screen['load'], popup = false): Screen => ({ load, popup, settings: {} })
registerScreens({
  'page/a': screen(ready),
  'page/b': screen(ready),
  'page/late': screen(later),
  picker: screen(ready, true),
})

/**
 * Long enough for the zero-delay timers of `sendEvent` and for screens whose loader resolves at
 * once, yet far shorter than the 1000 ms between two ticks, so the ticks stay out of `heard`.
 */
const settle = () => vi.advanceTimersByTimeAsync(20)
const stacked = () => viewStack.map(view => view.id)

beforeEach(async () => {
  vi.useFakeTimers()
  heard = []
  loaded = {}
  await startTestApp()
})
afterEach(() => vi.useRealTimers())

test('a view has the id asked for, or its page’s name, and keeps its own copy of the extras given', async () => {
  const order = { lines: [1, 2] }
  openByPath({ view: '../../page/a', extrasobj: { order, note: null } }, 'caller')
  // The id `second` is still free, so `create` adds no number to it. In the next call `a` is
  // taken, and the count starts at 2: `a-2`.
  openByPath({ view: '/page/a', id: 'second', create: true })
  openByPath({ view: 'page/a?center=104,30', create: true })
  // Changes the caller's object before the screen has mounted. The start must still report
  // `[1,2]`, which proves that the extras were copied on opening.
  order.lines.push(3)
  await settle()
  expect(stacked()).toEqual(['a', 'second', 'a-2'])
  expect(heard).toEqual([
    'a starts {"order":{"lines":[1,2]}} from caller',
    'second starts {} from a',
    'a-2 starts {"center":"104,30"} from second',
  ])
})

test('a path without a screen says so and opens nothing', () => {
  expect(openByPath({ view: 'page/unknown' })).toBeUndefined()
  expect(stacked()).toEqual([])
})

test('a view is there at once, also before the app knows all its screens; one that leads nowhere then says so', async () => {
  openByPath({ view: 'page/a' })
  const tables = [{ 'page/early': screen(ready), question: screen(ready, true) }]
  registerScreensLater(async () => ({ default: tables }))
  openByPath({ view: 'page/early', extrasobj: { order: 1 } })
  sendEvent('early', 'refresh')
  const answer = askPopup({ view: 'question' } as never)
  openByPath({ view: 'page/unknown' })
  // `unknown` stays on the stack for now: while some screens aren't known yet, a path without a
  // declaration may still turn out to be valid.
  expect(stacked()).toEqual(['a', 'early', 'question', 'unknown'])

  await settle()
  expect(heard).toContain('early starts {"order":1} from a')
  expect(heard).toContain('early refresh undefined')
  expect(stacked()).toEqual(['a', 'early', 'question'])
  expect(toasts.map(({ text }) => text)).toEqual([notAvailableText])
  expect([...visibleViews.value].map(({ id }) => id)).toEqual(['early', 'question'])
  replyAndClose(findView('question'), 'yes')
  expect(await answer).toBe('yes')
})

test('an open id comes to the front as it is, or starts anew with other extras', async () => {
  openByPath({ view: 'page/a', extrasobj: { type: '1' } })
  openByPath({ view: 'page/b' })
  await settle()
  heard = []
  // No opener is given, so it is the top view at this moment, `b`. The open view keeps its state
  // but takes over this new opener.
  openByPath({ view: 'page/a', extrasobj: { type: '1' } })
  await settle()
  expect(stacked()).toEqual(['b', 'a'])
  expect(findView('a')?.opener).toBe('b')
  expect(heard).toEqual([])

  openByPath({ view: 'page/a', extrasobj: { type: '2' } })
  // `reOpen` restarts the view despite equal extras. Both restarts happen before anything is
  // drawn, so the first replacement never mounts and only one start is heard.
  openByPath({ view: 'page/a', extrasobj: { type: '2' }, reOpen: true })
  await settle()
  expect(heard).toEqual(['a starts {"type":"2"} from a'])
})

test('a screen loaded ahead is drawn at once; one that could not be loaded gets another try when it opens', async () => {
  const broken = vi.fn(ready).mockRejectedValueOnce(new Error('no file'))
  registerScreens({ 'page/broken': screen(broken), 'page/next': screen(ready) })
  void preloadScreens(['page/broken', 'page/next'])
  await settle()
  openByPath({ view: 'page/next' })
  // One tick instead of `settle`: a screen that still had to load would not have started by then.
  await nextTick()
  expect(heard).toEqual(['next starts {} from undefined'])
  openByPath({ view: 'page/broken' })
  await settle()
  expect(heard).toContain('broken starts {} from next')
})

test('an event arrives after the sender’s step, once the view listens, and only at the view that was meant', async () => {
  openByPath({ view: 'page/a' })
  await settle()
  heard = []
  sendEvent('a', 'updateData', { IDNumber: '1' })
  // Must come first in `heard`, because `sendEvent` delivers in a timer, after the running code.
  heard.push('the sender goes on')
  sendEvent('nobody', 'refresh')
  openByPath({ view: 'page/late' })
  sendEvent('late', 'refresh')
  await settle()
  expect(heard).toEqual(['the sender goes on', 'a updateData {"IDNumber":"1"}'])

  loaded.late!(() => {})
  await settle()
  expect(heard.slice(2)).toEqual(['late starts {} from a', 'late refresh undefined'])

  heard = []
  sendEvent('a', 'refresh')
  // The event is already bound to the old instance, which ends here. The new one has the same id
  // but never hears `refresh`.
  restartView('a')
  await settle()
  expect(heard).toEqual(['a starts {} from undefined'])
})

test('a popup answers, then closes; its opener may open the same id again at once', async () => {
  openByPath({ view: 'page/a' })
  await settle()
  openByPath({ view: 'picker' }, 'a')
  await settle()
  const first = views.picker!
  first.answer('updateData', { IDNumber: '2' })
  openByPath({ view: 'picker' }, 'a')
  // The old instance has ended with its answer, so this does nothing. Closing by id instead would
  // remove the new picker.
  first.close()
  await settle()
  expect(heard).toContain('a updateData {"IDNumber":"2"}')
  expect(stacked()).toEqual(['a', 'picker'])
})

test('closing and reloading end timers and listeners, of this instance only', async () => {
  openByPath({ view: 'page/a' })
  await settle()
  restartView('a')
  await settle()
  heard = []
  await vi.advanceTimersByTimeAsync(1000)
  // One tick and not two: the interval of the replaced instance has stopped.
  expect(heard).toEqual(['a ticks'])
  const { after } = views.a!
  after(500, () => heard.push('a has waited'))
  closeView('a')
  await settle()
  heard = []
  // The component is already unmounted, so `after` clears its new timer at once.
  after(500, () => heard.push('a goes on'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(heard).toEqual([])
})

test('what a page covers is hidden but keeps its state; a popup leaves it in sight', async () => {
  // The id differs from the page's name, so opening `page/b` later adds a view `b` to the stack
  // instead of showing `home`.
  addPermanentView('page/b', 'home')
  showPermanentView('home')
  openByPath({ view: 'page/a' })
  await settle()
  const input = document.querySelector<HTMLInputElement>('[data-view=a] input')!
  input.value = 'typed'
  input.dispatchEvent(new Event('input'))
  const inSight = () => [...visibleViews.value].map(view => view.id)
  expect(inSight()).toEqual(['a'])
  openByPath({ view: 'picker' })
  expect(inSight()).toEqual(['a', 'picker'])
  openByPath({ view: 'page/b' })
  expect(inSight()).toEqual(['b'])
  closeView('b')
  closeView('picker')
  await settle()
  expect(document.querySelector<HTMLInputElement>('[data-view=a] input')!.value).toBe('typed')
})

test('the back key goes to the top view, which may answer itself; the last view stays', async () => {
  addPermanentView('page/b', 'home')
  showPermanentView('home')
  openByPath({ view: 'page/a' })
  openByPath({ view: 'picker' })
  await settle()
  let asked = 0
  // A handler without a condition replaces the closing, so the picker stays on top until
  // `closeView` removes it directly.
  views.picker!.onBack(() => void asked++)
  goBack()
  expect([asked, topView.value?.id]).toEqual([1, 'picker'])
  closeView('picker')

  let isMenuOpen = true
  views.a!.onBack(
    () => (isMenuOpen = false),
    () => isMenuOpen,
  )
  goBack()
  expect([isMenuOpen, topView.value?.id]).toEqual([false, 'a'])
  // The menu's condition is now false, so the first call closes `a`. `home` is permanent and has
  // no handler, so the second call finds nothing to leave.
  expect([goBack(), goBack()]).toEqual([true, false])
  expect(topView.value?.id).toBe('home')
})

test('an answer belongs to this opening: it outlasts a reload, and ends with nothing when another screen asks', async () => {
  openByPath({ view: 'page/a' })
  const question = () => askPopup({ view: 'picker' } as never, 'a')
  const answers: unknown[] = []
  const first = question().then(answer => answers.push(['first', answer]))
  // The restart hands the waiting question over to the new instance, whose reply then resolves
  // `first`.
  restartView('picker')
  await settle()
  views.picker!.reply({ name: '乙' } as never)
  await first
  expect(findView('picker')).toBeUndefined()

  const second = question().then(answer => answers.push(['second', answer]))
  // Asking again restarts the open picker and resolves `second` with nothing. Closing the picker
  // later does the same for `third`.
  const third = question().then(answer => answers.push(['third', answer]))
  await second
  await settle()
  closeView('picker')
  await third
  expect(answers).toEqual([
    ['first', { name: '乙' }],
    ['second', undefined],
    ['third', undefined],
  ])
})
