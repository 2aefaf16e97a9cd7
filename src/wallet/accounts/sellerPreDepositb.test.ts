/*
 * Checks the seller's own account: refunds of top-ups, the rights to top up and refund, and the
 * documents behind the lines of the log. `openAccount` signs in, opens the screen and waits for
 * the first log, so tests can look at its lines at once. Some tests change balances in `world`,
 * while others replace the server's next answers with `world.answer`. The rule for refundable
 * amounts is also tested directly, without a screen.
 */
import { expect, test, vi } from 'vitest'
import { balanceOf, changeBalance } from '../../../backend/wallet/balances'
import { inView, readAlert, screen, scrollUntil, waitUntilSettled, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import type { User } from '@/core/user'
import { isAppCovered } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { parseSellerChange, refundableTopUpAmount } from './seller'

registerEmptyScreens('page/personal/myOrderDetail', 'page/personal/myOrderRTdetail')

async function openAccount(who: string, fields?: Partial<User>) {
  const app = await startTestApp()
  await signInAs(who, fields)
  const account = await app.open({ view: 'page/guide/sellerPreDepositb' })
  await account.findAllByText('充值日期')
  const tap = async (text: string) => app.user.click(await account.findByText(text))
  return { ...app, account, tap }
}

const path = '/app/employee/preDeposit/onlinePay/withdraw'

test('a part of a new top-up is refunded once, though the server seemed not to answer', async () => {
  const { world, account, tap, user, sent } = await openAccount('guizhou')
  const owed = balanceOf(world, 'seller 117')
  // The account starts below zero, which is why the first refund is refused.
  expect(owed).toBeLessThan(0)
  // `tap` needs a text that occurs once, so there must be one refundable line.
  expect(account.getAllByText('退款')).toHaveLength(1)
  const refund = async (amount: string) => {
    await tap('退款')
    await user.type(await screen.findByPlaceholderText('退款金额'), amount)
    await user.click(screen.getByText('确定'))
  }
  await refund('100')
  await screen.findByText('余额不足，不能退款！')
  await waitUntilSettled()

  // This covers the refund. Being paid in cash, the new line gets no 退款 of its own, and
  // `tap('退款')` still finds a single match.
  changeBalance(world, 'seller 117', 1000, { type: '充值', payType: 'CASH' })
  // This answer serves one request and moves no money. The next refund reaches the test server's
  // normal handling.
  world.answer(path, { status: 502 })
  // The log is held back until `showLog` is called, so that the test can see the app covered in
  // the meantime.
  const showLog = world.answer('/app/employee/preDeposit/log', { delay: Infinity })
  await refund('100')
  expect(await readAlert()).toBe('没有收到服务器的确认，操作可能已经成功，请核对后再试！')
  // The app stays covered until the user sees the new balance.
  await vi.waitFor(() => expect(isAppCovered.value).toBe(true))
  showLog()
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  // This is the line of the new top-up. The balance itself is lower, because the account started
  // below zero.
  await account.findByText('¥1,000.00')
  await refund('100')
  await account.findByText('（已退金额：¥100.00）')
  // 1000 came in and 100 went out, so just one of the two attempts has taken money.
  expect(balanceOf(world, 'seller 117')).toBe(owed + 900)
  expect(sent(path).at(-1)).toEqual({
    Id: '117',
    identityType: '0',
    amount: '100',
    orderNumber: 'CZ202600004',
  })

  await user.click(account.getByText('¥600.00'))
  expect(await readAlert()).toMatch(/超过7天如需退款的，请走线下报销流程/)
  await user.click(account.getByText('现金充值'))
  await screen.findByText('没有记录详情哦！')
})

const day = 24 * 60 * 60 * 1000
/**
 * Created at moment 0, so the age in the table can be passed as `now`.
 */
const topUp = { changeTypeDesc: '充值', payType: 'WE_CHAT', changeMoney: 100, returnMoney: 30, createTime: 0 }
// The default leaves 100 − 30 = 70. Seven days to the millisecond still count, and one second more
// doesn't. A missing or empty `returnMoney` rules out a refund, as does a way of paying that isn't
// among the online ones.
test.each([
  [{}, 6 * day, 70],
  [{ payType: 'T_ALIPAY', returnMoney: 0 }, 7 * day, 100],
  [{}, 7 * day + 1000, undefined],
  [{ returnMoney: 100 }, 0, undefined],
  [{ returnMoney: undefined }, 0, undefined],
  [{ returnMoney: '' }, 0, undefined],
  [{ payType: 'T_QUICK' }, 0, undefined],
])('of a top-up %j %i ms ago %s yuan can be refunded', (facts, age, left) => {
  expect(refundableTopUpAmount(parseSellerChange({ ...topUp, ...facts }), age)).toBe(left)
})

// An `undefined` screen means that the button for top-ups is absent.
test.each<[Partial<User>, topUp: string | undefined, refunds: boolean]>([
  [{}, 'rechargeShowCode', true],
  [{ storeId: 20052 }, 'recharge', false],
  [{ storeId: 71 }, 'recharge', false],
  [{ storeId: 297 }, undefined, false],
])('a seller %j tops up by %s, and sees refunds: %s', async (fields, screenId, refunds) => {
  const { account, tap } = await openAccount('guizhou', fields)
  expect(Boolean(account.queryByText('退款'))).toBe(refunds)
  expect(Boolean(account.queryByText('我要充值'))).toBe(screenId !== undefined)
  if (!screenId) return
  await tap('我要充值')
  expect(findView(screenId)?.extras).toMatchObject({ fromView: 'sellerPreDepositb', storeBalance: 0 })
})

test('what was spent leads to its order or return, and is no top-up to refund', async () => {
  const { world, account, tap } = await openAccount('guizhou')
  // Recent, paid by WeChat and with 70 left, this line passes each check of
  // `refundableTopUpAmount`. Just its type keeps 退款 away.
  const returned = { ...topUp, changeTypeDesc: '退单返还', createTime: Date.now(), orderNumber: 'T2026001' }
  const bought = { ...returned, changeTypeDesc: '订单消费', orderNumber: 'XS2026001' }
  const body = { code: 0, content: { list: [returned, bought], pages: 1 } }
  world.answer('/app/employee/preDeposit/log', { body })
  await tap('消费记录')
  await account.findByText('退单返还')
  expect(account.queryByText('退款')).toBeNull()
  await tap('退单返还')
  expect(findView('myOrderRTdetail')?.extras).toEqual({ orderNo: 'T2026001', noButton: 1 })
  await tap('订单消费')
  await inView('myOrderDetail')
  await vi.waitFor(() => expect(findView('myOrderDetail')?.extras.orderNo).toBe('XS2026001'))
})

test('changes of the same moment all show, also where a page of the log ends between them', async () => {
  const { world, account, tap } = await openAccount('guizhou')
  // With no `id` and the same time, the lines differ in `orderNumber` alone, which must be enough
  // to give them different keys.
  const bought = { changeTypeDesc: '订单消费', createTime: Date.now(), changeMoney: 5 }
  for (const orderNumber of ['XS2026001', 'XS2026002']) {
    const body = { code: 0, content: { list: [{ ...bought, orderNumber }], pages: 2 } }
    // The answers are used up in order, one for each page.
    world.answer('/app/employee/preDeposit/log', { body })
  }
  await tap('消费记录')
  await scrollUntil(() => account.getByText('XS2026002'))
  // `getByText` throws if the first line is gone, so this call is the check.
  account.getByText('XS2026001')
})
