/*
 * Opens a goods as a visitor and checks that its document's pages load, that tabs and scroll
 * position follow each other, and that going back closes the enlarged page.
 */
import { expect } from 'vitest'
import { test } from './app'

test('a goods shows the pages of its document, and its tabs lead to its parts', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('为您推荐').click()
  const list = page.locator('[data-view=hotGoods]')
  await list.getByRole('heading', { name: 'Harlund 竹炭净味内墙漆' }).first().click()

  const goods = page.locator('[data-view=goodsDetails]')
  const lastPage = goods.getByAltText('第2页')
  await goods.getByRole('tab', { name: '详情' }).click()
  // The natural width is 0 until the picture has loaded, so this also proves that the file
  // arrived.
  await expect.poll(() => lastPage.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(600)

  const selected = goods.getByRole('tab', { selected: true })
  await goods.getByRole('tab', { name: '评价' }).click()
  const isInSight = async () => (await goods.getByText('暂无评论').boundingBox())!.y < 844
  await expect.poll(isInSight).toBe(true)
  await expect.poll(() => selected.innerText()).toBe('评价')
  const scrollUp = () => goods.locator('main').evaluate(pane => pane.scrollBy(0, -50))
  // Each attempt scrolls another 50 px up, until the part above comes into sight and its tab is
  // selected.
  await expect.poll(() => scrollUp().then(() => selected.innerText())).toBe('详情')

  await lastPage.click()
  await page.getByText('2 / 3').waitFor()
  await page.goBack()
  await page.getByText('2 / 3').waitFor({ state: 'detached' })
})
