/*
 * Opens the contact picker with a mocked address book and checks how it lists, searches and
 * answers numbers, and what happens when the contacts can't be read. Access has two stages: the
 * app's own question, whose answer is stored as `permissionContacts`, and the phone's permission,
 * whose refusal appears as a `PhoneFailure` from `readContacts`. Tests about the list store the
 * first answer in advance, while the last two make the reading fail.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { onPhone } from '../../test/phone'
import { signInAs } from '../../test/sign-in'
import { readContacts } from '@/platform/contacts'
import { PhoneFailure } from '@/platform/phone-failure'
import { store } from '@/platform/store'

vi.mock('@/platform/contacts')
/**
 * `vi.mock` is moved above the other statements, so the mock that its factory uses has to be
 * hoisted as well.
 */
const openSettings = vi.hoisted(() => vi.fn<() => Promise<void>>())
vi.mock('capacitor-native-settings', () => ({
  AndroidSettings: {},
  IOSSettings: {},
  NativeSettings: { open: openSettings },
}))

// Clears the recorded calls and sets the contacts again, because the tests count calls and replace
// the result with failures.
beforeEach(() => {
  vi.mocked(readContacts)
    .mockClear()
    .mockResolvedValue([
      { name: '8号楼', phones: ['028-80001004'] },
      { name: '重庆李工', phones: ['+86 139-0000-1002', '023-6000 1002'] },
      { name: 'amy Li', phones: ['13700001003'] },
      { name: '没有电话', phones: [] },
      { name: '陈晓明', phones: ['138 0000 1001'] },
    ])
})

/**
 * The permission is stored after the app has started but before the picker opens; otherwise the
 * app's question would stand in place of the list.
 */
async function openPicker() {
  const app = await startTestApp()
  store.set('permissionContacts', '1')
  const picker = await app.open({ view: 'page/mailList' })
  await picker.findByText('陈晓明')
  const search = async (text: string) => {
    const field = picker.getByPlaceholderText('搜索姓名、电话')
    await app.user.clear(field)
    if (text) await app.user.type(field, text)
  }
  const numbers = () => picker.queryAllByRole('button', { name: /\d/ }).map(button => button.textContent)
  return { app, picker, search, numbers }
}

// "重庆" must be read as "chong", not "zhong", to stand under C. There it precedes 陈晓明, as in the
// address book, since a group keeps its order. "8号楼" goes under "#", and the contact without a
// number gets no heading.
test('contacts with a number stand under their initials, and are found while typing', async () => {
  const { app, picker, search, numbers } = await openPicker()
  expect(picker.getAllByRole('heading', { level: 2 }).map(({ textContent }) => textContent)).toEqual([
    'A',
    'C',
    '#',
  ])
  const all = ['13700001003', '+86 139-0000-1002', '023-6000 1002', '138 0000 1001', '028-80001004']
  expect(numbers()).toEqual(all)

  // Digits are compared without the gaps: "13800001" is found in "138 0000 1001". Names ignore
  // case, but pinyin such as "chen" finds nothing. An empty search shows a prompt instead of the
  // list until "取消" ends it.
  await search('13800001')
  expect(numbers()).toEqual(['138 0000 1001'])
  await search('AMY LI')
  expect(numbers()).toEqual(['13700001003'])
  await search('chen')
  picker.getByText('未找到相关内容，请重试！')
  await search('')
  picker.getByText('请输入搜索姓名、电话')
  expect(numbers()).toEqual([])
  await app.user.click(picker.getByText('取消'))
  expect(numbers()).toEqual(all)
})

// Cancelling the confirmation leaves the picker open, so the number can be tapped again. The plus
// sign and hyphens are dropped, but the country code 86 stays.
test('the number chosen and confirmed is the answer, in digits', async () => {
  const app = await startTestApp()
  store.set('permissionContacts', '1')
  const { popup, answer } = await app.ask({ view: 'page/mailList' })
  const number = await popup.findByRole('button', { name: '+86 139-0000-1002' })
  await app.user.click(number)
  await screen.findByText('重庆李工: 8613900001002')
  await app.user.click(screen.getAllByRole('button', { name: '取消' }).at(-1)!)
  await app.user.click(number)
  await app.user.click(await screen.findByRole('button', { name: '确定' }))
  expect(await answer).toEqual({ name: '重庆李工', phone: '8613900001002' })
})

test('the reason is told once; a refusal can be tried again, a lasting one leads to the settings', async () => {
  const app = await startTestApp()
  // Several open layers can have a button of the same name; the last one belongs to the layer
  // opened last.
  const tap = async (name: string) => app.user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  const open = () => app.open({ view: 'page/mailList', reOpen: true })
  await open()
  await tap('禁止')
  await screen.findByText(/读取失败/)
  // Refusing the app's own question must stop it before the phone is asked for the contacts.
  expect(readContacts).not.toHaveBeenCalled()

  vi.mocked(readContacts).mockRejectedValueOnce(new PhoneFailure('blocked'))
  await tap('重试')
  await screen.findByText('您还没有开启通讯录权限')
  await tap('取消')
  await vi.waitFor(() => expect(document.querySelector('[data-view=mailList]')).toBeNull())

  await open()
  await screen.findByText('陈晓明')
})

// The form's typed name is what makes the app ask before it leaves for the settings. "取消" closes
// the picker without opening them; only "关闭" goes there. The failure is permanent here, because
// the picker is opened twice.
test('an iPhone ends the app with a permission that changes: a form beneath is not lost without a question', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const form = await app.open({ view: 'page/quotations/quotations' })
  await app.user.type(await form.findByPlaceholderText('请输入客户姓名'), '梁先生')
  onPhone('ios')
  vi.mocked(readContacts).mockRejectedValue(new PhoneFailure('blocked'))
  const goToSettings = async (answer: string) => {
    await app.open({ view: 'page/mailList', reOpen: true })
    await app.user.click(await screen.findByRole('button', { name: '去开启' }))
    await screen.findByText('您已编辑信息，关闭后数据将会丢失！')
    await app.user.click(screen.getAllByRole('button', { name: answer }).at(-1)!)
  }
  await goToSettings('取消')
  await vi.waitFor(() => expect(document.querySelector('[data-view=mailList]')).toBeNull())
  expect(openSettings).not.toHaveBeenCalled()
  await goToSettings('关闭')
  await vi.waitFor(() => expect(openSettings).toHaveBeenCalledOnce())
})
