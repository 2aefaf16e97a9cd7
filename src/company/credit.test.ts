/*
 * Checks how a change of credit is put into words, and what the credit page shows and requests for
 * different users. The first test calls the formatting functions alone. The others sign in through
 * `openCredit`, adjust the simulated back-end if they need to, and then open the page with `show`.
 */
import { expect, test } from 'vitest'
import { balanceOf, changeBalance } from '../../backend/wallet/balances'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { ExtrasOf } from '@/platform/views'
import { creditChangeFacts, readCreditChange } from './credit'

// The kind of change decides the sign, not the number: 1234.5 spent becomes -¥1,234.50. An added
// 100 gets a plus, while -50 keeps its own minus behind the ¥, and 0 has neither sign nor
// decimals.
test.each([
  ['订单消费', 1234.5, '-¥1,234.50', 'contrary'],
  ['账单还款', 12.345, '-¥12.34', 'contrary'],
  ['签约额度增加', 100, '+¥100.00', true],
  ['退单返还', -50, '¥-50.00', true],
  ['退单返还', 0, '¥0', true],
])(
  'what credit was given or taken is told by the kind of change: %s of %d',
  (type, changeMoney, value, marked) => {
    const facts = creditChangeFacts(
      readCreditChange({ type, changeMoney, createTime: '2026-03-05 09:07:04.0' }),
    )
    expect(facts).toEqual([
      { label: '变更日期', value: '2026-03-05 09:07:04' },
      { label: '变更金额', value, marked },
      { label: '变更方式', value: type },
    ])
  },
)

/**
 * `show` is handed back instead of being called here, so that a test can change balances and
 * answers before the page loads them.
 */
async function openCredit(account: string, extrasobj?: ExtrasOf<'page/manager/backMoney'>) {
  const app = await startTestApp()
  await signInAs(account)
  return { ...app, show: () => app.open({ view: 'page/manager/backMoney', extrasobj }) }
}

test('the project manager of a small company sees its credit and its rebates', async () => {
  const { world, show, user, sent } = await openCredit('foreman')
  changeBalance(world, 'rebate 30001', 12.5, { type: '现金返利' })
  // Refuses one balance, whose place then shows ¥--. The other balance and the list of changes
  // must still appear.
  world.answer('/app/store/creditMoney/balance', { body: { code: -1, message: '系统繁忙' } })
  const page = await show()
  await page.findByText('¥472.50')
  expect(page.getByText('¥--')).toBeTruthy()
  await page.findByText('签约额度增加')
  await user.click(page.getByRole('tab', { name: '现金返利' }))
  await page.findByText('12.5')
  expect(sent('/app/employee/subvention/log')).toMatchObject([{ userId: '102', page: '1', size: '15' }])
})

test('of a large company he sees the credit alone; without any its place stays empty', async () => {
  const { world, show, sent } = await openCredit('monthly')
  // Takes away exactly what is there, which leaves a balance of 0.
  changeBalance(world, 'fund 30002', -balanceOf(world, 'fund 30002'), { type: '订单消费' })
  const page = await show()
  // Waiting for the list comes first, because the checks for absent texts would also pass on a
  // page that hasn't loaded yet.
  await page.findAllByText('订单消费')
  expect(page.queryByRole('tab')).toBeNull()
  expect(page.queryByText('¥0.00')).toBeNull()
  expect(sent('/app/store/subvention/balance')).toEqual([])
})

test("store staff see a company's credit, as its customer manager does", async () => {
  const extras = { cusInfo: { cusId: 30001, cusType: '21' }, sellerInfo: { empId: 116 } } as const
  const { show, sent } = await openCredit('head', extras)
  const page = await show()
  await page.findByText('签约额度增加')
  expect(page.queryByText('现金返利：')).toBeNull()
  // The ids come from the extras: `empId` 116 is sent as the user and `cusId` 30001 as the store.
  const asked = { userId: '116', identityType: '4', storeId: '30001' }
  expect(sent('/app/store/creditMoney/balance')).toEqual([asked])
  expect(sent('/app/employee/creditMoney/log')).toEqual([{ ...asked, page: '1', size: '15' }])
})
