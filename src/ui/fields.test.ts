import { fireEvent, screen, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h, reactive, ref, type Component } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { setNow } from '../../test/clock'
import { toasts } from '@/platform/dialogs'
import { viewKey } from '@/platform/use-view'
import type { View } from '@/platform/views'
import AmountField from './AmountField.vue'
import CleanField from './CleanField.vue'
import DateField from './DateField.vue'
import DateRange from './DateRange.vue'
import DigitsField from './DigitsField.vue'
import type { FilterValue } from './filter-row'
import FilterRow from './FilterRow.vue'
import PhoneField from './PhoneField.vue'
import SearchField from './SearchField.vue'
import SmsCodeButton from './SmsCodeButton.vue'

function show(render: () => unknown) {
  const app = createApp({ render })
  app.provide(viewKey, { onBack: () => () => {} } as Partial<View> as View)
  app.mount(document.body.appendChild(document.createElement('div')))
  return app
}

/**
 * Shows a field for each text in `start`, with its key as the placeholder. Returns the texts, which change when the
 * user types.
 */
function showFields(component: Component, start: Record<string, string>, props = {}) {
  const texts = reactive(start)
  show(() =>
    Object.keys(texts).map(name =>
      h(component, {
        placeholder: name,
        modelValue: texts[name],
        'onUpdate:modelValue': (text: string) => (texts[name] = text),
        ...props,
      }),
    ),
  )
  return texts
}

afterEach(() => void vi.useRealTimers())

test('a clean field takes no special characters and leaves other texts alone', async () => {
  const texts = showFields(CleanField, { 地址: '1栋(东)', 备注: '' }, { type: 'textarea' })
  const remark = screen.getByPlaceholderText<HTMLTextAreaElement>('备注')
  await userEvent.type(remark, '门口')
  expect(toasts).toHaveLength(0)
  await userEvent.type(remark, '(右)&')
  expect(texts).toEqual({ 地址: '1栋(东)', 备注: '门口右' })
  expect(remark.value).toBe('门口右')
  expect(toasts[0]?.text).toBe('已为您去掉特殊字符,请检查关键信息是否存在!')
})

test('a field that takes no more of a text says so', async () => {
  const texts = showFields(CleanField, { 备注: '' }, { maxlength: 6 })
  await userEvent.click(screen.getByPlaceholderText('备注'))
  await userEvent.paste('A1021灰')
  expect(toasts).toEqual([])
  await userEvent.paste('色')
  expect([texts.备注, toasts[0]?.text]).toEqual(['A1021灰', '最多6个字，多出的没有填入！'])
})

test('a clean field waits for the input method', () => {
  const texts = showFields(CleanField, { 备注: '' })
  const remark = screen.getByPlaceholderText<HTMLInputElement>('备注')
  fireEvent.compositionStart(remark)
  fireEvent.input(remark, { target: { value: "xi'an" } })
  expect(remark.value).toBe("xi'an")
  fireEvent.input(remark, { target: { value: '西安“' } })
  fireEvent.compositionEnd(remark)
  expect(texts.备注).toBe('西安')
})

test.each([
  ['007', {}, '7'],
  ['a1.2.345', {}, '1.23'],
  ['.5', {}, '.5'],
  ['15', { max: 13 }, '13'],
  ['1.25', { decimals: 1 }, '1.2'],
  ['12.5', { decimals: 0 }, '12'],
])('an amount field makes of %s with %j', async (typed, props, text) => {
  const texts = showFields(AmountField, { 金额: '' }, props)
  const field = screen.getByPlaceholderText<HTMLInputElement>('金额')
  await userEvent.type(field, typed)
  await userEvent.tab()
  expect([texts.金额, field.value]).toEqual([text, text])
})

test('what the screen has put into an amount field stays, also when it is no number', async () => {
  const texts = showFields(AmountField, { 年限: '三年左右', 面积: '35.6㎡' })
  await userEvent.click(screen.getByPlaceholderText('年限'))
  await userEvent.tab()
  expect(texts).toEqual({ 年限: '三年左右', 面积: '35.6' })
})

test('a text about an amount is understood, by an input method too, or leaves the amount as it was', async () => {
  const texts = showFields(AmountField, { 金额: '' }, { maxlength: 12 })
  const field = screen.getByPlaceholderText<HTMLInputElement>('金额')
  await userEvent.click(field)
  await userEvent.paste('油漆尾款金额：¥12,345.60')
  expect(texts.金额).toBe('12345.60')
  await userEvent.type(field, '元', { initialSelectionStart: 2 })
  expect(toasts).toHaveLength(0)
  await userEvent.paste('定金300，尾款900')
  expect(toasts[0]?.text).toBe('没有识别出是哪个数字，请手动输入！')
  expect([texts.金额, field.value]).toEqual(['12345.60', '12345.60'])

  fireEvent.compositionStart(field)
  fireEvent.input(field, { target: { value: '12两桶345.60' }, isComposing: true })
  expect(field.value).toBe('12两桶345.60')
  fireEvent.compositionEnd(field)
  expect([texts.金额, field.value]).toEqual(['12345.60', '12345.60'])
})

