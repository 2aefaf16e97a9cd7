/*
 * Checks two lists of goods as a visitor: one whose filter folds its many values away, and one
 * that loads more goods while the user scrolls.
 */
import { expect } from 'vitest'
import { test } from './app'

test('a filter with many values unfolds, and its choice stays in sight', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('辅料', { exact: true }).click()
  const goods = page.locator('[data-view=goodsOtherList]')
  await goods.getByRole('tab', { name: '电' }).click()

  const unfold = goods.getByRole('button', { name: '全部规格' })
  // The button must begin within a screen 390 px wide, not somewhere in the row that runs on to
  // the right.
  await expect.poll(async () => (await unfold.boundingBox())!.x).toBeLessThan(390)
  await unfold.click()
  const wire = goods.getByRole('button', { name: '6mm^2 双色' })
  await wire.click()
  await goods.getByRole('button', { name: '收起' }).waitFor({ state: 'detached' })
  const isInSight = async () => {
    const { x, width } = (await wire.boundingBox())!
    // The chosen value must lie wholly between 50 and 350 px, clear of both edges.
    return x > 50 && x + width < 350
  }
  await expect.poll(isInSight).toBe(true)
  await expect.poll(() => goods.getByRole('article').count()).toBe(2)
})

test('a long list goes on before the user reaches its end', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('涂料', { exact: true }).click()
  const list = page.locator('[data-view=goodsOilList]')
  const countGoods = () => list.getByRole('article').count()
  await expect.poll(countGoods).toBe(14)
  // Stops 200 px before the end, so the next goods must come without the end being reached.
  await list.locator('main').evaluate(pane => pane.scrollTo(0, pane.scrollHeight - pane.clientHeight - 200))
  await expect.poll(countGoods).toBeGreaterThan(14)
})
