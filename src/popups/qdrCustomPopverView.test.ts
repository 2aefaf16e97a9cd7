/*
 * Checks how a customer's follow-up status is changed, and how status histories and sales figures
 * are worded. The first two tests work through the dialog that changeStatus opens, with a site
 * whose contract has failed over the price. The others call plain functions and need no app.
 */
import { expect, test } from 'vitest'
import { customerSites } from '../../backend/visits/sites'
import { screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { statusHistoryLines } from './customer/follow-up'
import { memberSalesFigures } from './customer/sales'

const id = 'qdrCustomPopverView'
const path = '/app/employee/updateCustomerStatus'

async function changeStatus() {
  const app = await startTestApp()
  await signInAs('seller')
  // Takes a customer from the test server's own data, so that the update concerns one it knows.
  const { cusId } = customerSites(app.world)[0]!
  const site = { statusList: ['已签约', '签约失败', '订单取消'], status: '签约失败', cusId }
  const reasonInfo = {
    currentStatus: '签约失败',
    currentDesc: '价格高',
    failList: [{ id: 1, desc: '价格高' }],
    cancelList: [{ id: 1, desc: '搬家' }],
  }
  const extrasobj = { doType: 'changeStatus', ...site, reasonInfo }
  const { popup, answer } = await app.ask({ view: id, extrasobj })
  const tap = async (text: string) => app.user.click(await popup.findByText(text))
  return { app, tap, answer, cusId: String(cusId) }
}

test('a reason counts only for the status it was chosen for', async () => {
  const { app, tap, answer, cusId } = await changeStatus()
  await screen.findByText('签约失败(价格高)')
  // Choosing another status drops the reason of the former one. Were it kept, the price would be
  // sent as the reason for a cancelled order.
  await tap('订单取消')
  await tap('更新')
  expect(toasts[0]?.text).toBe('该状态必须要选择原因哦！')

  await tap('1.搬家')
  // The refused update leaves the dialog open with status and reason still chosen. The next tap
  // therefore sends the same fields again.
  app.world.answer(path, { body: { code: -1, message: '' } })
  await tap('更新')
  await screen.findByText('更新失败！')
  await screen.findByText('订单取消(搬家)')

  await tap('更新')
  expect(await answer).toBe(true)
  const fields = {
    userId: '100',
    identityType: '0',
    cusId,
    followStatus: '订单取消',
    followReason: '搬家',
  }
  expect(app.sent(path)).toEqual([fields, fields])
})

test('a status that needs no reason sends none', async () => {
  const { app, tap, answer, cusId } = await changeStatus()
  await tap('已签约')
  await tap('更新')
  await answer
  // The earlier reason is gone from the request, though the dialog opened with one.
  expect(app.sent(path)).toEqual([{ userId: '100', identityType: '0', cusId, followStatus: '已签约' }])
})

test('the history counts from the oldest change and shows the newest first', () => {
  const updateTime = '2026-03-01 10:00:00.0'
  // The rows go in with the oldest first and come out reversed, numbered 3 to 1. The text 'null'
  // counts as no reason, the fraction of a second is cut off, missing values become a hyphen, and
  // a reason without a status isn't shown.
  expect(
    statusHistoryLines([
      { updateName: '林晓', updateTime, followStatus: '签约失败', followReason: '价格高' },
      { updateName: '林晓', updateTime, followStatus: '无效单', followReason: 'null' },
      { followReason: '价格高' },
    ]),
  ).toEqual([
    '👉3.【-】于-更新为【-】状态。',
    '👉2.【林晓】于2026-03-01 10:00:00更新为【无效单】状态。',
    '👉1.【林晓】于2026-03-01 10:00:00更新为【签约失败】状态，变更原因：价格高。',
  ])
})

test('sales add up a member’s own orders and those of customers he brought', () => {
  const own = { sales: 1000.129, highNumber: 1, shoppingNumber: '2', returnNumber: 0 }
  const brought = { sales: '0.1', highSales: 50, shoppingNumber: 1200 }
  const rows = (one: object, other: object) =>
    memberSalesFigures(one, other).map(row => [row.label, row.total, row.own, row.brought])
  // Amounts are cut, not rounded: 1000.129 shows as 1,000.12, and the sum 1000.229 as 1,000.22.
  // Counts are added as numbers even if one is a text, so '2' and 1200 give 1,202. A figure
  // missing on one side counts as 0; one missing on both sides loses its row, while a real 0 keeps
  // it.
  expect(rows(own, brought)).toEqual([
    ['销量', '¥1,000.22', '¥1,000.12', '¥0.10'],
    ['高端数量', '1', '1', '0'],
    ['高端销量', '¥50.00', '¥0.00', '¥50.00'],
    ['购买次数', '1,202', '2', '1,200'],
    ['退货次数', '0', '0', '0'],
  ])
  // The server sends `null`, which arrives here as `undefined`.
  expect(rows(own, { highSales: undefined }).map(([label]) => label)).not.toContain('高端销量')
})
