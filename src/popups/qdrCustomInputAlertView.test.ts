import { beforeEach, expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, findView, fire } from '@/platform/views'

const id = 'qdrCustomInputAlertView'
let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  app = await startTestApp()
  await signInAs('seller')
})

const tap = async (text: string) => app.user.click(await screen.findByRole('button', { name: text }))
const type = async (placeholder: string, text: string) => {
  const field = await screen.findByPlaceholderText<HTMLInputElement>(placeholder)
  await app.user.clear(field)
  if (text) await app.user.type(field, text)
  return field
}

/** Opens the dialog as this screen does; `answered` gives the events once the dialog has closed. */
function ask(asker: string, extras: object = {}, ...events: string[]) {
  const opener = openOpener(asker, 'updateData', ...events)
  void app.open({ view: id, extrasobj: extras }, asker)
  return { heard: opener.heard, answered: () => opener.answered(id) }
}

const amounts = {
  order: ['定金金额', '去支付', 'depositMoneyUpdateData', 'depositMoney'],
  debateQuery: ['还款金额', '确定', 'batchesMoneyUpdateData', 'batchesMoney'],
  sellerPreDepositb: ['退款金额', '确定', 'returnMoneyUpdateData', 'returnMoney'],
} as const

test.each(Object.entries(amounts))('%s takes an amount up to the largest', async (asker, kind) => {
  const [placeholder, button, event, field] = kind
  const { heard, answered } = ask(asker, { title: '金额', maxPrice: '10.50' }, event)
  for (const wrong of ['', '.', '0', '10.51']) {
    await type(placeholder, wrong)
    await tap(button)
    expect(toasts.length + questions.length, `"${wrong}" is refused`).toBe(1)
    toasts.splice(0)
    questions[0]?.answer('yes')
  }
  expect(heard).toEqual([])
  await type(placeholder, '10.50')
  await tap(button)
  expect(await answered()).toEqual([[event, { [field]: '10.50' }]])
})

test.each([
  [3, ['12', '100']],
  [1, ['12', '']],
  [2, ['', '100']],
])('process prices follow the right %s', async (right, [add, subtract]) => {
  store.setJson('configArtInfo', { 'isChangePrice-MV': String(right) })
  const infoDic = JSON.stringify({ add: '12', subtract: '100', id: '7', maxPrice: 100 })
  const { answered } = ask('artPaintPreBuyList', { companyFlag: 'MV', infoDic })
  if (subtract) {
    await type('输入减工序单价', '101')
    await screen.findByText('您输入的减工序单价不能大于零售价哦')
    questions[0]!.answer('yes')
  }
  await tap('确认')
  expect(await answered()).toEqual([['updateData', { add, subtract, id: '7' }]])
})

test('without a right to process prices the dialog only says so', async () => {
  const { answered } = ask('artPaintPreBuyList', { companyFlag: 'WV', infoDic: '{}' })
  await screen.findByText('您无加减工序权限哦！')
  questions[0]!.answer('yes')
  expect(await answered()).toEqual([])
})

test('an important notice answers the text of the button', async () => {
  const { answered } = ask('artPaintDetail', {
    tipsTitle: '有附加费',
    buttonList: ['检查附加费', '继续提交'],
  })
  await tap('检查附加费')
  expect(await answered()).toEqual([['updateData', '检查附加费']])
})

test('whom a seller visits can come from the address book', async () => {
  const { answered } = ask('visits', { fromViewId: 'visitChooseCustom' })
  await tap('通讯录')
  expect(findView('mailList')?.extras).toEqual({ htmlName: 'visitChooseCustom' })
  expect(store.get('isCoverViewShowContactBook')).toBe('1')
  closeView('mailList')
  fire(id, 'updateInfo', { info: { name: '王 工', phone: '138（0000）1001-2' } })
  await vi.waitFor(() => expect(screen.getByDisplayValue('王 工')).toBeTruthy())

  await tap('确认')
  expect(toasts[0]?.text).toBe('请输入拜访对象有效电话')
  await type('输入拜访电话', '138-(0000)-1001')
  await tap('确认')
  expect(await answered()).toEqual([['updateData', { name: '王工', phone: '13800001001' }]])
})

