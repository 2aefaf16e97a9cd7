import { expect } from 'vitest'
import { signInAsSeller, test } from './app'

test('a seller serves a decoration company, from the goods to the door of the order', async ({ page }) => {
  await signInAsSeller(page)

  await page.getByText('切换门店').first().click()
  await page.locator('[data-view=sellerChooseCustom]').getByText('周工长').click()
  await page.getByText('晨光装饰').first().waitFor()

  await page.getByText('为您推荐').click()
  const goods = page.locator('[data-view=hotGoods] article')
  await goods.nth(0).getByRole('button', { name: '加入下料清单' }).click()
  await goods.nth(1).getByRole('button', { name: '加入下料清单' }).click()
  const plus = goods.nth(1).locator('.van-stepper__plus')
  await plus.click()
  await plus.click()
  // Once the cart covers the goods, they show no text.
  const prices = await goods.locator('strong').allInnerTexts()
  const [first, second] = prices.map(price => Number(price.replace('¥', '')))
  await page.getByRole('button', { name: '下料清单', exact: true }).click()

  const cart = page.locator('[data-view=cart]')
  await cart.getByText(`¥${(first! + 3 * second!).toFixed(2)}`).waitFor()
  await cart.getByRole('button', { name: /下一步/ }).click()
  // The order itself comes later: what it will read stands in the store.
  const stored = () => page.evaluate(() => localStorage.getItem('CapacitorStorage.materialList') ?? '[]')
  await expect.poll(async () => JSON.parse(await stored()).length).toBe(2)
})
