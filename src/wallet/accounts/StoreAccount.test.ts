/*
 * Opens the store account screen in both its views as various kinds of staff and checks what each
 * may see and where taps lead. `openStore` starts a new app for each test, signs in, opens the
 * view and returns a `tap` that waits for its text. The test server in `world` holds the balances,
 * and `sent` lists the requests to a path, so a test can compare the screen with what was asked of
 * the server.
 */
import { expect, test } from 'vitest'
import { changeBalance } from '../../../backend/wallet/balances'
import { readAlert, screen, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import type { User } from '@/core/user'
import { findView } from '@/platform/views'

registerEmptyScreens('page/personal/myOrderDetail', 'page/personal/myOrderRTdetail')

const newer = { view: 'page/guide/storePreDepositb2', id: 'storePreDepositb' }
const older = { view: 'page/guide/storePreDepositb' }

async function openStore(who: string, { fields, as = newer }: { fields?: Partial<User>; as?: object } = {}) {
  const app = await startTestApp()
  await signInAs(who, fields)
  const account = await app.open(as as typeof newer)
  const tap = async (text: string | RegExp) => app.user.click(await account.findByText(text))
  return { ...app, account, tap }
}

/**
 * The seen parts are joined in this order, so each expected text in the table must keep it too.
 */
const parts = ['货返记录', '费用报销', '我要充值', '余额转出', '当前门店']

// With `storeId` 297 the head loses 我要充值 on the newer view but keeps it on the older one, because
// `storeAccountRights(true)` returns `mayTopUp: true` without asking whether deposits are closed.
test.each([
  ['head', {}, newer, '我要充值 余额转出 当前门店'],
  ['head', { storeId: 297 }, newer, '余额转出 当前门店'],
  ['franchise', {}, newer, '货返记录 费用报销 我要充值 余额转出 当前门店'],
  ['channel', {}, newer, '货返记录 费用报销 我要充值 当前门店'],
  ['operations', {}, newer, '货返记录 费用报销 我要充值 当前门店'],
  ['seller', {}, newer, undefined],
  ['head', { storeId: 297 }, older, '我要充值 余额转出'],
  ['franchise', {}, older, '货返记录 费用报销 我要充值 余额转出'],
  ['channel', {}, older, undefined],
])('%s %j sees at %j: %s', async (who, fields, as, seen) => {
  const { account, sent } = await openStore(who, { fields, as })
  if (seen) {
    // `queryByText` doesn't wait, so the screen must be there before the parts are looked up.
    await account.findByText('充值记录')
    expect(parts.filter(part => account.queryByText(part)).join(' ')).toBe(seen)
  } else {
    expect(await readAlert()).toBe('您没有权限查看门店预存款信息哦！')
    // A user without the right is turned away before the balance is even requested.
    expect(sent('/app/store/preDepositBalance')).toEqual([])
  }
})

test('operations look at another store, whose money they can’t withdraw', async () => {
  const { account, tap, user, sent } = await openStore('operations')
  await account.findByText('¥20,000.00')
  await tap('当前门店')
  await user.click(await screen.findByText('锦江店'))
  await account.findByText('¥12,000.00')
  // Choosing the store loads the log again. The last request counts, since an earlier one was for
  // the user's own store.
  expect(sent('/app/store/preDeposit/recharge/log').at(-1)).toMatchObject({ storeId: '297', size: '10' })
  expect(account.queryByText('余额转出')).toBeNull()
  await tap('我要充值')
  expect(findView('recharge')?.extras).toMatchObject({ storeBalance: 12000, storeId: 297 })
})

test('a franchise store sees its rebates, how it paid, and what it has in goods', async () => {
  const { account, tap } = await openStore('franchise')
  await tap('POS充值')
  await account.findByText('POS流水：260104889301')
  await tap('经销差价')
  await account.findByText('返利日期')
  await tap('货返记录')
  await account.findByText('¥880.00')
  await account.findByText('（当前余额：1,500.00）')
  expect(account.queryByText('我要充值')).toBeNull()
  await tap('门店预存款')
  await account.findByText('返利日期')
  await tap('当前门店')
  await screen.findByText('只有【龙泉加盟店】门店信息哦！')
})

test('what a store has spent leads to its document', async () => {
  const { world, tap } = await openStore('franchise')
  changeBalance(world, 'store 20011', 20, { type: '拒签退货返还', orderNumber: '2026001' })
  changeBalance(world, 'store 20011', 20, { type: '取消订单返还', orderNumber: '2026002' })
  // Without an order number there is no document to open, although 退单返还 is a type that leads to a
  // return.
  changeBalance(world, 'store 20011', 20, { type: '退单返还' })
  await tap('消费记录')
  await tap('退单返还')
  await screen.findByText('此条记录没有详情哦！')
  await tap('拒签退货返还')
  expect(findView('myOrderRTdetail')?.extras).toEqual({ orderNo: '2026001', noButton: 1 })
  // This type contains 返还 like the returns, yet `documentKindFor` makes it an order.
  await tap('取消订单返还')
  expect(findView('myOrderDetail')?.extras).toEqual({ orderNo: '2026002', noButton: 1 })
  // 订单消费 would be an order by its type, but `changeOrderType` is looked at first, and "JMS" makes
  // it a requisition.
  await tap('订单消费')
  expect(findView('myJMSOrderDetail')?.extras).toEqual({ orderNo: 'YHD202600011', titleName: '要货单' })
})
