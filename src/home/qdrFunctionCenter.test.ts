/*
 * Works the editing mode of `qdrFunctionCenter` through its buttons and checks which shortcuts it
 * hands to the home. An empty `index` view stands in for the home and records
 * `refreshHomeFunctionIcon`; `saveAndReadTitles` saves, then reads the titles from the last
 * record.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openEmptyScreen } from '../../test/opener'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { visibleMenuItems, moreItem, type MenuItem } from '@/core/app/menu'
import { toasts } from '@/platform/dialogs'

async function openFunctionCentre(count: number) {
  const app = await startTestApp()
  await signInAs('seller')
  const home = openEmptyScreen('index', 'refreshHomeFunctionIcon')
  const homeList = [...visibleMenuItems('订单信息').slice(0, count), moreItem]
  const page = await app.open({ view: 'qdrFunctionCenter', extrasobj: { homeList } })
  await page.findByText('首页应用')
  const tap = (name: string) => app.user.click(page.getByRole('button', { name }))
  /** Returns the buttons with this title. The shortcut on the home comes first. */
  const icons = (title: string) => page.getAllByText(title).map(text => text.closest('button')!)
  const saveAndReadTitles = async () => {
    await tap('保存')
    // Lets pending promise callbacks run before the record is read.
    await new Promise(resolve => setTimeout(resolve))
    return (home.heard.at(-1)![1] as MenuItem[]).map(({ title }) => title)
  }
  return { ...app, tap, icons, saveAndReadTitles }
}

test('shortcuts are added up to the limit, removed, and put back by cancelling', async () => {
  const { user, tap, icons, saveAndReadTitles } = await openFunctionCentre(10)
  await tap('管理')
  await user.click(icons('产品券')[0]!)
  // 产品券 made it 11, so this one is refused. Removing 所有订单 leaves 10, and the second try succeeds.
  // `moreItem` doesn't count towards the limit.
  await user.click(icons('优惠券')[0]!)
  expect(toasts[0]?.text).toBe('首页最多添加11个应用，请先移除部分再添加！')
  await user.click(icons('所有订单')[0]!)
  await user.click(icons('优惠券')[0]!)
  const titles = await saveAndReadTitles()
  expect(titles).toHaveLength(11)
  expect(titles.slice(-2)).toEqual(['产品券', '优惠券'])
  expect(titles).not.toContain('所有订单')

  await tap('管理')
  await user.click(icons('产品券')[0]!)
  await tap('取消')
  await tap('管理')
  expect(await saveAndReadTitles()).toEqual(titles)
})

test('a shortcut that is dragged moves, and is not removed by the release', async () => {
  const { tap, icons, saveAndReadTitles } = await openFunctionCentre(6)
  // Gives every element the same box, 400 by 200 at the origin, as a fixed frame for the pointer
  // positions below.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 200))
  await tap('管理')
  const dragged = icons('所有订单')[0]!
  fireEvent.pointerDown(dragged)
  fireEvent.pointerMove(dragged, { clientX: 350, clientY: 50 })
  fireEvent.pointerMove(dragged, { clientX: 250, clientY: 50 })
  fireEvent.pointerUp(dragged)
  // A browser also sends a click after the release, but `fireEvent.pointerUp` doesn't. While
  // editing, a click on a shortcut removes it, so this one must have no effect.
  fireEvent.click(dragged)
  expect((await saveAndReadTitles()).slice(0, 4)).toEqual(['待付款', '待收货', '所有订单', '待评价'])
})
