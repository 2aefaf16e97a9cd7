/*
 * Checks the wallet of members and a foreman: the balances with their parts, the logs, and the
 * forms that receive a balance. `openWallet` can make one path fail for the first request of the
 * screen. The tests then follow how the wallet recovers, by a tap that needs the balance or by 重试,
 * and how it reloads after `tellChange('account')`.
 */
import { expect, test, vi } from 'vitest'
import { balanceOf, changeBalance } from '../../../backend/wallet/balances'
import { inView, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { tellChange } from '@/core/server/changes'
import { toasts } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'

async function openWallet(who: string, unanswered?: string) {
  const app = await startTestApp()
  await signInAs(who)
  // This has to come after the sign-in and before the wallet opens, so that the wallet's own first
  // request fails.
  if (unanswered) app.world.answer(unanswered, { status: 502 })
  const wallet = await app.open({ view: 'page/wallet' })
  const tap = async (text: string) => app.user.click(await wallet.findByText(text))
  return { ...app, wallet, tap }
}

test('a member sees what he has and where it is from; a top-up leads back to the first log', async () => {
  const { world, wallet, tap, user } = await openWallet('member')
  const amounts = (['member 600', 'deposit 600', 'gift 600'] as const).map(part => balanceOf(world, part))
  expect(amounts).toEqual([1280.5, 2000, 200])
  // The first amount is the total: 1280.5 + 2000 + 200 = 3480.5.
  for (const amount of ['¥3,480.50', '¥1,280.50', '¥2,000.00', '¥200.00']) await wallet.findAllByText(amount)
  await tap('预存赠送')
  await wallet.findByText('有效')
  goBack()

  await tap('消费记录')
  // The log shows a withdrawal as well as an order.
  expect(await wallet.findAllByText('消费日期')).toHaveLength(2)
  changeBalance(world, 'member 600', 12.5, { type: '充值' })
  const answer = world.answer('/app/customer/PreDeposit/recharge/log', { delay: Infinity })
  tellChange('account')
  // While the answer is held back, lines of neither log may show. Otherwise old lines could pass
  // for the new log.
  await vi.waitFor(() => expect(wallet.queryByText(/^(消费|充值)日期$/)).toBeNull())
  answer()
  await wallet.findByText('¥12.50')
  await wallet.findByText('¥3,493.00')

  await tap('我要充值')
  // The form for top-ups gets the total, 3480.5 + 12.5.
  expect(findView('recharge')?.extras).toEqual({ myBalance: 3493 })
  await tap('余额转出')
  // Deposits and gifts can't be withdrawn, so this form gets 1280.5 + 12.5 alone.
  expect(findView('withdrawDeposit')?.extras).toEqual({ myBalance: 1293 })

  await user.click(wallet.getAllByText('充值金额')[1]!)
  await (await inView('myPromotion')).findByText('【墙漆充值送预存款】的促销详情')
  await tap('充值促销')
  await vi.waitFor(() => expect(findView('myPromotion')?.extras.tempList).toBeUndefined())
})

test('a token that had expired costs a member none of his promotions', async () => {
  const app = await startTestApp()
  await signInAs('member')
  // The server forgets the session while the app keeps its token, so the wallet's first requests
  // carry a token that is no longer valid.
  app.world.sessions.clear()
  const wallet = await app.open({ view: 'page/wallet' })
  await wallet.findByText('充值促销')
})

test.each([
  ['member', '/app/customer/preDeposit/balance', 1280.5],
  ['foreman', '/app/store/preDeposit/balance', 5350.1],
])('without a balance %s is led to no form that needs it', async (who, path, myBalance) => {
  const { world, wallet, tap } = await openWallet(who, path)
  // The balance is unknown here, so waiting for amounts means waiting for the log.
  await wallet.findAllByText(/^¥[\d,.]+$/)
  expect(wallet.getAllByText('¥--')).toHaveLength(who === 'member' ? 4 : 1)
  // The tap asks for the missing balance again. This second failure must show the server's message
  // and open no form.
  world.answer(path, { body: { code: -1, message: '系统繁忙' } })
  await tap('余额转出')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('系统繁忙'))
  expect(findView('withdrawDeposit')).toBeUndefined()

  // The prepared answers are used up, so this tap loads the balance and goes on to the form.
  await tap('余额转出')
  await vi.waitFor(() => expect(findView('withdrawDeposit')?.extras).toEqual({ myBalance }))
  expect(wallet.queryByText('¥--')).toBeNull()
})

test('once the log can be loaded after a failure, so can the balance', async () => {
  const app = await startTestApp()
  await signInAs('member')
  for (const path of ['/app/customer/preDeposit/balance', '/app/customer/PreDeposit/recharge/log'])
    app.world.answer(path, { status: 502 })
  const wallet = await app.open({ view: 'page/wallet' })
  // `findByText` accepts one match, so a single 重试 has to bring back both the log and the balance.
  await app.user.click(await wallet.findByText('重试'))
  await wallet.findByText('¥3,480.50')
})
