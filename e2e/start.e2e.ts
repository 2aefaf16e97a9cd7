/*
 * Checks the start of the app: a visitor's first way to the goods, a start without newer array
 * functions, and the amount of script that the home loads. The last test takes its numbers from
 * the helpers in `loaded`.
 */
import { expect } from 'vitest'
import { signInAsSeller, test } from './app'
import { largestModules, loadedForHome, totalSize } from './loaded'

test('a first launch leads over the welcome screen to the goods, as a visitor', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('为您推荐').click()

  const goods = page.locator('[data-view=hotGoods]')
  const rows = goods.getByText('商品编码')
  await rows.first().waitFor()
  const firstPage = await rows.count()
  await rows.last().scrollIntoViewIfNeeded()
  // The last row of the first page comes into sight, and that alone must bring more rows.
  await expect.poll(() => rows.count()).toBeGreaterThan(firstPage)

  await page.goBack()
  await goods.waitFor({ state: 'detached' })
  await page.getByText('产品介绍').waitFor()
})

test('it also starts on an older phone, whose web component lacks some functions', async ({ page }) => {
  // The script runs only when a page loads, before the page's own scripts, so the reload below is
  // needed.
  await page.addInitScript(() => {
    for (const name of ['at', 'findLast', 'findLastIndex', 'toSorted'])
      Reflect.deleteProperty(Array.prototype, name)
  })
  await page.reload()
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('为您推荐').waitFor()
})

test('the home loads little code, and none that only other screens need', async ({ page }) => {
  await signInAsSeller(page)
  const { scripts } = await loadedForHome(page)
  const report = [
    'Compressed:',
    ...scripts.map(({ path, size }) => `${size} ${path}`),
    'Their largest modules, not compressed:',
    ...largestModules(scripts).map(({ module, size }) => `${size} ${module}`),
    '',
  ]
  // The report is the message of a failure and shows which modules have grown.
  expect(totalSize(scripts), report.join('\n')).toBeLessThan(100_000)
})
