/*
 * Drives the registration form the way a seller would, then checks three things: the fields that
 * the app sent, the texts on the screen and the customers in the test backend. Each test begins
 * with `start`, which makes the app, signs a seller in and opens the form; its helpers work on
 * that one page. `world` is the backend's side: a test changes records or answers there while the
 * form is open, to imitate colleagues, refusals and broken connections. Such changes must come
 * after `start` and before the tap that should meet them.
 */
import { expect, test, vi } from 'vitest'
import { addCustomer, findCustomerByPhone, professionFields } from '../../../backend/customers/book'
import { readAlert, screen, waitUntilSettled, startTestApp } from '../../../test/app'
import { breakLineAfter, loseAnswersOf } from '../../../test/lost-answer'
import { lastCode, signInAs } from '../../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { servedCustomer, serveCustomer } from '@/core/user/staff'
import { isAppCovered, questions, toasts } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'
import type { Customer } from '../customer'
import { memberAsServedCustomer } from '../serving/served'

const addPath = '/app/user/add/customer'
const updatePath = '/app/user/update/customer'
const searchPath = '/app/user/getCustomersListByKeywords'
const phone = '13500001234'

/** With a customer, the form changes this customer's record. Otherwise it registers a new customer. */
async function start(customer?: Partial<Customer>, fields?: Partial<User>) {
  const app = await startTestApp()
  await signInAs('seller', fields)
  const { user } = app
  // The fields in `customer` win over these defaults. With `cusId: 4001` alone, the phone number
  // stays 13800004002, so the record is still found by that number.
  const cusInfo = customer && { cusId: 4002, name: '王建国', mobile: '13800004002', ...customer }
  // Gives the book the same state as the form, for otherwise the app would compare the form with
  // another record. `?? {}` takes the fields if nobody has this number, or if no customer is
  // given.
  Object.assign(findCustomerByPhone(app.world, cusInfo?.mobile) ?? {}, customer)
  const page = await app.open({
    view: 'page/guide/myCustomerRegister',
    extrasobj: { type: customer ? 'edit-cus' : 'add-cus', cusInfo },
  })
  const field = (hint: string) => page.findByPlaceholderText<HTMLInputElement>(hint)
  const tap = async (name: string, role = 'button') => user.click(await page.findByRole(role, { name }))
  const choose = (name: string) => tap(name, 'radio')
  // Searches the whole screen and not just the page, so that messages and pickers outside the page
  // are found too.
  const says = (text: string | RegExp) => screen.findByText(text)

  return {
    ...app,
    page,
    field,
    tap,
    choose,
    says,
    // Replaces the text. Without clearing, a new name would be added to the one that the form took
    // from the record.
    async type(hint: string, text: string) {
      await user.clear(await field(hint))
      await user.type(await field(hint), text)
    },
    async pickProfession(name: string) {
      await user.click(await field('选择会员身份类型'))
      await user.click(await says(name))
    },
    /** Sends the form, and waits for the text that the seller reads then. */
    async submit(answer: string | RegExp) {
      // The label follows from how `start` was called, not from the tab that is open now. Tests
      // that switch tabs tap the button themselves.
      await tap(customer ? '更新' : '注册')
      await says(answer)
    },
  }
}

