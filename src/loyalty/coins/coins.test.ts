/*
 * Runs the daily check-in screen and the coin list in a test app with a simulated server. The
 * tests prepare single answers to show how the screens handle a refusal, zero amounts and a
 * missing list.
 */
import { expect, test, vi } from 'vitest'
import { toasts } from '@/platform/dialogs'
import { scrollUntil, startTestApp } from '../../../test/app'
import { openEmptyScreen } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'

test('a member signs in once a day, and the centre learns of it', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('member')
  const centre = openEmptyScreen('center.html', 'changed')
  const view = await open({ view: 'page/personal/signInDay' })
  const button = () => view.findByRole('button', { name: /签到/ })
  const isInRow = (days: number) =>
    vi.waitFor(() => expect(view.getByText(/连续签到/).textContent).toBe(`连续签到 ${days} 天`))
  await isInRow(5)

  // The first tap uses up this refusal, so the second one succeeds and raises 5 days to 6.
  world.answer('/app/customer/sign', { body: { code: -1, message: '系统繁忙' } })
  await user.click(await button())
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('系统繁忙'))
  await user.click(await button())
  await isInRow(6)
  expect((await button()).textContent).toContain('已签到')
  expect(toasts[0]?.text).toBe('签到成功')
  // The personal centre is told after a refusal, too: the member may have checked in on another phone.
  await vi.waitFor(() => expect(centre.heard).toHaveLength(2))

  await user.click(await button())
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('您今天已经签到过了！'))
  // Even a tap after today's check-in tells the centre again: 2 becomes 3.
  expect(centre.heard).toHaveLength(3)
  // `loadDailyCheckIns` asks for 10 entries a page, so 20 rows prove that scrolling loaded a
  // second page.
  await scrollUntil(() => expect(view.getAllByText(/^\d{4}-.*:\d\d$/)).toHaveLength(20))
})

test('coins are listed by tab, with their sign; the balance stays over a tab without any', async () => {
  const { open, user, world, sent } = await startTestApp()
  await signInAs('member', { cityId: 12 })
  const path = '/app/quencoin/variation/list'
  const nothing = { variationQuantity: 0, totalQuantity: 36 }
  world.answer(path, { body: { code: 0, content: { list: [nothing, nothing], pages: 1 } } })
  const view = await open({ view: 'page/personal/quencoin' })
  // A change of zero gets a plus sign.
  expect(await view.findAllByText('+0')).toHaveLength(2)
  view.getByText('（集Quencoin，门店有惊喜礼品！）')

  await user.click(view.getByText('使用'))
  await view.findByText('-10')
  // '使用' is at position 2 in `coinTabs`, and the server counts from 1, hence '3'.
  expect(sent(path).at(-1)).toMatchObject({ userID: '600', showType: '3', page: '1' })
  world.answer(path, { body: { code: 0, content: { list: null, pages: 0 } } })
  await user.click(view.getByText('获得'))
  await view.findByText('暂无数据')
  // An answer without entries carries no `totalQuantity`, so this balance must come from an
  // earlier one.
  view.getByText('36')
})
