/*
 * Applies for a shipment from the contract's detail and checks whether the cart opens. An order
 * that is being cancelled stops the application, while orders still waiting for their goods only
 * raise a question. `openContract` signs in, opens the detail and returns `apply`, which taps the
 * button anew at each call.
 */
import { expect, test, vi } from 'vitest'
import { findView } from '@/platform/views'
import { cancelOrder, orders } from '../../backend/orders/orders'
import { inView, readAlert, screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'

async function openContract(contractId: string) {
  const app = await startTestApp()
  await signInAs('seller')
  await app.open({ view: 'page/contractmanager/contractDetail', extrasobj: { contractId } })
  const apply = async () =>
    app.user.click(await (await inView('contractDetail')).findByRole('button', { name: '出货申请' }))
  return { ...app, apply, order: orders(app.world).find(order => order.contractNumber === contractId)! }
}

test('while an order is being cancelled nothing is shipped; afterwards its goods are there again', async () => {
  const { apply, order, world, sent } = await openContract('GC2026007')
  await apply()
  cancelOrder(world, order)
  expect(await readAlert()).toContain(`【${order.orderNumber}】处于【取消中】状态`)
  expect(findView('contractCart')).toBeUndefined()
  // The first request came from opening the contract. The second renews it after the alert, and
  // the next application has to wait for that.
  await vi.waitFor(() => expect(sent('/app/engineering/contract/detail')).toHaveLength(2))
  await apply()
  const cart = await inView('contractCart')
  await cart.findByText('剩余300袋')
})

test('whoever has orders waiting for their goods looks at them first, or goes on', async () => {
  const scrollTo = vi.spyOn(Element.prototype, 'scrollIntoView')
  const { apply, user } = await openContract('GC2026001')
  await apply()
  await user.click(await screen.findByRole('button', { name: '检查订单' }))
  // Checking the orders opens no other screen; the detail only scrolls to them, so the scroll is
  // what can be observed.
  await vi.waitFor(() => expect(scrollTo).toHaveBeenCalled())
  expect(findView('contractCart')).toBeUndefined()
  await apply()
  await user.click(await screen.findByRole('button', { name: '我要出货' }))
  await inView('contractCart')
})
