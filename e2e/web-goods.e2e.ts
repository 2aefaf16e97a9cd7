import { expect } from 'vitest'
import { signInAsSeller, test } from './app'
import { isEndClearOf, sharedLink } from './web-pages'

test('goods that a seller shares open for everybody, with his price, their document and the terms', async ({
  page,
}) => {
  await signInAsSeller(page)
  await page.getByText('为您推荐').click()
  await page.locator('[data-view=hotGoods]').getByText('Harlund 竹炭净味内墙漆').first().click()
  const goods = page.locator('[data-view=goodsDetails]')
  const price = await goods.getByText(/^¥\d/).first().innerText()
  await goods.getByRole('button', { name: '分享' }).click()
  await page.getByText('微信好友').click()
  const link = await sharedLink(page)

  // The page must not need anything that the app has stored.
  await page.evaluate(() => localStorage.clear())
  await page.goto(link)
  await page.getByRole('heading', { name: 'Harlund 竹炭净味内墙漆', level: 1 }).waitFor()
  expect(await page.getByText(/^¥\d/).innerText()).toBe(price)
  const lastPage = page.getByAltText('第2页')
  await expect.poll(() => lastPage.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(600)

  const list = page.getByRole('dialog')
  for (const [row, content, close] of [
    // `知道了` isn't where the next row is. Two quick taps in one place would count as a double tap.
    ['净味漆买三送一', 'Ostrel 美纹纸', () => list.getByText('知道了').click()],
    ['配送 • 退货 • 退款', '退款注意事项：', () => page.goBack()],
  ] as const) {
    await page.getByText(row).click()
    await list.getByText(content).waitFor()
    await close()
    await list.waitFor({ state: 'hidden' })
  }

  const second = page.getByRole('button', { name: '第2张图片' })
  await second.click()
  await expect.poll(() => second.getAttribute('aria-current')).toBe('true')

  await expect.poll(() => isEndClearOf(page, '下载QuendryApp')).toBe(true)

  // Two fingers must enlarge the pictures of the gallery, too. One finger only turns to the next picture.
  await page.evaluate(() => scrollTo(0, 0))
  const browser = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map((x, id) => ({ x, y: 150, id })),
    })
  await touch('touchStart', 165, 225)
  for (let way = 10; way < 100; way += 10) await touch('touchMove', 165 - way, 225 + way)
  await touch('touchEnd')
  await expect.poll(() => page.evaluate(() => visualViewport!.scale)).toBeGreaterThan(1)
})
