/*
 * Drives the screen on which a seller collects money, from the search for a payer to the finished
 * receipt, against a simulated backend. The tests share `app` and `screen`, which are set up anew
 * before each test, and act through the small helpers for typing and tapping. What counts is
 * mostly which requests have reached the backend, since a wrong or double request would charge
 * somebody wrongly.
 */
import { within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { decorationCompanies } from '../../../backend/company/decoration-companies'
import { receipts } from '../../../backend/wallet/receipts'
import { inView, readAlert, startTestApp } from '../../../test/app'
import { decide, signInAs } from '../../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'

let app: Awaited<ReturnType<typeof startTestApp>>
let screen: Awaited<ReturnType<typeof inView>>

beforeEach(async () => {
  // Only intervals are faked, so a test can move repeated questions to the server on by hand while
  // timeouts still run in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  app = await startTestApp()
  // Only the profile has the seller's phone number.
  await signInAs('seller', { mobile: undefined })
  store.set('mobile', '13900000100')
  // The customer 王建国 has the same id.
  Object.assign(decorationCompanies(app.world)[0]!.employeeVOList[0]!, { id: 4002, name: '王工' })
  // The token has expired when the screen opens. The user must still find all payers.
  app.world.sessions.clear()
  // Opening comes last: the phone number, the clashing ids and the expired token must be in place
  // before the screen sends its first request.
  screen = await app.open({ view: 'page/guide/myPaymentCode' })
  // Vitest runs a function returned from `beforeEach` after the test, so real timers come back
  // even if the test fails.
  return () => vi.useRealTimers()
})

const type = async (field: string, text: string) => {
  const element = await screen.findByPlaceholderText(field)
  // Typing appends to what a field holds, so the old text has to go first.
  await app.user.clear(element)
  if (text) await app.user.type(element, text)
}
const tap = async (text: string) => app.user.click(await screen.findByText(text))
const payerField = () => screen.getByPlaceholderText<HTMLInputElement>('付款人姓名/电话').value
const created = () => app.sent('/app/tonglianPay/advancePayment/pay')

/**
 * user-event reads `{Enter}` as a key press, not as text.
 */
const search = (text: string) => type('付款人姓名/电话', `${text}{Enter}`)

test('a new payer is registered, and collects for an activity no less than its minimum', async () => {
  await tap('显示付款码')
  expect(toasts[0]?.text).toBe('请点击【搜索】按钮，选择付款人！')
  await search('周新客')
  await tap('新增')
  const newName = await screen.findByPlaceholderText<HTMLInputElement>('付款人姓名')
  await vi.waitFor(() => expect(newName.value).toBe('周新客'))
  await search('13611112222')
  const newPhone = screen.getByPlaceholderText<HTMLInputElement>('付款人电话')
  await vi.waitFor(() => expect(newPhone.value).toBe('13611112222'))
  await tap('确定')
  await vi.waitFor(() => expect(payerField()).toBe('周新客136****2222'))
  expect(app.sent('/app/user/add/customer/sjs')).toEqual([
    expect.objectContaining({ mobile: '13611112222', customerType: 'RETAIL', empMobile: '13900000100' }),
  ])

  // Choosing the activity fills in its minimum, 2000. A lone point then counts as no amount, and
  // 1999.99 is refused and set back to 2000.
  await tap('真石漆新客体验')
  const amount = screen.getByPlaceholderText<HTMLInputElement>('付款金额')
  expect(amount.value).toBe('2000')
  await type('付款金额', '.')
  await tap('显示付款码')
  expect(toasts[0]?.text).toBe('请输入付款金额！')
  await type('付款金额', '1999.99')
  await tap('显示付款码')
  expect(await readAlert()).toBe('您输入的金额不能小于活动金额2000元哦！')
  expect(amount.value).toBe('2000')

  const button = screen.getByText('显示付款码')
  // Both clicks start before either has finished. The list of requests below must still hold a
  // single entry, or the payer would get two charges.
  await Promise.all([app.user.click(button), app.user.click(button)])
  await (await inView('qdrPayCodeView')).findByRole('img', { name: '付款码' })
  expect(created()).toEqual([
    expect.objectContaining({ customerName: '周新客', payAmount: '2000', actTitle: '真石漆新客体验' }),
  ])

  await decide('微信支付')
  vi.advanceTimersByTime(3000)
  const records = await inView('myPaymentCodeRecord')
  await records.findByText('周新客')
  expect(receipts(app.world)[0]).toMatchObject({ customerName: '周新客', payAmount: 2000 })
})

test('customers and staff of companies with the same number are told apart; another text names nobody', async () => {
  await search('王')
  await tap('王工')
  expect(payerField()).toMatch(/^王工/)
  await type('付款金额', '100')
  // Editing the name after a choice drops the choice, so the earlier payer can't be charged under
  // another text.
  await type('付款人姓名/电话', '王建')
  await tap('显示付款码')
  expect(toasts[0]?.text).toBe('请点击【搜索】按钮，选择付款人！')

  const company = decorationCompanies(app.world)[0]!
  await search(company.storeName)
  // A promotion without a number must not count as chosen.
  const content = [{ title: '木器漆新客体验', minAmount: 2000 }]
  app.world.answer('/app/goodsCondition/paymentHead/list', { body: { code: 0, content } })
  await tap('王工')
  await screen.findByText('木器漆新客体验')
  await tap('显示付款码')
  // The id 4002 fits two people. Only the store id shows that the staff member was charged and not
  // the customer.
  await vi.waitFor(() =>
    expect(created()).toEqual([
      expect.objectContaining({ customerId: '4002', customerStoreId: String(company.storeId) }),
    ]),
  )
})

test('whoever is known is offered in place of a second registration', async () => {
  await search('王')
  await screen.findByText('王建国')
  await app.user.click(screen.getByLabelText('新增付款人'))
  await type('付款人电话', '13800004002')
  await tap('确定')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('已存在【王建国138****4002】信息'))
  // Declining leaves the form open, so the test can go on with another name and phone number.
  questions[0]!.answer('no')
  await type('付款人姓名', '赵敏')
  await type('付款人电话', '13800004005')
  await tap('确定')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('付款人(13800004005)已存在，请选择！'))
  await tap('赵敏')
  expect(payerField()).toBe('赵敏138****4005')
  // Neither attempt may have registered anybody.
  expect(app.sent('/app/user/add/customer/sjs')).toEqual([])
})

test('activities are those of the payer chosen last', async () => {
  await search('王')
  await tap('王建国')
  await tap('真石漆新客体验')
  // This answer is held back until `release`, so the activities of the second payer arrive only
  // after a third one is chosen.
  const release = app.world.answer('/app/goodsCondition/paymentHead/list', { delay: Infinity })
  await search('王')
  await tap('王女士')
  expect(screen.queryByText('真石漆新客体验')).toBeNull()
  await search('李小龙')
  await tap('李小龙')
  release()
  // `findByRole` fails if several elements match, so this also shows that the late answer has
  // added no activity.
  const activity = await screen.findByRole('checkbox')
  within(activity).getByText('真石漆专供活动')
  expect(activity.getAttribute('aria-checked')).toBe('false')
})