// The refusals come in the order of `findRegistrationProblem`: name, phone, code, profession, sex.
// Each step mends one field, so the next message proves that the former check has passed.
test('a member is registered with his code; a refusal keeps the form, and the next customer finds it empty', async () => {
  const { field, tap, choose, type, pickProfession, says, submit, sent, world, page } = await start()
  await submit('请输入会员姓名')
  await type('输入会员姓名', '周周。')
  await type('输入会员电话', '135 0000')
  await submit('请输入正确的手机号')
  await type('输入会员电话', phone)
  await choose('会员')
  await submit('请输入正确的验证码')
  // Any text passes the form's own check, which only asks that the code isn't empty. That it is
  // wrong comes out later, when the form is really sent.
  await type('输入验证码', '000000')
  await submit('请选择会员身份！')
  await pickProfession('设计师')
  await submit('请选择性别！')
  // So far the form itself has refused everything, and no request has left.
  expect(sent(addPath)).toEqual([])
  await choose('女')
  await submit('验证码错误或已失效，请重新输入！')
  goBack()
  await says(/关闭后数据将会丢失/)
  questions[0]!.answer('no')
  // The full stop is still in the field. `saveCustomer` takes it off only in what it sends, so the
  // request below has "周周".
  expect((await field('输入会员姓名')).value).toBe('周周。')

  await tap('获取验证码')
  await page.findByRole('button', { name: /倒计时/ })
  await type('输入验证码', await lastCode())
  await submit('注册成功！')
  // The last request, because the one with the wrong code was sent too. `birthday` and `cusId` are
  // undefined for this customer, and so they are absent here.
  expect(sent(addPath).at(-1)).toEqual({
    userId: '100',
    identityType: '0',
    name: '周周',
    mobile: phone,
    profession: '2',
    professionDesc: '设计师',
    customerType: 'MEMBER',
    sex: 'FEMALE',
    IDNumber: '',
    onlineRebate: 'false',
    mobileCode: await lastCode(),
  })
  expect(findCustomerByPhone(world, phone)?.empId).toBe(100)
  expect((await field('输入会员姓名')).value).toBe('')
  // The app asks before a tap on the other tab empties the form.
  await choose('会员')
  await page.findByRole('button', { name: '获取验证码' })
  await tap('编辑会员', 'tab')
  await says(/关闭后数据将会丢失/)
  questions[0]!.answer('no')
  await page.findByRole('button', { name: '获取验证码' })
})

// The first request gets a 504 in both cases. Only the book, changed by hand below, tells whether
// the customer was added.
test.each([true, false])(
  'after a registration without an answer the book tells (it happened: %s)',
  async happened => {
    const { page, type, choose, tap, submit, sent, world } = await start()
    await type('输入会员姓名', '周周')
    await type('输入会员电话', phone)
    await choose('零售')
    await choose('保密')
    // The connection fails for a while.
    world.answer(addPath, { status: 504 })
    // The search fails as well, so it can't settle the matter while the line is down, and the
    // alert has to leave it open.
    world.answer(searchPath, { status: 504 })
    await tap('注册')
    expect(await readAlert()).toMatch('操作可能已经成功')
    // The next steps need the app to be usable again after the alert.
    await vi.waitFor(() => expect(isAppCovered.value).toBe(false))

    if (happened) addCustomer(world, { name: '周周', mobile: phone, customerType: 'RETAIL', empId: 100 })
    await submit(happened ? '该手机号已经注册，请核对会员信息！' : '注册成功！')
    // If the book has the phone number, the second attempt ends before anything is sent, so one
    // request remains. Otherwise the second attempt is sent as well, which makes two.
    expect(sent(addPath)).toHaveLength(happened ? 1 : 2)
    expect(page.queryByDisplayValue('周周') !== null).toBe(happened)
    // For a customer who turns out to be registered, the page now offers to change the record and
    // keeps the typed name.
    expect(page.queryByRole('button', { name: '更新' }) !== null).toBe(happened)
  },
)

// Two values take a detour: "OTHER" has no choice in the form and goes back as "SECRET", and the
// birthday gets a time of midnight. No code is sent, since this customer is a member already.
test('a record goes back as it came, but for what the seller changes', async () => {
  const record: Partial<Customer> = {
    cusId: 4001,
    customerType: 'MEMBER',
    sex: 'OTHER',
    profession: '21',
    professionDesc: '业主,设计师',
    idnumber: '510107199001011234',
    birthday: '1990-01-02',
    onlineRebate: true,
  }
  const { type, submit, says, sent, user } = await start(record)
  // The seller serves the same customer, 4001, while changing him. `saveCustomer` must then rename
  // the served customer too, which is checked after the request.
  serveCustomer(memberAsServedCustomer({ cusId: 4001, cusName: '王建国', cusPhone: '13800004002' }))
  await user.click(await says('选择日期为准'))
  await type('输入会员姓名', '王先生')
  await submit('更新成功！')
  expect(sent(updatePath)).toEqual([
    {
      userId: '100',
      identityType: '0',
      cusId: '4001',
      name: '王先生',
      mobile: '13800004002',
      profession: '21',
      professionDesc: '业主,设计师',
      customerType: 'MEMBER',
      sex: 'SECRET',
      IDNumber: '510107199001011234',
      onlineRebate: 'true',
      birthday: '1990-01-02 00:00:00',
    },
  ])
  expect(servedCustomer()?.cusName).toBe('王先生')
  await vi.waitFor(() => expect(findView('myCustomerRegister')).toBeUndefined())
})

