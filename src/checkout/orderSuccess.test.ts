import { expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { closeViewsAboveTabs } from '@/core/app/navigation'
import { findView, addPermanentView, viewStack } from '@/platform/views'

/**
 * Opens the success screen above empty screens with the ids in `others`, the last of them directly
 * beneath it. `extras` can replace the amount of 0. Waits for the order number, so that tests can
 * read the screen's texts at once.
 */
async function openSuccess(extras: object, ...others: string[]) {
  const app = await startTestApp()
  await signInAs('seller')
  addPermanentView('opener', 'index')
  for (const id of others) openEmptyScreen(id)
  const success = await app.open({
    view: 'page/order/orderSuccess',
    extrasobj: { orderNo: 'DD1', money: 0, ...extras },
  })
  await success.findByText(/DD1/)
  const tap = async (name: string) => app.user.click(await success.findByRole('button', { name }))
  return { success, tap }
}

/**
 * Lists the ids from bottom to top. The permanent view `index` isn't among them, so the list is
 * empty at home.
 */
const open = () => viewStack.map(({ id }) => id)

test('an ordinary order closes the screens that led to it; home shows the launch view anew', async () => {
  const led = ['cart', 'chooseCustom', 'chooseGift', 'order']
  const { tap } = await openSuccess({ fromView: 'order' }, ...led)
  expect(open()).toEqual(['cart', 'orderSuccess'])
  const launch = findView('index')
  await tap('返回首页')
  expect(open()).toEqual([])
  // Compares the objects, because the id `index` stays the same when the view is replaced.
  expect(findView('index')).not.toBe(launch)
})

test('whoever turns back from his new order is not led to the material list again', async () => {
  const { tap } = await openSuccess({ fromView: 'order' }, 'listCheck', 'cart')
  await tap('查看订单')
  await vi.waitFor(() => expect(open()).toEqual(['myOrderDetail']))
})

test('what the user has entered for something else is still there after his order', async () => {
  // Makes an open screen report unsaved input. The screen must be open already, or `findView` has
  // nothing to add the form to.
  const hold = (id: string) => void findView(id)!.watchedForms.add({ isUnsaved: () => true, ask: vi.fn() })
  const { tap } = await openSuccess({}, 'visit', 'artPaintStore', 'artPaintStore-2', 'listCheck')
  hold('visit')
  hold('artPaintStore')
  closeViewsAboveTabs('orderSuccess', 'artPaintStore-2')
  // `listCheck` has gone: it holds no input and the call doesn't name it.
  expect(open()).toEqual(['visit', 'artPaintStore', 'artPaintStore-2', 'orderSuccess'])
  await tap('返回首页')
  // `artPaintStore-2` closes now, because only the other two hold input.
  expect(open()).toEqual(['visit', 'artPaintStore'])
})

test.each([
  [0, '下单成功'],
  ['0.01', '支付成功'],
])('after a payment of %s the user reads "%s"', async (money, title) => {
  const { success } = await openSuccess({ money })
  expect(success.getAllByText(title)).toHaveLength(2)
})

test('a last payment that others settle asks the owner for his rating', async () => {
  const extras = { fromView: 'artPaintSureOrder', resetTitle: '提交成功', orderType: 'TAIL_ORDER' }
  const { success } = await openSuccess(extras, 'artPaintDetail')
  // `resetTitle` takes precedence: the amount is 0 here too, which otherwise gives "下单成功".
  expect(success.getAllByText('提交成功')).toHaveLength(2)
  expect(open()).toEqual(['artPaintDetail', 'orderSuccess'])
  // The rating opens without a tap, and may take longer than the default wait of one second.
  await vi.waitFor(() => expect(open().at(-1)).toBe('qdrShareView'), 5000)
  expect(findView('qdrShareView')?.extras.shareUrl).toMatch(/number=DD1$/)
  await (await inView('qdrShareView')).findByText('满意度评价')
})
