import { expect } from 'vitest'
import { test } from './app'
import { webPageAddress, isEndClearOf, sharedLink, useWeChat } from './web-pages'

test('an article opens from the link that was shared, and its pictures load', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  // Taps at the beginning of the text. In the middle, the tap could count as the second part of a double tap.
  await page.getByText('产品介绍').click({ position: { x: 30, y: 10 } })
  await page.getByRole('button', { name: '分享' }).last().click()
  await page.getByText('微信好友').click()
  const link = await sharedLink(page)

  await page.goto(link)
  await page.getByText('二、不能退的商品').waitFor()
  expect(await page.title()).toBe('退货说明')
  const picture = page.locator('img').first()
  await expect.poll(() => picture.evaluate((shown: HTMLImageElement) => shown.naturalWidth)).toBe(780)
  await expect.poll(() => isEndClearOf(page, '用QuendryApp打开')).toBe(true)
})

test('the download page loads anew once, and tells WeChat users how to go on', async ({ page }) => {
  await page.goto(webPageAddress(page, 'upgrade', '?a=1'))
  await expect.poll(() => page.url()).toMatch(/\/upgrade\?a=1\?S=\w+$/)
  const address = page.url()
  await page.getByAltText('App Store 下载').click()
  await page.getByRole('heading', { name: 'Quendry' }).waitFor()
  await expect.poll(() => page.url()).toMatch(/\/app-store$/)

  await useWeChat(page)
  await page.goto(address)
  const hint = page.getByText('在浏览器打开')
  for (const button of ['App Store 下载', 'Android 下载']) {
    await page.getByAltText(button).tap()
    // The hint now covers the button. The second part of a double tap must not close the hint.
    await page.getByAltText(button).tap({ force: true })
    await hint.click()
    await hint.waitFor({ state: 'hidden' })
  }
  expect(page.url()).toBe(address)
})

test('the colour features find their files from the folder that is their own', async ({ page }) => {
  await page.goto(new URL('/servers/services/qdrWeb0/page/paletteFeatures', page.url()).href)
  const wall = page.getByLabel('选择颜色').first()
  await wall.getByLabel('颜色2').click()
  await wall.getByRole('button', { name: '颜色2', pressed: true }).waitFor()
})