test('a comma on the way to an amount is not taken without a word: 12,5 is no 125', async () => {
  const texts = showFields(AmountField, { 金额: '' })
  await userEvent.type(screen.getByPlaceholderText('金额'), '1,250')
  expect([texts.金额, toasts[0]?.text]).toEqual(['1250', '逗号没有填入，请核对数字！'])
})

test.each<[text: string, props: object, number: string]>([
  ['+86 138-0000-1001', {}, '13800001001'],
  ['+86 138-0000-1001', { maxlength: 11 }, '13800001001'],
  ['028-80001004', {}, '02880001004'],
  ['0755-8000 1004-12', { landline: true, maxlength: 11 }, '0755-80001004-12'],
  ['+86 138-0000-1001', { landline: true }, '13800001001'],
])(
  'a phone field makes of %s with %j, typed, pasted or from the contacts: %s',
  async (text, props, number) => {
    const phones = showFields(PhoneField, { 手机: '', 电话: '', 联系人: '' }, props)
    await userEvent.type(screen.getByPlaceholderText('手机'), text)
    await userEvent.click(screen.getByPlaceholderText('电话'))
    await userEvent.paste(text)
    phones.联系人 = text
    await vi.waitFor(() => expect(Object.values(phones)).toEqual([number, number, number]))
  },
)

test('a phone number with a digit too many is never cut: that would be somebody else', async () => {
  const phones = showFields(PhoneField, { 手机: '', 电话: '', 联系人: '' }, { maxlength: 11 })
  await userEvent.type(screen.getByPlaceholderText('手机'), '138000010012')
  await userEvent.click(screen.getByPlaceholderText('电话'))
  await userEvent.paste('138000010012')
  phones.联系人 = '138000010012'
  await screen.findByText('没有识别出是哪个号码，请手动输入！')
  expect(phones).toEqual({ 手机: '13800001001', 电话: '', 联系人: '138000010012' })
})

test.each([
  [PhoneField, 11, '13900000007', '李业主 13800000006 12栋301', '13800000006'],
  [DigitsField, 6, '111111', '123456', '123456'],
])(
  'in a full field what is pasted takes the place of what was selected',
  async (component, maxlength, old, pasted, held) => {
    const texts = showFields(component, { 号码: old }, { maxlength })
    const field = screen.getByPlaceholderText<HTMLInputElement>('号码')
    await userEvent.type(field, '5', { initialSelectionStart: 3, initialSelectionEnd: 3 })
    expect(texts.号码).toBe(old)
    field.select()
    await userEvent.paste(pasted)
    expect([texts.号码, field.value]).toEqual([held, held])
    await userEvent.type(field, '{Backspace}')
    expect(texts.号码).toBe(held.slice(0, -1))
    await userEvent.clear(field)
    expect(texts.号码).toBe('')
  },
)

test('a phone number may come as a number', async () => {
  const phones = showFields(PhoneField, { 手机: 13800000006 as never })
  await vi.waitFor(() => expect(phones).toEqual({ 手机: '13800000006' }))
})

test.each([
  ['of a list shows all when it is emptied', undefined, ['', '漆 ', '']],
  ['that needs a text says so', '请输入姓名', ['漆 ']],
])('a search %s', async (_, needsText, searched) => {
  const onSearch = vi.fn<(text: string) => void>()
  show(() => h(SearchField, { needsText, onSearch }))
  const field = screen.getByRole('searchbox')
  await userEvent.type(field, '{Enter}')
  expect(toasts[0]?.text).toBe(needsText)
  await userEvent.type(field, '漆 {Enter}')
  await userEvent.click(screen.getByText('取消'))
  expect(onSearch.mock.calls.flat()).toEqual(searched)
})

test('a search that follows the user leaves what he is typing until he is done', async () => {
  const texts = showFields(SearchField, { 电话: '' })
  const field = screen.getByPlaceholderText<HTMLInputElement>('电话')
  await userEvent.type(field, '138-0000-0006')
  expect([texts.电话, field.value]).toEqual(['13800000006', '138-0000-0006'])
  await userEvent.type(field, '{Enter}')
  expect(field.value).toBe('13800000006')
  texts.电话 = '李业主'
  await vi.waitFor(() => expect(field.value).toBe('李业主'))
})

/** Chooses a date: opens the field and taps these numbers in the picker. */
async function chooseDate(label: string, ...numbers: string[]) {
  await userEvent.click(screen.getByLabelText(label))
  for (const number of numbers) await userEvent.click(await screen.findByText(number))
  await userEvent.click(screen.getByText('确认'))
}

