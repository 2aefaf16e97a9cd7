/*
 * Opens the sales page with prepared server answers and compares the rows, headlines and requests
 * that result. The first test covers what is taken off a figure and how the result is cut or
 * rounded. The other two cover the period: how tabs share it, and how it moves as days pass.
 * Figures arrive asynchronously, so the checks wait for a text or poll.
 */
import { expect, test, vi } from 'vitest'
import { comeBackAt } from '../../test/phone'
import { successWith, openSales } from '../../test/sales'
import { toasts } from '@/platform/dialogs'

test.each([
  ['achievementQJ', ['¥8,765.50', '¥-300.00', '¥1,234.57']],
  ['achievement', ['¥10,000.00', '¥0.00', '¥1,234.56']],
] as const)(
  '%s: only the assessment takes off what goes to workers, and only in rows',
  async (page, rows) => {
    // With the deduction, 10000 - 1234.5 gives 8,765.50. The missing Westvale sales count as 0, so
    // 0 - 300 gives -300.00, and Morvane's empty string takes off nothing. The headline stays at
    // 10,000.00 and the rate at 10000 / 20000 = 50% in both versions.
    const figures = {
      targetSales: 20000,
      finishSales: 10000,
      gqPrimaryTessaryMoney: '1234.5',
      wvPrimaryTessaryMoney: 300,
      mvFinishSales: 100,
      mvPrimaryTessaryMoney: '',
    }
    // Without a deduction, 1234.567 must show as 1,234.56, which is cut. The difference 1234.567 -
    // 0.001 = 1234.566 must show as 1,234.57, which is rounded.
    const grades = { zdBarrelsSales: 1234.567, zdPrimaryTessaryMoney: 0.001, gdBarrelsSales: 1234.567 }
    const answers = [successWith(figures), successWith(grades)]
    const { isThere, sales, table } = await openSales('operations', answers, page)
    await isThere('合计财务销量10,000.00元')
    expect(sales.row('Harlund漆-涂料')).toEqual(['¥20,000.00', rows[0], '50.00%'])
    expect(sales.row('Westvale-涂料')[1]).toBe(rows[1])
    expect(sales.row('效果-Morvane艺术漆')[1]).toBe('¥100.00')
    const barrels = table('Harlund产品中高端销售数据')
    await vi.waitFor(() => expect(barrels.headline()).toContain('¥2,469.13'))
    expect(barrels.row('中端')[2]).toBe(rows[2])
    expect(barrels.row('高端')[2]).toBe('¥1,234.56')
  },
)

test('all tabs share a month; one that is too early for franchise stores is this month again', async () => {
  const { isThere, chooseDay, asked, view, user, world, tap } = await openSales(
    'operations',
    undefined,
    'achievementV0',
  )
  await isThere('2026年12月 本月')
  await chooseDay('业绩日期', '2019', '03')
  await isThere('2019年03月 本月')
  await isThere('.')
  expect(view.queryByText('Morvane-涂料')).toBeNull()
  expect(asked('XL').at(-1)).toMatchObject({ year: '2019', month: '3' })
  for (const field of ['startTime', 'version']) expect(asked('XL').at(-1)).not.toHaveProperty(field)
  world.answer('/app/statistics/personal/XLDetail', successWith([]))
  await user.click(view.getByRole('button', { name: 'Harlund漆-涂料订单' }))
  await view.findByText('2019年3月，没有相关订单数据，请更换日期查询！')

  await tap('会员')
  await view.findByText('会员结构')
  expect(asked('HYS').at(-1)).toMatchObject({ year: '2019', month: '3' })
  await tap('批发')
  expect(toasts[0]?.text).toBe('已为您刷新筛选日期！')
  await isThere('2026年12月 本月')
  await tap('零售')
  await isThere('2026年12月 本月')
})

test('a page that stays open shows this month up to today, until the user chooses other days', async () => {
  const { isThere, chooseDay, asked } = await openSales('operations', undefined, 'achievementQJ')
  const ends = () => asked('XL').map(({ endTime }) => endTime)
  await isThere('2026年12月 本月')
  comeBackAt('2026-12-28 08:00')
  await vi.waitFor(() => expect(ends()).toEqual(['2026-12-26', '2026-12-28']))
  await chooseDay('结束日期', '27')
  comeBackAt('2026-12-29 08:00')
  await chooseDay('结束日期', '29')
  // Skips the two automatic loads. Exactly one request per choice may follow, so coming back on
  // the 29th must not add another.
  await vi.waitFor(() => expect(ends().slice(2)).toEqual(['2026-12-27', '2026-12-29']))
})
