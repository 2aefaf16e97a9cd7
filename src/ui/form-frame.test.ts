/*
 * Runs small forms inside the test app to check when leaving a screen asks about unsaved entries,
 * and when a record gets a view of its own. The forms are registered as screens and opened by
 * path; the tests then type, turn back and compare the ids left in `viewStack`. The newest `Form`
 * hands its `fill` and `saved` to the tests through module variables, so a form has to be open
 * before `propose` or `save` is called.
 */
import { defineComponent, h, nextTick, reactive, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, pressBack, startTestApp } from '../../test/app'
import { goToTab } from '@/core/app/navigation'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { alert, questions } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { useView } from '@/platform/use-view'
import { goBack, openByPath, viewStack } from '@/platform/views'
import FormFrame from './FormFrame.vue'
import QuantityStepper from './QuantityStepper.vue'

const field = (entry: { name?: string }) =>
  h(FormFrame, { title: '新增客户' }, () =>
    h('input', {
      value: entry.name,
      onInput: ({ target }: Event) => (entry.name = (target as HTMLInputElement).value),
    }),
  )

/** A form for a name. `propose` fills in a shop, as the app does. `turnedBack` counts how often the user goes back. */
const Form = defineComponent(() => {
  const entry = reactive<{ name?: string; store?: string }>({})
  const { fill, saved } = useUnsavedForm(entry)
  // Each new form overwrites `propose` and `save`, so they act on the form that was set up last.
  propose = store => fill(() => (entry.store = store))
  save = saved
  const view = useView()
  view.onBack(() => {
    turnedBack++
    view.close()
  })
  return () => field(entry)
})
let propose: (store: string) => void
let save: () => void
let turnedBack = 0

/** A form for a quantity of at most 3. */
const Goods = defineComponent(() => {
  const quantity = ref(1)
  useUnsavedForm(quantity)
  // A refused quantity leaves `quantity` as it was and only shows the alert.
  const change = (wished: number) => (wished > 3 ? void alert('太多') : (quantity.value = wished))
  return () => h(QuantityStepper, { quantity: quantity.value, onChange: change })
})

registerScreens({
  'page/goods': page(async () => ({ default: Goods })),
  'page/form': page(async () => ({ default: Form })),
  'page/careless': page(async () => ({ default: () => field({}) })),
})

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
  // This count lives in the module and would otherwise carry over from one case to the next.
  turnedBack = 0
})

/**
 * Opens the form for a customer and returns its text field. `id` is the view expected to show it:
 * `form` for the first, `form-2` for one that stands beside it.
 */
async function openForm(customer: number, id = 'form') {
  openByPath({ view: 'page/form', extrasobj: { customer } })
  await nextTick()
  return (await inView(id)).findByRole<HTMLInputElement>('textbox')
}
const open = () => viewStack.map(({ id }) => id)

async function answer(outcome: 'yes' | 'no') {
  // The list must hold exactly one question, even where two forms with entries are about to close.
  expect(questions.map(({ text }) => text)).toEqual(['您已编辑信息，关闭后数据将会丢失！'])
  questions[0]!.answer(outcome)
  // A timer runs after the pending promise callbacks, so what follows the answer has happened by
  // the time this returns.
  await new Promise(resolve => setTimeout(resolve))
}

test.each<[string, leave: () => unknown, left: string[], turnedBack: number]>([
  ['the back key', goBack, ['form'], 1],
  [
    "the header's arrow",
    () => [...document.querySelectorAll<HTMLElement>('.van-nav-bar__left')].at(-1)!.click(),
    ['form'],
    1,
  ],
  ['the way to the tabs', () => goToTab(), [], 0],
])(
  '%s asks whoever has entered something, once, and then goes the screen’s own way',
  async (...[, leave, left, times]) => {
    // Both forms get entries: turning back then closes only `form-2`, while the way to the tabs
    // closes both.
    await app.user.type(await openForm(1), '王五')
    await app.user.type(await openForm(2, 'form-2'), '赵六')
    leave()
    await answer('no')
    expect([open(), turnedBack]).toEqual([['form', 'form-2'], 0])
    leave()
    await answer('yes')
    // The back key and the arrow run the handler that the form gave to `onBack`; the way to the
    // tabs closes the forms without it, so the count stays 0.
    expect([open(), turnedBack]).toEqual([left, times])
  },
)

test('what is still being typed counts for who turns back; should it be refused, he reads so first', async () => {
  openByPath({ view: 'page/goods' })
  const quantity = await (await inView('goods')).findByRole('spinbutton')
  await app.user.type(quantity, '4')
  // The field still has the focus here, so turning back has to hand the typed number to `change`
  // first, which refuses it.
  pressBack()
  expect([questions[0]?.text, open()]).toEqual(['太多', ['goods']])
  // This takes away the alert, as `answer` below accepts no question but the one about the
  // entries.
  pressBack()
  await app.user.type(quantity, '2')
  pressBack()
  await answer('yes')
  expect(open()).toEqual([])
})

test('another record opens beside entries, once, and in place of a form without any', async () => {
  await openForm(1)
  // The form of customer 1 has no entries, so customer 2 takes its place under the same id.
  const second = await openForm(2)
  await app.user.type(second, '王五')
  // Customer 2 has entries by now, so customer 3 opens beside him.
  await openForm(3, 'form-2')
  await openForm(2)
  await openForm(3, 'form-2')
  // Nothing was entered for customer 3, so customer 4 replaces him in `form-2` and the stack stays
  // at two views.
  await openForm(4, 'form-2')
  expect(open()).toEqual(['form', 'form-2'])
  expect(second.value).toBe('王五')

  // With `reOpen`, customer 2 gets an empty form in place of customer 4's, although the form with
  // his entries is still open.
  openByPath({ view: 'page/form', reOpen: true, extrasobj: { customer: 2 } })
  expect((await (await inView('form-2')).findByRole<HTMLInputElement>('textbox')).value).toBe('')
  expect(open()).toEqual(['form', 'form-2'])
  expect(second.value).toBe('王五')
})

test.each<[string, enter: (input: HTMLInputElement) => unknown]>([
  ['nothing', () => {}],
  [
    'what he has deleted again',
    async input => {
      await app.user.type(input, '王')
      // Leaves `name` as an empty text where it was missing at first; both have to count as
      // nothing entered.
      await app.user.clear(input)
    },
  ],
  [
    'what he has saved',
    async input => {
      await app.user.type(input, '王')
      save()
    },
  ],
])('nobody is asked who has entered %s, whatever the app fills in', async (_, enter) => {
  const input = await openForm(1)
  propose('一号店')
  await enter(input)
  // Fills in another shop after the user's part, as a change by the app must not count as an entry
  // at that point either.
  propose('二号店')
  goBack()
  expect([questions, open()]).toEqual([[], []])
})

test('a form that keeps nothing of what is entered is an error', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  openByPath({ view: 'page/careless' })
  // The careless screen shows a `FormFrame` without calling `useUnsavedForm`; the error names it
  // by the title of the frame.
  await vi.waitFor(() => expect(error).toHaveBeenCalledWith(expect.stringContaining('新增客户')))
})
