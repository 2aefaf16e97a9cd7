/*
 * Drives the profile form inside the running test app and compares what it shows with the requests
 * that reach the simulated backend. A test signs somebody in, opens the form and often alters the
 * backend's data directly, to play the company or a second device acting while the form is open.
 * Answers planted with `app.world.answer` stand in for failing requests. The form is then saved,
 * and `app.sent(path)` shows which fields went out. The last table calls `profileEditLock`
 * directly, with a fixed day instead of today's.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { profile } from '@/core/server/feeds'
import { currentUser } from '@/core/user'
import { questions, toasts } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'
import { profileDetails } from '../../../backend/account/profile'
import { storeFields } from '../../../backend/company/company'
import { findUser } from '../../../backend/company/people'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { decide, signInAs } from '../../../test/sign-in'
import { profileEditLock } from './edit-lock'

/**
 * Saving posts to this path. `app.sent(path)` gives the requests in order, so an empty list proves
 * that nothing was sent.
 */
const path = '/app/user/setting/set/information'

/**
 * Replaced before each test. The helpers below read it when they are called, so they work with the
 * app of the running test.
 */
let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
})

type Screen = Awaited<ReturnType<typeof inView>>
/**
 * Label and input are found through the field around them. A label outside such a field makes the
 * lookup throw instead of returning nothing.
 */
const field = async (form: Screen, label: string) =>
  (await form.findByText(label)).closest('.van-field')!.querySelector('input')!
const openProfile = () => app.open({ view: 'page/personal/oneSetup' })

/**
 * Returns the first toast that is there after the press, and empties the list so that the next
 * call waits for a toast of its own. A toast left over from earlier steps would be returned at
 * once, so tests that expect one clear the list first.
 */
async function save(form: Screen) {
  await app.user.click(await form.findByRole('button', { name: '保存' }))
  await vi.waitFor(() => expect(toasts[0]?.text).toBeTruthy())
  return toasts.splice(0)[0]!.text
}

test('a member’s new name and picture wait for the company, his new manager serves him at once', async () => {
  await signInAs('member')
  const form = await openProfile()
  const name = await field(form, '姓名')
  await app.user.clear(name)
  await app.user.type(name, '李新')
  await app.user.click(form.getByText('头像'))
  await app.user.click(await screen.findByText('允许'))
  await givePhotos('me.jpg')
  // A `blob:` address is the local preview of the photo. After the review, the picture comes from
  // an `http` address instead.
  await vi.waitFor(() => expect(form.getByRole('img').getAttribute('src')).toMatch(/^blob:/))

  await app.user.click(await field(form, '客户经理'))
  const search = await inView('searchSeller')
  const text = await search.findByPlaceholderText('请输入姓名或电话')
  // Digits are taken for a phone number, and five are too few. The name typed below has spaces
  // before and inside it, and is found all the same.
  await app.user.type(text, '12345{Enter}')
  await screen.findByText('请输入正确的手机号')
  await app.user.clear(text)
  await app.user.type(text, ' 唐 悦{Enter}')
  await app.user.click(await search.findByText('唐悦'))
  await form.findByText('锦江店')

  // Toasts from the steps above would otherwise be taken for the answer to saving.
  toasts.splice(0)
  // Meanwhile, the member's birthday is entered on another phone.
  profileDetails(app.world, currentUser()!).birthday = '1988-05-21'
  expect(await save(form)).toBe('修改信息已提交！')
  // The birthday is the one planted after the form was opened. A field that the user hasn't
  // touched must go out with the server's present value, not with the one first loaded.
  const changes = { name: '李新', storeId: '297', salesConsultId: '116', birthday: '1988-05-21', sex: '男' }
  expect(app.sent(path)).toMatchObject([changes])
  await vi.waitFor(() => expect(findView('oneSetup')).toBeUndefined())
  // The new store counts immediately, while the name stays the old one until the company approves
  // it.
  expect(currentUser()).toMatchObject({ storeId: 297, name: '李业主' })

  const locked = await openProfile()
  expect((await field(locked, '姓名')).readOnly).toBe(true)
  await app.user.click(locked.getByText('头像'))
  await app.user.click(await screen.findByText('知道了'))
  await save(locked)
  // This looks at the second request. `toMatchObject` ignores additional fields, so the absence of
  // the name has to be checked on the keys.
  expect(Object.keys(app.sent(path)[1]!)).not.toContain('name')

  await decide('通过')
  // The approval happens in the backend only. The app's copy of the profile shows it after it has
  // been loaded again.
  await profile.renew()
  expect(profile.data.value).toMatchObject({ name: '李新', picUrl: expect.stringMatching(/^http/) })
})

