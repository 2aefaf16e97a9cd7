/*
 * Puts questions to the user through askInput and plays the user's part until the answer resolves.
 * Before each test a new app starts and a seller signs in; tap and type then work on whatever
 * dialog is on the screen. The answer is kept as a pending promise while wrong input is tried, and
 * awaited once the input is right. Toasts and questions are shared lists, so a test that goes on
 * after a message has to answer the open question first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { visits } from '../../backend/visits/visits'
import { screen, startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { askPopup } from '@/platform/views'
import { askInput } from './input-dialogs'

const view = { ask: askPopup }
let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  app = await startTestApp()
  await signInAs('seller')
})

/**
 * Waits for the button to appear, so it also serves as the pause between two steps of a dialog.
 */
const tap = async (text: string) => app.user.click(await screen.findByRole('button', { name: text }))
/**
 * Replaces what the field holds instead of adding to it. An empty text just leaves the field
 * cleared.
 */
const type = async (placeholder: string, text: string) => {
  const field = await screen.findByPlaceholderText<HTMLInputElement>(placeholder)
  await app.user.clear(field)
  if (text) await app.user.type(field, text)
  return field
}

test.each([
  ['deposit', '定金金额', '去支付'],
  ['repayment', '还款金额', '确定'],
  ['refund', '退款金额', '确定'],
] as const)('a %s is an amount up to the largest', async (purpose, placeholder, button) => {
  const answer = askInput(view, 'amount', { for: purpose, title: '金额', max: '10.50' })
  // With a maximum of 10.50 the last value is too large by 0.01. The others hold no amount above
  // zero.
  for (const wrong of ['', '.', '0', '10.51']) {
    await type(placeholder, wrong)
    await tap(button)
    // A refusal may come as a toast or as a question, but as one message in total. Emptying the
    // toasts and answering the question brings the sum back to 0 for the next value.
    expect(toasts.length + questions.length, `"${wrong}" is refused`).toBe(1)
    toasts.splice(0)
    questions[0]?.answer('yes')
  }
  await type(placeholder, '10.50')
  await tap(button)
  expect(await answer).toBe('10.50')
})

test.each([
  [3, ['12', '100']],
  [1, ['12', '']],
  [2, ['', '100']],
])('process prices follow the right %s', async (right, [add, subtract]) => {
  // The right decides which prices can be given: 3 allows both, 1 just the addition and 2 just the
  // subtraction. The price that isn't allowed comes back as an empty string although the line has
  // a value for it.
  store.set('configArtInfo', { 'isChangePrice-MV': String(right) })
  const line = { title: '工序', companyFlag: 'MV', add: '12', subtract: '100', max: 100 }
  const answer = askInput(view, 'processPrices', line)
  // 101 exceeds the line's max of 100. The refused price doesn't stay: the answer below holds 100
  // again without it being typed.
  if (subtract) {
    await type('输入减工序单价', '101')
    await screen.findByText('您输入的减工序单价不能大于零售价哦')
    questions[0]!.answer('yes')
  }
  await tap('确认')
  expect(await answer).toEqual({ add, subtract })
})

test('without a right to process prices the dialog only says so', async () => {
  const answer = askInput(view, 'processPrices', { title: '工序', companyFlag: 'WV', max: 0 })
  await screen.findByText('您无加减工序权限哦！')
  // Closing the message also ends the dialog, with undefined instead of a pair of prices.
  questions[0]!.answer('yes')
  expect(await answer).toBeUndefined()
})

test('an important notice answers the text of the button', async () => {
  const answer = askInput(view, 'notice', { title: '有附加费', buttons: ['检查附加费', '继续提交'] })
  await tap('检查附加费')
  expect(await answer).toBe('检查附加费')
})

test('whom a seller visits can come from the address book', async () => {
  store.set('permissionContacts', '1')
  const answer = askInput(view, 'visited', {})
  await tap('通讯录')
  await app.user.click(await screen.findByText('读取示例通讯录'))
  await tap('+86 139-0000-1002')
  await tap('确定')
  await vi.waitFor(() => expect(screen.getByDisplayValue('重庆李工')).toBeTruthy())

  // The number was tapped as +86 139-0000-1002; the field receives it without the country prefix,
  // the space and the hyphens.
  screen.getByDisplayValue('13900001002')

  // The space inside the name is dropped in the answer. The phone number is too short with 7
  // digits, while 138-(0000)-1001 is accepted and reduced to its 11 digits.
  await type('输入拜访姓名', '王 工')
  await type('输入拜访电话', '1380000')
  await tap('确认')
  expect(toasts[0]?.text).toBe('请输入拜访对象有效电话')
  await type('输入拜访电话', '138-(0000)-1001')
  await tap('确认')
  expect(await answer).toEqual({ name: '王工', phone: '13800001001' })
})