test('a range of days begins before it ends, and may be open', async () => {
  const days = reactive({ start: '2026-03-14', end: '2026-03-16' })
  show(() =>
    h(DateRange, {
      ...days,
      clearable: true,
      'onUpdate:start': day => (days.start = day),
      'onUpdate:end': day => (days.end = day),
    }),
  )
  await chooseDate('开始日期', '20')
  expect(toasts[0]?.text).toBe('选择的开始日期大于结束日期，请重选！')
  expect(days.start).toBe('2026-03-14')
  // The picker is still open, so that the user can choose another day.
  await userEvent.click(screen.getByText('15'))
  await userEvent.click(screen.getByText('确认'))
  expect(days.start).toBe('2026-03-15')

  await userEvent.click(screen.getAllByRole('button', { name: '清除' })[1]!)
  expect(days).toEqual({ start: '2026-03-15', end: '' })
  await vi.waitFor(() => expect(screen.queryByText('确认')).toBeNull())
  await chooseDate('开始日期', '20')
  expect(days).toEqual({ start: '2026-03-20', end: '' })
})

test.each([
  ['2020-03-31', '2021-03-30', '2021-03-31'],
  ['2019-03-31', '2020-03-30', '2020-03-30'],
])('from %s a range within a year that ends on %s can be longer by a day: %s', async (start, end, result) => {
  const days = reactive({ end })
  show(() => h(DateRange, { start, ...days, withinYear: true, 'onUpdate:end': day => (days.end = day) }))
  await chooseDate('结束日期', '31')
  expect(days.end).toBe(result)
})

test.each([
  ['2025-10-31', 1, '11', '2025-11-30'],
  ['2024-02-29', 0, '2025', '2025-02-28'],
  // The chosen day would be after today, or before the first day that can be chosen.
  ['2025-12-20', 0, '2026', '2026-03-05'],
  ['2024-01-05', 0, '2023', '2023-11-14'],
])('from %s the wheels turn to the nearest day that can be chosen', async (start, wheel, to, result) => {
  setNow('2026-03-05 09:00')
  const days = showFields(DateField, { 日期: start }, { min: new Date(2023, 10, 14), untilToday: true })
  await userEvent.click(screen.getByPlaceholderText('日期'))
  await screen.findByText('确认')
  const wheels = document.querySelectorAll<HTMLElement>('.van-picker-column')
  await userEvent.click(within(wheels[wheel]!).getByText(to))
  await userEvent.click(screen.getByText('确认'))
  expect(days.日期).toBe(result)
})

test('a month is chosen within its bounds', async () => {
  setNow('2026-03-05 09:00')
  const month = ref('')
  show(() =>
    h(DateField, {
      placeholder: '月份',
      modelValue: month.value,
      'onUpdate:modelValue': text => (month.value = text),
      months: true,
      inWords: true,
      min: new Date(2025, 10, 1),
      untilToday: true,
      start: '2026-01',
    }),
  )
  const field = screen.getByPlaceholderText<HTMLInputElement>('月份')
  await userEvent.click(field)
  await screen.findByText('03')
  expect(screen.queryByText('04')).toBeNull()
  await userEvent.click(screen.getByText('02'))
  await userEvent.click(screen.getByText('确认'))
  expect(month.value).toBe('2026-02')
  expect(field.value).toBe('2026年02月')
})

test('several values of a filter can be chosen, also two of one name, until its title takes them back', async () => {
  const chosen = ref<FilterValue[]>([{ id: 9, name: '旧店' }])
  const stores = [
    { id: 1, name: '城南店' },
    { id: 2, name: '城南店' },
  ]
  show(() =>
    h(FilterRow<FilterValue[]>, {
      label: '门店',
      offer: { data: stores },
      modelValue: chosen.value,
      'onUpdate:modelValue': values => (chosen.value = values!),
    }),
  )
  const ids = () => chosen.value.map(({ id }) => id)
  const [south, other] = screen.getAllByRole('button', { name: '城南店' })
  await userEvent.click(other!)
  expect(ids()).toEqual([9, 2])
  await userEvent.click(south!)
  await userEvent.click(screen.getByRole('button', { name: '旧店' }))
  expect(ids()).toEqual([2, 1])
  await userEvent.click(screen.getByRole('button', { name: '门店' }))
  expect(ids()).toEqual([])
})

test('an SMS code can be asked for again after 61 seconds, after a failure, or once reset', async () => {
  vi.useFakeTimers()
  const button = ref<InstanceType<typeof SmsCodeButton>>()
  const send = vi.fn<() => Promise<boolean>>()
  const app = show(() => h(SmsCodeButton, { ref: button, send }))
  const tap = async (sent: boolean) => {
    send.mockResolvedValueOnce(sent)
    fireEvent.click(screen.getByRole('button'))
    await vi.advanceTimersByTimeAsync(0)
  }
  const free = () => !screen.getByRole<HTMLButtonElement>('button').disabled

  await tap(false)
  expect([free(), toasts.length]).toEqual([true, 0])

  await tap(true)
  expect(toasts[0]?.text).toBe('验证码已发送')
  expect(screen.getByRole('button').textContent).toContain('倒计时60s')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(screen.getByRole('button').textContent).toContain('倒计时0s')
  await tap(true)
  expect(send).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.getByRole('button').textContent).toContain('获取验证码')

  await tap(true)
  button.value?.reset()
  await vi.advanceTimersByTimeAsync(0)
  expect(free()).toBe(true)

  await tap(true)
  await vi.advanceTimersByTimeAsync(10_000)
  app.unmount()
  expect(vi.getTimerCount()).toBe(0)
})
