import { defineComponent, h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { toasts } from './dialogs'
import { loadAhead, registerLater, registerScreens, type Screen } from './screens'
import { useView } from './use-view'
import {
  ask,
  closeView,
  findView,
  fire,
  goBack,
  notOpenYet,
  openBase,
  openByName,
  reload,
  reply,
  showBase,
  stack,
  topView,
  visibleViews,
} from './views'

// A screen that notes what reaches it, and a popup like it.
let heard: string[] = []
let loaded: Record<string, (load: () => void) => void> = {}
const views: Record<string, ReturnType<typeof useView>> = {}

const Notebook = defineComponent(() => {
  const view = useView()
  views[view.id] = view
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

const settle = () => vi.advanceTimersByTimeAsync(20)
const stacked = () => stack.map(view => view.id)

beforeEach(async () => {
  vi.useFakeTimers()
  heard = []
  loaded = {}
  await startTestApp()
})
afterEach(() => vi.useRealTimers())

test('a view has the id asked for, or its page’s name, and keeps its own copy of the extras given', async () => {
  const order = { lines: [1, 2] }
  openByName({ view: '../../page/a', extrasobj: { order, note: null } }, 'caller')
  openByName({ view: '/page/a', id: 'second', create: true })
  openByName({ view: 'page/a?center=104,30', create: true })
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
  expect(openByName({ view: 'page/unknown' })).toBeUndefined()
  expect(stacked()).toEqual([])
})

test('a view is there at once, also before the app knows all its screens; one that leads nowhere then says so', async () => {
  openByName({ view: 'page/a' })
  const tables = [{ 'page/early': screen(ready), question: screen(ready, true) }]
  registerLater(async () => ({ default: tables }))
  openByName({ view: 'page/early', extrasobj: { order: 1 } })
  fire('early', 'refresh')
  const answer = ask({ view: 'question' } as never)
  openByName({ view: 'page/unknown' })
  expect(stacked()).toEqual(['a', 'early', 'question', 'unknown'])

  await settle()
  expect(heard).toContain('early starts {"order":1} from a')
  expect(heard).toContain('early refresh undefined')
  expect(stacked()).toEqual(['a', 'early', 'question'])
  expect(toasts.map(({ text }) => text)).toEqual([notOpenYet])
  expect([...visibleViews.value].map(({ id }) => id)).toEqual(['early', 'question'])
  reply(findView('question'), 'yes')
  expect(await answer).toBe('yes')
})

test('an open id comes to the front as it is, or starts anew with other extras', async () => {
  openByName({ view: 'page/a', extrasobj: { type: '1' } })
  openByName({ view: 'page/b' })
  await settle()
  heard = []
  openByName({ view: 'page/a', extrasobj: { type: '1' } })
  await settle()
  expect(stacked()).toEqual(['b', 'a'])
  expect(findView('a')?.opener).toBe('b')
  expect(heard).toEqual([])

  openByName({ view: 'page/a', extrasobj: { type: '2' } })
  openByName({ view: 'page/a', extrasobj: { type: '2' }, reOpen: true })
  await settle()
  expect(heard).toEqual(['a starts {"type":"2"} from a'])
})

test('a screen loaded ahead is drawn at once; one that could not be loaded gets another try when it opens', async () => {
  const broken = vi.fn(ready).mockRejectedValueOnce(new Error('no file'))
  registerScreens({ 'page/broken': screen(broken), 'page/next': screen(ready) })
  void loadAhead(['page/broken', 'page/next'])
  await settle()
  openByName({ view: 'page/next' })
  await nextTick()
  expect(heard).toEqual(['next starts {} from undefined'])
  openByName({ view: 'page/broken' })
  await settle()
  expect(heard).toContain('broken starts {} from next')
})

test('an event arrives after the sender’s step, once the view listens, and only at the view that was meant', async () => {
  openByName({ view: 'page/a' })
  await settle()
  heard = []
  fire('a', 'updateData', { IDNumber: '1' })
  heard.push('the sender goes on')
  fire('nobody', 'refresh')
  openByName({ view: 'page/late' })
  fire('late', 'refresh')
  await settle()
  expect(heard).toEqual(['the sender goes on', 'a updateData {"IDNumber":"1"}'])

  loaded.late!(() => {})
  await settle()
  expect(heard.slice(2)).toEqual(['late starts {} from a', 'late refresh undefined'])

  heard = []
  fire('a', 'refresh')
  reload('a')
  await settle()
  expect(heard).toEqual(['a starts {} from undefined'])
})

test('a popup answers, then closes; its opener may open the same id again at once', async () => {
  openByName({ view: 'page/a' })
  await settle()
  openByName({ view: 'picker' }, 'a')
  await settle()
  const first = views.picker!
  first.answer('updateData', { IDNumber: '2' })
  openByName({ view: 'picker' }, 'a')
  first.close()
  await settle()
  expect(heard).toContain('a updateData {"IDNumber":"2"}')
  expect(stacked()).toEqual(['a', 'picker'])
})

test('closing and reloading end timers and listeners, of this instance only', async () => {
  openByName({ view: 'page/a' })
  await settle()
  reload('a')
  await settle()
  heard = []
  await vi.advanceTimersByTimeAsync(1000)
  expect(heard).toEqual(['a ticks'])
  const { after } = views.a!
  after(500, () => heard.push('a has waited'))
  closeView('a')
  await settle()
  heard = []
  after(500, () => heard.push('a goes on'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(heard).toEqual([])
})

test('what a page covers is hidden but keeps its state; a popup leaves it in sight', async () => {
  openBase('page/b', 'home')
  showBase('home')
  openByName({ view: 'page/a' })
  await settle()
  const input = document.querySelector<HTMLInputElement>('[data-view=a] input')!
  input.value = 'typed'
  input.dispatchEvent(new Event('input'))
  const inSight = () => [...visibleViews.value].map(view => view.id)
  expect(inSight()).toEqual(['a'])
  openByName({ view: 'picker' })
  expect(inSight()).toEqual(['a', 'picker'])
  openByName({ view: 'page/b' })
  expect(inSight()).toEqual(['b'])
  closeView('b')
  closeView('picker')
  await settle()
  expect(document.querySelector<HTMLInputElement>('[data-view=a] input')!.value).toBe('typed')
})

test('the back key goes to the top view, which may answer itself; the last view stays', async () => {
  openBase('page/b', 'home')
  showBase('home')
  openByName({ view: 'page/a' })
  openByName({ view: 'picker' })
  await settle()
  let asked = 0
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
  expect([goBack(), goBack()]).toEqual([true, false])
  expect(topView.value?.id).toBe('home')
})

test('an answer belongs to this opening: it outlasts a reload, and ends with nothing when another screen asks', async () => {
  openByName({ view: 'page/a' })
  const question = () => ask({ view: 'picker' } as never, 'a')
  const answers: unknown[] = []
  const first = question().then(answer => answers.push(['first', answer]))
  reload('picker')
  await settle()
  views.picker!.reply({ name: '乙' } as never)
  await first
  expect(findView('picker')).toBeUndefined()

  const second = question().then(answer => answers.push(['second', answer]))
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
