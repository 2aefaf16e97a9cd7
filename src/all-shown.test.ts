/*
 * Runs long paths through the whole app, from login to payment, with nearly all switches of
 * isShown on. Each path runs twice: once with every switch on, and once without the two menus that
 * take the place of others. The test back-end supplies the people and orders with which the
 * screens are compared.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { OrderExtras } from '@/checkout/order-draft'
import { isShown } from '@/core/app/hidden'
import { addPermanentView, showPermanentView } from '@/platform/views'
import { store } from '@/platform/store'
import { people } from '../backend/company/people'
import { orders } from '../backend/orders/orders'
import { inView, screen, waitUntilSettled, startTestApp } from '../test/app'
import { openOrder } from '../test/order'

// Switches on all hidden functions together: one day somebody will do this. The tests also fail after an error in the
// console, and after a request that the server doesn't know.

type Switch = keyof typeof isShown

describe.each<[string, Switch[]]>([
  ['all is shown', []],
  ['all is shown but the menus that take the place of others', ['functionMenu', 'shortcuts']],
])('%s:', (_, hidden) => {
  beforeEach(() => {
    // The switches live in one shared object, so each of them is set anew before each test, and
    // nothing is left over from the other run.
    for (const name of Object.keys(isShown) as Switch[]) isShown[name] = !hidden.includes(name)
  })

  test.each(['seller', 'admin', 'foreman', 'worker', 'driver', 'painter'])(
    '%s logs in from the home, and finds his personal centre',
    async account => {
      const { user, world } = await startTestApp()
      for (const seen of ['lauchFlag', 'funGuide1'] as const) store.set(seen, 'true')
      addPermanentView('index', 'index')
      showPermanentView('index')
      await waitUntilSettled()
      // The same text can stand in several places at once; the last one in the document is tapped.
      const tap = async (text: string) => user.click((await screen.findAllByText(text)).at(-1)!)
      await tap('我的')
      await tap('登录 / 注册')
      await tap('员工登录')
      const form = await inView('login')
      await user.type(await form.findByPlaceholderText('请输入用户名'), account)
      await user.type(form.getByPlaceholderText('请输入密码'), 'demo1234')
      await user.click(form.getByRole('checkbox'))
      await user.click(form.getByRole('button', { name: '登录' }))
      await waitUntilSettled()
      // Not every login ends in the personal centre. Where 首页 can be seen, its tab is opened
      // again.
      if (screen.queryByText('首页')) await tap('我的')
      const { name } = people(world).find(one => one.account === account)!.user
      expect(await screen.findAllByText(name!)).toBeTruthy()
      // Errors and unknown requests that come late must still fall into this test, as they make it
      // fail.
      await waitUntilSettled()
    },
  )

  // Each row names who orders, what the order starts with, and the address to choose from the
  // list.
  test.each<[string, OrderExtras, RegExp]>([
    ['member', {}, /天府花园/],
    ['seller', { customerId: 4001, customerType: 'MEMBER' }, /益州名邸/],
    ['head', { customerId: 4001, customerType: 'MEMBER' }, /天府花园/],
    ['foreman', {}, /迎春雅苑/],
  ])('%s places an order and pays it', async (as, extras, site) => {
    const { order, user, world } = await openOrder({ as, extras })
    await user.click(await order.findByText('请选择收货地址'))
    await user.click(await (await inView('address')).findByText(site))
    await user.type(await order.findByPlaceholderText('请输入税率'), '13')
    await user.click(await order.findByRole('button', { name: '提交订单' }))
    await user.click(await order.findByText('支付宝'))
    await user.click(await screen.findByText('支付成功'))
    // The message on the screen and the status on the server need not change at the same moment,
    // so the status is polled.
    await vi.waitFor(() => expect(orders(world)[0]).toMatchObject({ status: 'PENDING_SHIPMENT' }))
    await waitUntilSettled()
  })
})
