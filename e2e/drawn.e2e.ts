import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { fillMaterialList } from '../backend/cart/material-list'
import { signInAsSeller, test } from './app'

/** A black photo comes from the album. */
async function givePhoto(page: Page) {
  const photo = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    canvas.getContext('2d')!.fillRect(0, 0, canvas.width, canvas.height)
    return canvas.toDataURL().split(',')[1]!
  })
  const album = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '选择图片' }).click()
  await (
    await album
  ).setFiles({ name: 'site.png', mimeType: 'image/png', buffer: Buffer.from(photo, 'base64') })
}

test('web pages fill the screen, ticks have a colour, the keypad hides no line, photos carry their watermark', async ({
  page,
  backend,
}) => {
  fillMaterialList(backend.world, { userId: 100, identityType: 0 })
  await signInAsSeller(page)

  await page.getByAltText('旧墙焕新季').first().click()
  const article = page.locator('[data-view=qdrWeb] iframe')
  await expect.poll(async () => (await article.boundingBox())?.height).toBeGreaterThan(700)
  await page.goBack()

  await page.locator('#tab-bar').getByText('下料清单').click()
  const fixedTick = page.locator('.van-checkbox__icon--disabled i').first()
  const colour = await fixedTick.evaluate(tick => getComputedStyle(tick).backgroundColor)
  expect(colour).toBe('rgb(239, 167, 170)')

  // On the smallest phone the last line stands between the header and the keypad while its quantity is typed.
  const screen = page.viewportSize()!
  await page.setViewportSize({ width: 320, height: 568 })
  const list = page.locator('.cart')
  const line = list.locator('article').last()
  await line.getByRole('spinbutton').click()
  const keypad = page.getByRole('dialog')
  const isInSight = async () => {
    const parts = [list.locator('header').first(), line.getByRole('heading'), line.locator('input'), keypad]
    const boxes = await Promise.all(parts.map(part => part.boundingBox()))
    const [header, name, quantity, keys] = boxes.map(box => box!)
    return name!.y > header!.y + header!.height && quantity!.y + quantity!.height < keys!.y
  }
  await expect.poll(isInSight).toBe(true)
  await keypad.getByText('关闭').click()
  await page.setViewportSize(screen)

  // Its callers come later: until then a push message opens it.
  const detail = { banner: 'qdrPhotoWaterMark' }
  await page.evaluate(detail => dispatchEvent(new CustomEvent('push', { detail })), detail)
  await givePhoto(page)
  const photo = page.getByRole('img', { name: '打卡记录' })
  const countWhite = () =>
    photo.evaluate((canvas: HTMLCanvasElement) => {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      return data.filter((value, index) => index % 4 === 0 && value > 200).length
    })
  await expect.poll(countWhite).toBeGreaterThan(500)
})