test.each([
  ['带客设计师', 'MEMBER', '请输入设计师姓名'],
  ['零售会员', 'RETAIL', '请输入会员姓名'],
] as const)('a new %s becomes a customer', async (who, customerType, missing) => {
  const answer = askInput(view, 'customer', { type: customerType, who })
  await screen.findByText(`新增${who}`)
  await tap('确认')
  expect(toasts[0]?.text).toBe(missing)
  await type(`输入${who}姓名`, '新客户')
  await type(`输入${who}电话`, '13900000100')
  await tap('确认')
  // The phone number belongs to a colleague of the user.
  await screen.findByText('该手机号已注册！')
  questions[0]!.answer('yes')

  await type(`输入${who}电话`, '13800009001')
  // A 504 leaves open whether the server has saved the customer, hence the message that it may
  // have worked. The prepared reply serves one request, so the next confirmation gets through with
  // the same input.
  app.world.answer('/app/user/add/customer/sjs', { status: 504 })
  await tap('确认')
  await screen.findByText('没有收到服务器的确认，操作可能已经成功，请核对后再试！')
  questions[0]!.answer('yes')
  await tap('确认')
  expect(await answer).toMatchObject({
    designerName: '新客户',
    designerPhone: '13800009001',
    assistEmpName: '林晓',
  })
  // The list also holds the attempt that ended in the 504, so the last request is the one to look
  // at.
  expect(app.sent('/app/user/add/customer/sjs').at(-1)).toMatchObject({ customerType, empMobile: '' })
})

const customer = { name: '李业主', mobile: '13800009002' }

// Without needsCode the dialog asks for no SMS code, and the answer is an object without smsCode.
test('a customer with an account becomes a member at once', async () => {
  const answer = askInput(view, 'membership', customer)
  await tap('确认')
  expect(await answer).toEqual({})
})

test('a customer without an account proves the phone by SMS', async () => {
  const answer = askInput(view, 'membership', { ...customer, needsCode: true })
  await tap('获取验证码')
  await screen.findByText('倒计时60s')
  expect(app.sent('/app/sms/verifyCode/send/third')).toEqual([{ mobile: '13800009002' }])
  // Asking for the code isn't enough: confirming with the field still empty is refused.
  await tap('确认')
  expect(toasts[0]?.text).toBe('请输入正确的验证码')
  await type('输入验证码', '123456')
  await tap('确认')
  expect(await answer).toEqual({ smsCode: '123456' })
})

test.each([
  [301, '0'],
  [297, undefined],
])('store %s may leave visit counts empty: sent as %s', async (storeId, sent) => {
  // Signs in once more, because the store number belongs to the user and the sign-in before each
  // test sets none.
  await signInAs('seller', { storeId })
  const { id } = visits(app.world)[0]!
  const visit = { id, attribute4: '3', attribute5: '4' }
  const answer = askInput(view, 'visitCounts', { title: '更新信息', visit })
  await app.user.clear(await screen.findByDisplayValue('4'))
  await tap('确认')
  // In the refused case the dialog is still waiting for input, so awaiting the answer here would
  // never end.
  if (sent === undefined) return expect(toasts[0]?.text).toBe('请输入双包生意机会数！')
  // The answer keeps the emptied count as an empty string, while the request below carries '0' for
  // it. The third count, which the visit lacks, is '0' in both.
  expect(await answer).toEqual({ attribute4: '3', attribute5: '', attribute6: '0' })
  expect(app.sent('/app/user/update/member/visit')).toEqual([
    { userId: '100', identityType: '0', id: String(id), attribute4: '3', attribute5: sent, attribute6: '0' },
  ])
})

test.each([
  ['WXAPP', '微信支付', 'TL', '/app/tonglianPay/JMSOrder/pay'],
  ['ZFBAPP', '支付宝支付', 'YS', '/app/alipay/JMSOrder/pay'],
] as const)('%s pays a requisition order, after a failure too', async (payMethod, title, way, path) => {
  store.set('SURL', `${location.origin}/servers/test`)
  store.set('isPayMethodWithTL', way)
  // Stands in for the screen that opened the dialog and records the events it is sent.
  const { heard } = openEmptyScreen('myJMSOrderDetail', 'updateAPIWithPay')
  const answer = askInput(view, 'requisitionPayment', { payMethod, orderNo: 'YHD202600021' })
  await screen.findByText(title)
  await type('付款金额', '12.5')
  await tap('去支付')
  await app.user.click(await screen.findByText('支付失败'))
  await vi.waitFor(() => expect(questions[0]?.text).toBe('支付失败'))
  questions[0]!.answer('yes')
  // The opener is told about the failed attempt too, while the dialog stays open with the amount.
  // The later success adds the second event.
  expect(heard).toEqual([['updateAPIWithPay', undefined]])

  await tap('去支付')
  await app.user.click(await screen.findByText('支付成功'))
  expect(await answer).toEqual({ money: '12.5' })
  expect(heard).toHaveLength(2)
  const fields = {
    userId: '100',
    identityType: '0',
    mainPurchaseNo: 'YHD202600021',
    amount: '12.5',
    remarks: '',
  }
  // The failed and the successful attempt send equal requests, so nothing of the first try changes
  // the second.
  expect(app.sent(path)).toEqual([
    { ...fields, payMethod },
    { ...fields, payMethod },
  ])
})