test('what a customer says of himself and what his seller corrects meanwhile both stand', async () => {
  const { type, submit, tap, says, world } = await start({ customerType: 'RETAIL', sex: 'MALE' })
  const record = findCustomerByPhone(world, '13800004002')!
  await type('输入会员姓名', '王建军')
  const own = {
    customerType: 'MEMBER',
    ...professionFields(2),
    idnumber: '510107198203154417',
    birthday: '1982-03-15',
  }
  // The form still holds the retail customer from before. The name is changed on both sides, and
  // there the seller's "王建军" must win; the other fields were changed by the customer alone and
  // must survive.
  Object.assign(record, own, { name: '王建华' })

  // The search failed before anything was sent, so the app doesn't say that the change may have happened.
  world.answer(searchPath, { status: 504 })
  await tap('更新')
  await says(/504/)
  expect(questions).toEqual([])
  await submit('更新成功！')
  expect(record).toMatchObject({ ...own, name: '王建军' })
})

test('a customer whom the search refuses to find is changed as his seller knows him', async () => {
  const { type, submit, world } = await start({ customerType: 'RETAIL', sex: 'MALE' })
  await type('输入会员姓名', '王建军')
  // A refusal counts as "nobody found", so the change is still sent. A 504 from the same search
  // stops it, as the test above shows.
  world.answer(searchPath, { body: { code: -1, message: '没有找到相关会员！' } })
  await submit('更新成功！')
  expect(findCustomerByPhone(world, '13800004002')?.name).toBe('王建军')
})

test('a registration is the last word, though the line breaks as the next form opens', async () => {
  const { type, choose, submit, field } = await start()
  await type('输入会员姓名', '周周')
  await type('输入会员电话', phone)
  await choose('零售')
  await choose('保密')
  breakLineAfter(addPath)
  await submit('注册成功！')
  await vi.waitFor(async () => expect((await field('输入会员姓名')).value).toBe(''))
  // A late failure could still put another message over the first one, so the toast is read only
  // when nothing is pending.
  await waitUntilSettled()
  expect(toasts[0]?.text).toBe('注册成功！')
})

test('an identity number that a colleague has taken out meanwhile does not come back', async () => {
  const { type, submit, sent, world } = await start({
    customerType: 'RETAIL',
    sex: 'MALE',
    idnumber: '510107198203154417',
  })
  await type('输入会员姓名', '王建军')
  // The form was filled with the old number. As the seller hasn't touched that field, the record's
  // present state counts, and an empty text is sent.
  findCustomerByPhone(world, '13800004002')!.idnumber = undefined
  await submit('更新成功！')
  expect(sent(updatePath)).toMatchObject([{ name: '王建军', IDNumber: '' }])
})

test('a customer of a new kind stays one', async () => {
  // The cast lets in codes that the types don't have. They need no phone code and no profession,
  // because those checks only concern "MEMBER".
  const codes = { customerType: 'GROUP', sex: 'DIVERSE' } as object
  const { type, submit, sent } = await start({ ...codes, onlineRebate: true })
  await type('输入会员姓名', '云集团购')
  await submit('更新成功！')
  expect(sent(updatePath)).toMatchObject([{ ...codes, name: '云集团购', onlineRebate: 'true' }])
})

const closed: Partial<User> = { storeId: 297, number: 'ZUR001', storeType: 'ZY' }
// The last column has three states: true if a code is asked for, false if not, and undefined if
// the choice "会员" isn't offered at all.
test.each([
  ['proves his phone', {}, {}, true],
  ['has proved it with his account', { acctId: 1 }, {}, false],
  ['stays what he is where registration is closed', {}, closed, undefined],
  ['has an account there', { acctId: 1 }, closed, false],
])('a retail customer who becomes a member %s', async (_, customer, fields, needsCode) => {
  const { page, choose } = await start({ customerType: 'RETAIL', ...customer }, fields)
  await page.findByText('零售')
  // Compares the object itself, so the rows must pass `closed` and not a copy of it.
  expect(page.queryAllByRole('tab')).toHaveLength(fields === closed ? 0 : 2)
  expect(page.queryByRole('radio', { name: '会员' }) !== null).toBe(needsCode !== undefined)
  if (needsCode === undefined) return
  await choose('会员')
  await page.findByPlaceholderText('选择会员身份类型')
  expect(page.queryByPlaceholderText('输入验证码') !== null).toBe(needsCode)
})

