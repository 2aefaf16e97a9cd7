/*
 * Mounts `PeopleList` on a small screen of its own and unfolds it level by level: customer
 * managers, their members, and the members' orders. The debts supply the data, through
 * `findDebtsBySeller` for the top level and `debtSource` for the levels below. The test also
 * covers a failed request and a debt that changes while its member is unfolded.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { tellChange } from '@/core/server/changes'
import { page, registerScreens } from '@/platform/screens'
import { usePagedList } from '@/ui/paged-list'
import { findOrder, recordRepayment } from '../../backend/orders/orders'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { findDebtsBySeller, debtSource, type Debt } from './debts/debts'
import { personKey } from './people'
import PeopleList from './PeopleList.vue'

const Debtors = defineComponent(() => {
  const pages = usePagedList(findDebtsBySeller, { key: personKey })
  const row = ({ order }: { order: Debt }) => h('li', order.orderNumber)
  return () => h(PeopleList<Debt>, { pages, source: debtSource }, { default: row })
})
registerScreens({ debtors: page(async () => ({ default: Debtors })) })

const members = '/app/seller/arrearsAudit/customer/list'

test('the head unfolds a seller, his members and their orders; what fails can be asked again', async () => {
  const { open, user, world, sent } = await startTestApp()
  await signInAs('head')
  const view = await open({ view: 'debtors' })
  // The name is only a part of the row. The element with `aria-expanded` is the one that unfolds.
  const row = async (name: string) => (await view.findByText(name)).closest<HTMLElement>('[aria-expanded]')!
  const tapRow = async (name: string) => user.click(await row(name))

  world.answer(members, { body: { code: -1, message: '系统繁忙' } })
  await tapRow('唐敏')
  await view.findByText('系统繁忙')
  await user.click(view.getByText('重试'))
  await view.findByText('恒筑装饰')
  await user.click(view.getByText('点击，加载更多会员'))
  await view.findByText('没有更多信息了!')
  // Page 1 is asked for twice, because the first request failed. Only then does page 2 follow.
  expect(sent(members).map(({ page }) => page)).toEqual(['1', '1', '2'])

  await tapRow('恒筑装饰')
  const number = (await view.findByRole('listitem')).textContent
  // Only one member is unfolded at a time.
  await tapRow('美居工坊')
  await vi.waitFor(() => expect(view.getByRole('listitem').textContent).not.toBe(number))

  // After a debt has changed, the same member is still unfolded.
  const order = findOrder(world, view.getByRole('listitem').textContent)
  const owed = () => row('美居工坊').then(one => within(one).getByText(/^¥/).textContent)
  const before = await owed()
  // This changes the debt on the server alone. The list learns of it through `tellChange`.
  recordRepayment(world, order, { payType: 'WECHAT', amount: 100, time: world.now().getTime() })
  tellChange('order', order.orderNumber)
  await vi.waitFor(async () => expect(await owed()).not.toBe(before))
  expect(view.getByRole('listitem').textContent).toBe(order.orderNumber)

  await tapRow('唐敏')
  // Folding the customer manager also hides the members below him.
  expect(view.queryByText('美居工坊')).toBeNull()
})