test('whoever saves a nickname keeps the manager whom the company has given him meanwhile', async () => {
  const { userId } = await signInAs('member')
  const form = await openProfile()
  await app.user.type(await field(form, '昵称'), '1')
  // The company moves the member to store 297 and manager 116 while the form still holds the store
  // and manager it was opened with.
  const { user } = findUser(app.world, { userId, identityType: 6 })!
  Object.assign(user, storeFields(297), { salesConsultId: 116 })

  // Saving first loads the information again, and this answer makes that fail once. Nothing has
  // been sent by then, so the user reads the error but isn't asked about an unconfirmed change.
  app.world.answer('/app/user/setting/get/information', { status: 504 })
  expect(await save(form)).toMatch('504')
  expect(questions).toEqual([])
  expect(await save(form)).toBe('修改信息已提交！')
  // Matching an array also compares its length: the failed first attempt must not have sent a
  // request.
  expect(app.sent(path)).toMatchObject([{ nikeName: '阳光小院1', storeId: '297', salesConsultId: '116' }])
  await vi.waitFor(() => expect(currentUser()).toMatchObject({ storeId: 297 }))
})

test('who has typed a nickname while another one waits for the company reads so before anything is sent', async () => {
  await signInAs('member')
  const form = await openProfile()
  await app.user.type(await field(form, '昵称'), '1')
  // The form was opened before this review existed, so only a fresh look at the server while
  // saving can reveal it.
  const createTime = { year: 2027, monthValue: 1, dayOfMonth: 2 }
  profileDetails(app.world, currentUser()!).customerUpdateReviewDO = { createTime, status: '审核中' }
  // The refusal comes as an alert, not as a toast, so `save` would wait in vain here.
  await app.user.click(form.getByRole('button', { name: '保存' }))
  expect(await readAlert()).toBe('信息审核中，不能修改哦！')
  // The typed nickname is dropped for the one on the server.
  expect((await field(form, '昵称')).value).toBe('阳光小院')
  expect(app.sent(path)).toEqual([])
})

test('a change without an answer is looked up before the user can save again', async () => {
  await signInAs('member')
  const form = await openProfile()
  await app.user.type(await field(form, '姓名'), '新')
  app.world.answer(path, { status: 503, body: '' })
  // This marks the server's data, so that the test can tell when the form has loaded it again
  // after the lost answer.
  profileDetails(app.world, currentUser()!).nikeName = '新居'
  await app.user.click(form.getByRole('button', { name: '保存' }))
  await screen.findByText(/没有收到服务器的确认/)
  await vi.waitFor(async () => expect((await field(form, '昵称')).value).toBe('新居'))
  // Loading again replaces the untouched nickname but keeps what the user has typed into the name.
  expect((await field(form, '姓名')).value).toBe('李业主新')
})

test('what could not be loaded is not saved empty', async () => {
  await signInAs('member')
  // The list of sellers fails once. Without it the form can't be filled completely, so it offers a
  // retry in place of the save button.
  app.world.answer('/app/user/setting/seller/get', { status: 500 })
  const form = await openProfile()
  const retry = await form.findByRole('button', { name: '重试' })
  expect(form.queryByRole('button', { name: '保存' })).toBeNull()
  await app.user.click(retry)
  await save(form)
  expect(app.sent(path)).toMatchObject([
    { name: '李业主', nikeName: '阳光小院', storeId: '301', salesConsultId: '100', profession: '1' },
  ])
})