test('who has become a member without an answer needs no second code', async () => {
  const retail = { customerType: 'RETAIL', sex: 'MALE', professionDesc: '业主' } as const
  const { page, choose, type, tap, submit, sent } = await start(retail)
  await choose('会员')
  await tap('获取验证码')
  await page.findByRole('button', { name: /倒计时/ })
  const code = await lastCode()
  await type('输入验证码', code)
  // Unlike a 504 set in `world`, the change arrives here and only its answer is lost. The book
  // therefore has a member already when the line is back.
  const reconnect = loseAnswersOf(updatePath)
  await tap('更新')
  expect(await readAlert()).toMatch('操作可能已经成功')
  reconnect()
  // Once the app knows the customer as a member, `needsPhoneCode` returns false and the field goes
  // away.
  await vi.waitFor(() => expect(page.queryByPlaceholderText('输入验证码')).toBeNull())
  await submit('更新成功！')
  expect(sent(updatePath).map(({ mobileCode }) => mobileCode)).toEqual([code, undefined])
})

test('where they are shown, a member gets his rebate online, and the agreement is asked for', async () => {
  isShown.rebateWay = isShown.registrationAgreement = true
  const { choose, says, submit, sent, user } = await start({
    cusId: 4001,
    customerType: 'MEMBER',
    sex: 'MALE',
    professionDesc: '业主',
  })
  await choose('线上')
  // `hasAgreed` starts as true, so the first tap takes the tick away and the second one sets it
  // again.
  await user.click(await says('我已阅读并接受'))
  await submit('请勾选注册协议！')
  await user.click(await says('我已阅读并接受'))
  await submit('更新成功！')
  expect(sent(updatePath)).toMatchObject([{ onlineRebate: 'true', profession: '1', professionDesc: '业主' }])
})

test('a member is found by name or claimed, and what was typed for another one is gone', async () => {
  const { page, type, tap, field, user, says, submit, sent, world } = await start({ customerType: 'MEMBER' })
  // The server sends "null" for an unknown profession.
  findCustomerByPhone(world, '13600004007')!.professionDesc = 'null'
  await type('输入会员姓名', '别人')
  await type('请输入会员姓名、电话', '苏 婉')
  expect(page.queryByRole('button', { name: '更新' })).toBeNull()
  await tap('搜索')
  expect(sent(searchPath).at(-1)!.keywords).toBe('苏婉')
  const found = await page.findByText('苏婉', { selector: 'b' })
  expect(page.queryByText('null')).toBeNull()
  await user.click(found)
  await says(/关闭后数据将会丢失/)
  questions[0]!.answer('no')
  await tap('取消')
  expect((await field('输入会员姓名')).value).toBe('别人')
  // Presses Enter in the field as it stands. The helper `type` would clear the keywords first.
  await user.type(await field('请输入会员姓名、电话'), '{Enter}')
  await user.click(await page.findByText('苏婉', { selector: 'b' }))
  await says(/关闭后数据将会丢失/)
  questions[0]!.answer('yes')
  await vi.waitFor(async () => expect((await field('输入会员姓名')).value).toBe('苏婉'))
  // The text "null" counts as no profession, so the field is empty.
  expect((await field('选择会员身份类型')).value).toBe('')

  await user.click(await says('认领会员'))
  await user.click(await screen.findByText('陶然'))
  await vi.waitFor(async () => expect((await field('输入会员姓名')).value).toBe('陶然'))
  await submit('更新成功！')
  expect(findCustomerByPhone(world, '13600004051')?.empId).toBe(100)
})

test('who has found nobody yet can change nothing', async () => {
  const { tap, type, sent } = await start()
  await tap('编辑会员', 'tab')
  await type('输入会员姓名', '周周')
  await tap('更新')
  expect(await readAlert()).toBe('手机号存在异常，请检查核对或反馈给Quendry维护人员！')
  expect([...sent(addPath), ...sent(updatePath)]).toEqual([])
})

test('a wrong phone number on record is told, and not cut to another one', async () => {
  // The number has 12 digits. Cut to 11 it would be 13500001234, a valid number that may belong to
  // somebody else.
  const { tap, choose, sent } = await start({ mobile: '135000012345', customerType: 'RETAIL' })
  await choose('男')
  await tap('更新')
  expect(await readAlert()).toBe('手机号存在异常，请检查核对或反馈给Quendry维护人员！')
  expect(sent(updatePath)).toEqual([])
})
