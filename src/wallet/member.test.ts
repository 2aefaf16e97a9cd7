/*
 * Takes one member's money through a top-up, a payout request and the cancellation of that
 * request. After each step, one helper compares the wallet, the centre and the balance on the test
 * server. The steps build on each other: each expected amount follows from the one before, so
 * their order matters.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { payerBalances } from '../../backend/wallet/balances'
import { findUser } from '../../backend/company/people'
import { inView, readAlert, screen } from '../../test/app'
import { launchAs } from '../../test/launched'
import { moneyText } from '@/core/texts/format'
import { goBack, openView } from '@/platform/views'

test('a member pays in, has money paid out and takes that back: wallet, centre and pay sheet agree', async () => {
  const app = await launchAs('member')
  const centre = await inView('center.html')
  openView({ view: 'page/wallet' })
  const wallet = await inView('wallet')
  const payer = findUser(app.world, { userId: 600, identityType: 6 })!
  // The total stays 2,200 above the member's own balance throughout. The centre is searched for
  // the plain number, such as 1280.5, without a thousands separator. The checks are repeated until
  // they pass, because the screens catch up in their own time.
  const shows = (total: string, own: string) =>
    vi.waitFor(() => {
      expect(wallet.getByText(total)).toBeTruthy()
      expect(wallet.getByText(`¥${own}`)).toBeTruthy()
      const { preDeposit } = payerBalances(app.world, payer)
      expect(moneyText(preDeposit)).toBe(own)
      expect(centre.getByText('账户余额').parentElement!.textContent).toContain(String(preDeposit))
    })
  await shows('¥3,480.50', '1,280.50')

  await app.tap(wallet, '我要充值')
  const topUp = await inView('recharge')
  await app.write(topUp, '请输入充值金额', '100')
  await app.press(topUp, '充值')
  await app.user.click(await screen.findByText('支付成功'))
  await shows('¥3,580.50', '1,380.50')

  await app.tap(wallet, '余额转出')
  const form = await inView('withdrawDeposit')
  await app.write(form, '请输入申请人姓名', '李业主')
  await app.write(form, '请输入支付宝账号', 'li@example.com')
  await app.write(form, '请输入提现金额', '80.5')
  await app.tap(form, '提交申请')
  await readAlert()
  await inView('withdrawList')
  goBack()
  // The request alone lowers the balance, before anybody has paid out: 1,380.50 − 80.50 =
  // 1,300.00.
  await shows('¥3,500.00', '1,300.00')

  await app.tap(wallet, '余额转出')
  await app.tap(await inView('withdrawDeposit'), '申请记录')
  await app.tap(await inView('withdrawList'), '取消申请')
  await app.user.click(await screen.findByText('确定'))
  await screen.findByText('已取消提现')
  goBack()
  // This time the list was opened from the form, so two steps lead back to the wallet.
  await nextTick()
  goBack()
  await shows('¥3,580.50', '1,380.50')
})
