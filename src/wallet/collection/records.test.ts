/*
 * Checks how receipts and their movements are shown, and how the list searches and opens them. The
 * amounts, badge and promotion are checked with one hand-made receipt, while the search runs on
 * the receipts of the test server. Movements need no screen, since a plain function returns their
 * facts.
 */
import { expect, test, vi } from 'vitest'
import { receipts } from '../../../backend/wallet/receipts'
import { inView, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { receiptMovementFacts, type ReceiptRecord } from './records'

const path = '/app/advOrder/page/condition'

async function start() {
  const app = await startTestApp()
  await signInAs('seller')
  return app
}

const record = {
  id: 1,
  advOrderNo: 'YS1',
  actNumber: 'ZK1',
  actTitle: '真石漆',
  customerName: '刘经理',
  customerType: 'XZ',
  payAmount: 5800,
  useAmount: 1234.5,
  returnAmount: 100,
} satisfies ReceiptRecord

// Both screens must show 5800 − 1234.5 − 100 = 4465.5 as available. The older one leaves out the
// promotion and the badge for `XZ`, so it shows neither text.
test.each([
  ['page/guide/myPaymentCodeRecord', ['小装', '真石漆(编码:ZK1)']],
  ['page/guide/myFinancePaymentRecord', []],
])('%s shows what is left of a receipt', async (view, more) => {
  const app = await start()
  app.world.answer(path, { body: { code: 0, content: { list: [record], total: 1 } } })
  const list = await app.open({ view })
  await list.findByText('¥4,465.50')
  list.getByText('¥5,800.00')
  list.getByText('¥100.00')
  expect(['小装', '真石漆(编码:ZK1)'].filter(text => list.queryByText(text))).toEqual(more)
})

// Without an `ordNo`, both rows count as money paid in. A text loses its fraction of a second, and
// missing minutes and seconds become zeros. A missing amount becomes `--`.
test.each([
  ['2026-03-05 07:08:09.0', 5800, ['-', '2026-03-05 07:08:09', '¥5800']],
  [{ year: 2026, monthValue: 3, dayOfMonth: 5, hour: 7 }, undefined, ['-', '2026-03-05 07:00:00', '¥--']],
])('a collection among the uses of a receipt shows when it came in, at %o', (payTime, money, values) => {
  expect(receiptMovementFacts({ payTime, money }).map(({ value }) => value)).toEqual(values)
})

test('a search stays until the list is loaded again; a receipt opens by its own number', async () => {
  const app = await start()
  const [first] = receipts(app.world)
  // The server's search for the first receipt's number also finds this receipt, and lists it first.
  receipts(app.world).unshift({ ...first!, id: 9, advOrderNo: `${first!.advOrderNo}0`, payAmount: 77 })
  const list = await app.open({ view: 'page/guide/myPaymentCodeRecord' })
  await list.findByText('周工长')
  await app.user.click(list.getByLabelText('搜索'))
  await app.user.type(list.getByPlaceholderText('单号、付款人姓名或电话'), '李业主{Enter}')
  await vi.waitFor(() => expect(list.queryByText('周工长')).toBeNull())
  await list.findByText(first!.advOrderNo)
  await app.user.click(list.getByText('取消'))
  // The first load and the search make two requests. Leaving the search sends none, because the
  // listing has `stays`.
  expect(app.sent(path)).toHaveLength(2)

  // The longer number comes first in the server's answer, so this fails unless `findReceipt`
  // compares the whole number.
  await app.user.click(list.getByText(first!.advOrderNo))
  const detail = await inView('myPaymentCodeRecordDetail')
  await detail.findByText('(合计收款：1笔）')
  detail.getByText(first!.advOrderNo)
  detail.getByText('还没有使用明细哦！')

  await app.user.click(list.getByText('全部'))
  await list.findByText('周工长')
  expect(app.sent(path).at(-1)).toMatchObject({ keywords: '', getType: '' })
})