test.each([
  ['chooseDesigner', '', '设计师', 'MEMBER'],
  ['chooseCustom', '零售会员', '零售会员', 'RETAIL'],
])('%s adds a customer', async (asker, title, who, customerType) => {
  const { answered } = ask(asker, { title })
  await screen.findByText(`新增${who}`)
  await type(`输入${who}姓名`, '新客户')
  await type(`输入${who}电话`, '13900000100')
  await tap('确认')
  // The number of a colleague.
  await screen.findByText('该手机号已注册！')
  questions[0]!.answer('yes')

  await type(`输入${who}电话`, '13800009001')
  await tap('确认')
  const [[event, detail] = []] = await answered()
  expect(event).toBe('updateData')
  expect(detail).toMatchObject({
    designerName: '新客户',
    designerPhone: '13800009001',
    assistEmpName: '林晓',
  })
  expect(app.sent('/app/user/add/customer/sjs').at(-1)).toMatchObject({ customerType, empMobile: '' })
})

const infoDic = JSON.stringify({ name: '李业主', mobile: '13800009002' })

test('a customer with an account becomes a member at once', async () => {
  const { answered } = ask('customerHomeInfo', { infoDic, cusInfo: { acctId: 5 } }, 'Become2Member')
  await tap('确认')
  expect(await answered()).toEqual([['Become2Member', undefined]])
})

test('a customer without an account proves the phone by SMS', async () => {
  const { answered } = ask('customerHomeInfo', { infoDic, cusInfo: {} }, 'Become2Member')
  await tap('获取验证码')
  await screen.findByText('倒计时60s')
  expect(app.sent('/app/sms/verifyCode/send/third')).toEqual([{ mobile: '13800009002' }])
  await tap('确认')
  expect(toasts[0]?.text).toBe('请输入正确的验证码')
  await type('输入验证码', '123456')
  await tap('确认')
  expect(await answered()).toEqual([['Become2Member', { smsCode: '123456', mobileCode: '123456' }]])
})

test.each([
  [301, '0'],
  [297, undefined],
])('store %s may leave visit counts empty: sent as %s', async (storeId, sent) => {
  store.setJson('userInfo', { ...store.json<object>('userInfo'), storeId })
  const { answered } = ask('visitMyCustomerDetails', { infoDic: { id: 8, attribute4: 3, attribute5: 4 } })
  await app.user.clear(await screen.findByDisplayValue('4'))
  await tap('确认')
  if (sent === undefined) return expect(toasts[0]?.text).toBe('请输入双包生意机会数！')
  expect(await answered()).toEqual([['updateData', { attribute4: '3', attribute5: '', attribute6: '0' }]])
  expect(app.sent('/app/user/update/member/visit')).toEqual([
    { userId: '100', identityType: '0', id: '8', attribute4: '3', attribute5: sent, attribute6: '0' },
  ])
})

test.each([
  ['WXAPP', '微信支付', 'TL', '/app/tonglianPay/JMSOrder/pay'],
  ['ZFBAPP', '支付宝支付', 'YS', '/app/alipay/JMSOrder/pay'],
])('%s pays a requisition order, after a failure too', async (payMethod, title, way, path) => {
  store.set('SURL', `${location.origin}/servers/test`)
  store.set('isPayMethodWithTL', way)
  const { heard, answered } = ask('myJMSOrderDetail', { payMethod, orderNo: 'YH1' }, 'updateAPIWithPay')
  await screen.findByText(title)
  await type('付款金额', '12.5')
  await tap('去支付')
  await app.user.click(await screen.findByText('支付失败'))
  await vi.waitFor(() => expect(questions[0]?.text).toBe('支付失败'))
  questions[0]!.answer('yes')
  expect(heard).toEqual([['updateAPIWithPay', undefined]])

  await tap('去支付')
  await app.user.click(await screen.findByText('支付成功'))
  expect((await answered()).slice(1)).toEqual([
    ['updateAPIWithPay', undefined],
    ['updateData', { money: '12.5', payMethod }],
  ])
  const fields = { userId: '100', identityType: '0', mainPurchaseNo: 'YH1', amount: '12.5', remarks: '' }
  expect(app.sent(path)).toEqual([
    { ...fields, payMethod },
    { ...fields, payMethod },
  ])
})
