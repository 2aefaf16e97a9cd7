import { fireEvent, screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h, reactive, ref, type Component } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { toasts } from '@/platform/dialogs'
import AmountField from './AmountField.vue'
import CleanField from './CleanField.vue'
import PhoneField from './PhoneField.vue'
import SearchField from './SearchField.vue'
import SmsCodeButton from './SmsCodeButton.vue'

function show(render: () => unknown) {
  const app = createApp({ render })
  app.mount(document.body.appendChild(document.createElement('div')))
  return app
}

/** Shows fields by placeholder, and gives their texts as the screen has them. */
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
  ['12.', { decimals: 0 }, '12'],
])('an amount field makes of %s with %j', async (typed, props, text) => {
  const texts = showFields(AmountField, { 金额: '' }, props)
  const field = screen.getByPlaceholderText<HTMLInputElement>('金额')
  await userEvent.type(field, typed)
  expect([texts.金额, field.value]).toEqual([text, text])
})

test.each([
  ['+86 138-0000-1001', {}, '13800001001'],
  ['+86 138-0000-1001', { maxlength: 11 }, '13800001001'],
  ['138 0000 10012', { maxlength: 11 }, '13800001001'],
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
