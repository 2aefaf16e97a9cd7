/*
 * Tests the page for collecting payments as a seller and as finance see it. `openAs` starts the
 * app, signs the user in, opens the page and returns helpers bound to that view. The seller's test
 * follows one chosen manager into both modes. The finance test counts the requests to `created`
 * while the amount changes and the code moves from the page to a popup.
 */
import { expect, test, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { toasts } from '@/platform/dialogs'
import { inView, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'

const created = '/app/tonglianPay/advancePayment/pay'

async function openAs(name: string) {
  const app = await startTestApp()
  await signInAs(name)
  const view = await app.open({ view: 'page/guide/myFinancePayment' })
  const tap = async (text: string) => app.user.click(await view.findByText(text))
  return { ...app, view, tap }
}

test('a seller begins with the vouchers, and both modes name the same customer manager', async () => {
  const { view, user, tap } = await openAs('seller')
  await tap('提交')
  expect(toasts[0]?.text).toBe('请选择分公司信息！')
  // This is a function because `waitFor` has to read the fields again at each try.
  const managers = () => view.getAllByPlaceholderText<HTMLInputElement>('选择客户经理')
  await user.click(managers()[1]!)
  await user.click(await (await inView('chooseDesigner')).findByText('何经理'))
  await vi.waitFor(() => expect(managers().map(({ value }) => value)).toEqual(['何经理', '何经理']))
})

test('finance only collects, from customers and for no activity; each code on the page is a payment', async () => {
  isShown.codeOnPage = true
  const { view, user, tap, sent } = await openAs('finance')
  expect(view.queryByRole('tab')).toBeNull()
  const [onPage, inPopup] = await view.findAllByText('微信')
  await user.click(inPopup!)
  expect(toasts[0]?.text).toBe('请点击【搜索】按钮，选择付款人！')
  await user.type(view.getByPlaceholderText('付款人姓名/电话'), '13800004001')
  await tap('搜索')
  await tap('王女士')
  await user.click(inPopup!)
  expect(toasts[0]?.text).toBe('请输入收款金额！')
  await user.type(view.getByPlaceholderText('收款金额'), '12.5')

  await user.click(onPage!)
  await view.findByRole('img', { name: '付款码' })
  await user.click(onPage!)
  // A second tap with the same amount creates another payment; the first code isn't reused.
  await vi.waitFor(() => expect(sent(created)).toHaveLength(2))
  await view.findByRole('img', { name: '付款码' })
  // The code for ¥12.50 must disappear when the amount changes.
  await user.type(view.getByPlaceholderText('收款金额'), '0')
  expect(view.queryByRole('img', { name: '付款码' })).toBeNull()
  await user.click(onPage!)
  await view.findByRole('img', { name: '付款码' })
  await user.click(inPopup!)
  const popup = await inView('qdrPayCodeView')
  await popup.findByRole('img', { name: '付款码' })
  // The code on the page goes away once the popup shows its own.
  expect(view.queryByRole('img', { name: '付款码' })).toBeNull()
  expect(popup.queryByText('王女士', { exact: false })).toBeNull()
  // Index 3 is the popup's payment. Three from the page came before it: two for 12.5 and one for
  // 12.50.
  expect(sent(created)[3]).toMatchObject({ payAmount: '12.50', customerId: '4001', payMethod: 'WXQRCODE' })
  expect(sent(created)[3]).not.toHaveProperty('actNumber')
})
