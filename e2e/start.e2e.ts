import { expect } from 'vitest'
import { test } from './app'

test('a first launch leads over the welcome screen to the goods, as a visitor', async ({ page, backend }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('热销商品').click()

  const goods = page.locator('[data-view=hotGoods]')
  await goods.getByText('商品编码').first().waitFor()
  const first = await goods.getByText('商品编码').count()
  await page.mouse.move(200, 500)
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2000)
      return goods.getByText('商品编码').count()
    })
    .toBeGreaterThan(first)

  await page.goBack()
  await goods.waitFor({ state: 'detached' })
  await page.getByText('热销商品').waitFor()
  expect(backend.world.log.filter(({ path }) => path.includes('hot/list')).length).toBeGreaterThan(1)
})