test('a member saves his nickname while the professions can’t be loaded, and keeps his own', async () => {
  await signInAs('member')
  app.world.answer('/app/customer/get/customerProfession', { status: 500 })
  const form = await openProfile()
  await app.user.type(await field(form, '昵称'), '1')
  // Opening the form without the professions may leave a toast, which `save` would return.
  toasts.splice(0)
  expect(await save(form)).toBe('修改信息已提交！')
  // The profession goes out as it was loaded, although there is no list to show it from.
  expect(app.sent(path)).toMatchObject([{ nikeName: '阳光小院1', profession: '1' }])
})

test('a member of a store that has closed reads so, and keeps it until he chooses another', async () => {
  await signInAs('member')
  // One refusal is for opening the form and one for saving it, because saving loads the manager
  // again.
  for (const _ of ['opened', 'saved'])
    app.world.answer('/app/user/setting/seller/get', { body: { code: -1, message: '门店已关闭' } })
  const form = await openProfile()
  await screen.findByText('门店已关闭')
  // The name comes from the refused list of sellers, so it stays empty. The ids come from the
  // binding and are still sent below.
  expect((await field(form, '客户经理')).value).toBe('')
  await save(form)
  await vi.waitFor(() => expect(app.sent(path)).toMatchObject([{ storeId: '301', salesConsultId: '100' }]))
})

test('an identity number is saved whole or not at all, and can correct the birthday', async () => {
  await signInAs('member')
  const form = await openProfile()
  const number = await field(form, '身份证号')
  // Opens the keypad from the field and presses one button for each digit. The keypad stays open
  // and is returned, so the caller decides how to leave it.
  const type = async (digits: string) => {
    await app.user.click(number)
    const keypad = await inView('qdrCustomKeyBoardView')
    for (const digit of digits) await app.user.click(await keypad.findByRole('button', { name: digit }))
    return keypad
  }
  await type('5101071')
  goBack()
  // Leaving the keypad keeps the incomplete number, shown with a space after the first six digits.
  // Saving then refuses it before any request.
  await vi.waitFor(() => expect(number.value).toBe('510107 1'))
  expect(await save(form)).toBe('请输入有效的身份证号！')
  expect(app.sent(path)).toEqual([])

  // These 11 digits continue the 7 typed before and make 18. Digits 7 to 14 read 19900101, which
  // gives the birthday 1990-01-01.
  const keypad = await type('99001011234')
  await app.user.click(keypad.getByRole('button', { name: '完成' }))
  await app.user.click(await screen.findByText('身份证日期为准'))
  await vi.waitFor(async () => expect((await field(form, '出生日期')).value).toBe('1990-01-01'))
  await save(form)
  // The space is only for display: the request carries the 18 digits without it.
  expect(app.sent(path)).toMatchObject([{ IDNumber: '510107199001011234', birthday: '1990-01-01' }])
})

test('members of other stores can’t choose their manager', async () => {
  await signInAs('member', { storeType: 'JM' })
  await app.user.click(await field(await openProfile(), '客户经理'))
  expect(findView('searchSeller')).toBeUndefined()
})

test('workers see their store, and keep what only members are shown', async () => {
  const worker = await signInAs('worker')
  // Workers don't see this number in the form, yet saving must send it back unchanged. Store and
  // manager go out empty, because `loadProfile` gives an empty manager to anyone who isn't a
  // member.
  profileDetails(app.world, worker).idnumber = '510107199001011234'
  const form = await openProfile()
  await form.findByText('晨光装饰')
  expect(form.queryByText('客户经理')).toBeNull()
  await save(form)
  expect(app.sent(path)).toMatchObject([{ storeId: '', salesConsultId: '', IDNumber: '510107199001011234' }])
})

// An approved change locks until the same day of the next year: 2026-03-03 is still locked,
// 2026-03-04 is free. A pending review locks whatever the day, because the status is tested before
// the date, and a rejected one doesn't lock even on the following day.
test.each([
  ['审核中', '2027-01-01', '信息审核中，不能修改哦！'],
  ['通过', '2026-03-03', '您的信息已更新，一年只能修改1次信息哦！'],
  ['通过', '2026-03-04', undefined],
  ['驳回', '2025-03-05', undefined],
])('a change of 4 March 2025 that is %s locks the names on %s: %s', (status, today, message) => {
  const createTime = { year: 2025, monthValue: 3, dayOfMonth: 4 }
  expect(profileEditLock({ status, createTime }, today)?.message).toBe(message)
})
