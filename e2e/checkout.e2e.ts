import { expect } from 'vitest'
import { materialListOf } from '../backend/cart/material-list'
import { orders } from '../backend/orders/orders'
import { signInAsSeller, test } from './app'

test('a seller serves a decoration company, from the goods to the paid order', async ({ page, backend }) => {
  await signInAsSeller(page)

  await page.getByText('切换门店').first().click()
  await page.locator('[data-view=sellerChooseCustom]').getByText('周工长').click()
  await page.getByText('晨光装饰').first().waitFor()

  await page.getByText('为您推荐').click()
  const list = page.locator('[data-view=hotGoods]')
  const goods = list.getByRole('article')
  await goods.nth(0).getByRole('button', { name: '加入下料清单' }).click()
  await goods.nth(1).getByRole('button', { name: '加入下料清单' }).click()
  const plus = goods.nth(1).locator('.van-stepper__plus')
  await plus.click()
  await plus.click()
  // The prices must be read now, because the cart will cover them.
  const prices = await goods.locator('strong').allInnerTexts()
  const [first, second] = prices.map(price => Number(price.replace('¥', '')))
  // One piece of the first goods and three of the second, since adding gives one and the two taps
  // on plus give two more. Prices of 10 and 20.5 make 71.50.
  const total = (first! + 3 * second!).toFixed(2)
  await list.getByRole('button', { name: /^下料清单/ }).click()

  const cart = page.locator('[data-view=cart]')
  await cart.getByText(`¥${total}`).waitFor()
  await cart.getByRole('button', { name: /下一步/ }).click()

  const order = page.locator('[data-view=order]')
  await order.getByText('请选择收货地址').click()
  await page.locator('[data-view=address]').getByText('益州名邸').click()
  await order.getByText('武侯中心仓').waitFor()
  // Until the freight is known, nothing can be ordered.
  await order.locator('.van-loading').waitFor({ state: 'detached' })
  // This is the same total as in the cart, so the test also expects that freight adds nothing for
  // this address.
  await order.getByText(`应付 ¥${total}`).waitFor()
  await order.getByRole('button', { name: '提交订单' }).click()
  const sheet = order.getByRole('dialog')
  await sheet.getByText('预收款').click()
  await page.locator('[data-view=qdrYSKListView]').getByText('¥12,000').click()
  await page.locator('[data-view=orderSuccess]').getByRole('heading', { name: '支付成功' }).waitFor()

  expect(orders(backend.world)[0]).toMatchObject({ status: 'PENDING_SHIPMENT', customer: { userId: 102 } })
  // Polling allows the list to be emptied a moment after the success heading appears.
  await expect.poll(() => materialListOf(backend.world, { userId: 102, identityType: 2 }).lines).toEqual([])
})
