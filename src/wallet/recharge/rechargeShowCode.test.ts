/*
 * Tests how a seller settles a debt to the company with a top-up, from either tab of one page.
 * Before each test the app starts anew, with a screen for the seller's account beneath the page,
 * and the balance of -100.5 sets the minimum amount. In one test a customer pays by code, in the
 * other the seller pays in an app. Both go through the refusals first and then check the request
 * that reaches `path`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, screen, startTestApp } from '../../../test/app'
import { openEmptyScreen } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { findView, goBack, replyAndClose } from '@/platform/views'

let app: Awaited<ReturnType<typeof startTestApp>>
let account: ReturnType<typeof openEmptyScreen>

/** The seller owes the company 100.5 yuan. */
beforeEach(async () => {
  app = await startTestApp()
  await signInAs('seller')
  account = openEmptyScreen('sellerPreDepositb', 'changed')
  const extrasobj = { fromView: 'sellerPreDepositb', myBalance: -100.5, storeBalance: 0 }
  const page = await app.open({ view: 'page/personal/rechargeShowCode', extrasobj })
  expect(await page.findAllByText('(充值金额不小于100.5元)')).toHaveLength(2)
})

const path = '/app/tonglianPay/recharge/pay'
const says = (text: string) => vi.waitFor(() => expect(toasts[0]?.text).toBe(text))
const tap = async (text: string) => app.user.click(await screen.findByText(text))

/** Types an amount in one of the two tabs. Each has a field of its own. */
async function type(tab: 0 | 1, money: string) {
  const field = screen.getAllByPlaceholderText('请输入充值金额')[tab]!
  await app.user.clear(field)
  await app.user.type(field, money)
}

test('a customer pays a seller’s debt by code', async () => {
  await type(0, '100')
  for (const button of ['搜索', '新增', '显示付款码']) {
    // The three buttons give the same message. Without emptying the list, the toast of one button
    // would pass for that of the next.
    toasts.splice(0)
    await tap(button)
    await says('充值金额必须大于或等于100.5元哦！')
  }
  expect(app.sent('/app/user/search/customer')).toEqual([])

  // 60000 isn't refused in this tab, although the seller's own tab stops at 50,000. So the missing
  // customer is the next complaint.
  await type(0, '60000')
  await tap('显示付款码')
  await says('请点击【搜索】按钮，选择客户！')
  await app.user.type(screen.getByPlaceholderText('客户姓名/电话'), '王女士')
  await tap('搜索')
  await tap('王女士')
  await tap('显示付款码')
  await (await inView('qdrPayCodeView')).findByRole('img', { name: '付款码' })
  expect(app.sent(path)).toEqual([
    expect.objectContaining({
      money: '60000',
      paymentType: 'SELLER_PRE_DEPOSIT',
      customerName: '4001,王女士,13800004001',
      payMethod: 'H5_CASHIER_VSP_ORG',
    }),
  ])

  goBack()
  await account.answered('qdrPayCodeView')
  // The customer may have paid, so the screen shows the debt that is left.
  await vi.waitFor(() => expect(screen.queryByText(/充值金额不小于/)).toBeNull())
  await tap('显示付款码')
  await inView('qdrPayCodeView')
  replyAndClose(findView('qdrPayCodeView'), 'paid')
  expect(await account.answered('rechargeShowCode')).toHaveLength(2)
})

test('the seller pays himself, in a way that he chooses', async () => {
  await tap('本人支付')
  const submit = () => app.user.click(screen.getByRole('button', { name: '充值' }))
  await type(1, '50')
  await tap('微信支付')
  await says('充值金额必须大于或等于100.5元哦！')
  // The limit itself is refused, because `topUpAmountProblem` lets only amounts below 50,000
  // through.
  await type(1, '50000')
  await submit()
  await says('充值金额较大，请分批充值哦！')
  // Exactly the debt is enough. The way to pay that was tapped at 50 yuan wasn't kept, so the form
  // asks for one now.
  await type(1, '100.5')
  await submit()
  await says('请选择充值方式！')
  await tap('微信支付')
  await submit()
  await tap('支付成功')
  await account.answered('rechargeShowCode')
  expect(app.sent(path)).toEqual([expect.objectContaining({ money: '100.5', payMethod: 'WXAPP' })])
})
