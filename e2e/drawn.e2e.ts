/*
 * Checks what the app draws by looking at pixels and positions, not only at texts. Photos come
 * from `givePhoto`, which answers the file chooser with a black picture, so that any bright pixel
 * must come from the app's own drawing. Positions are compared through the boxes of elements, in
 * two tests on a small phone's screen, and screenshots are compared byte for byte. Every test
 * signs in as a seller before it opens a screen.
 */
import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import { fillMaterialList } from '../backend/cart/material-list'
import { openByPush, stablePlace, signInAsSeller, test } from './app'
import { webPageAddress } from './web-pages'

/** Chooses a black photo in the album, which this button opens. */
async function givePhoto(page: Page, button: string) {
  // The canvas keeps its default size of 300 by 150 pixels and its default black fill. In a data
  // URL the base64 text follows the first comma, and this is the part that `Buffer.from` decodes
  // below.
  const photo = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    canvas.getContext('2d')!.fillRect(0, 0, canvas.width, canvas.height)
    return canvas.toDataURL().split(',')[1]!
  })
  // The wait starts before the click, because the event could otherwise pass unheard. Awaiting it
  // on this line would block the click that causes it.
  const album = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button }).click()
  await (
    await album
  ).setFiles({ name: 'site.png', mimeType: 'image/png', buffer: Buffer.from(photo, 'base64') })
}

test('web pages fill the screen, ticks have a colour, the keypad hides no line, photos carry their watermark', async ({
  page,
  backend,
}) => {
  // The list is filled before the app opens it, so that the later steps find a fixed tick and a
  // line with a quantity.
  fillMaterialList(backend.world, { userId: 100, identityType: 0 })
  await signInAsSeller(page)

  await page.getByAltText('旧墙焕新季').first().click()
  const article = page.locator('[data-view=qdrWeb] iframe')
  // A frame that isn't visible has no box. The comparison then fails for this attempt, and the
  // poll tries again.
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
    // With a header that ends at 46 px and a keypad that begins at 330 px, the name must start
    // below 46 and the quantity must end above 330.
    return name!.y > header!.y + header!.height && quantity!.y + quantity!.height < keys!.y
  }
  await expect.poll(isInSight).toBe(true)
  await keypad.getByText('关闭').click()
  await page.setViewportSize(screen)

  await openByPush(page, 'qdrPhotoWaterMark')
  await givePhoto(page, '选择图片')
  const photo = page.getByRole('img', { name: '打卡记录' })
  const countWhite = () =>
    photo.evaluate((canvas: HTMLCanvasElement) => {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      // Each pixel has four values, and every fourth one from index 0 is its red. The photo is
      // black, so a red above 200 comes from the watermark.
      return data.filter((value, index) => index % 4 === 0 && value > 200).length
    })
  await expect.poll(countWhite).toBeGreaterThan(500)
})

test('a dark mode that the browser forces on pages turns no colour round', async ({ page }) => {
  await signInAsSeller(page)
  const browser = await page.context().newCDPSession(page)
  const setDark = async (enabled: boolean) => {
    // The browsers of 2021 can't force a dark mode.
    await browser.send('Emulation.setAutoDarkModeOverride', { enabled }).catch(() => {})
    await page.emulateMedia({ colorScheme: enabled ? 'dark' : 'light' })
  }
  const expectSame = async (part: Locator) => {
    // The light picture has to come first, because `setDark` changes the whole page. The last step
    // goes back to light, so that the next part starts from the same state.
    const light = await part.screenshot()
    await setDark(true)
    expect(light.equals(await part.screenshot())).toBe(true)
    await setDark(false)
  }
  await openByPush(page, 'page/palette/palette')
  await expectSame(page.locator('[data-view=palette] [style*=background-color]').first())
  await page.goto(webPageAddress(page, 'qdrOrderPayDone'))
  await expectSame(page.getByText('支付成功'))
})

test('a business card is drawn anew with the part of a photo that the seller has chosen', async ({
  page,
  backend,
}) => {
  await signInAsSeller(page)
  await openByPush(page, 'page/guide/myBusinessCardInfo')
  await page.getByRole('button', { name: '编辑' }).click()
  for (const picture of ['上传头像', '上传微信二维码']) {
    await page.getByRole('button', { name: picture }).click()
    await givePhoto(page, '从相册选择')
    await page.getByRole('button', { name: '旋转45°' }).click()
    await page.getByRole('button', { name: '确定裁剪' }).click()
    await page.locator('[data-view=editPicture]').waitFor({ state: 'detached' })
  }
  // A key presses the button: the app ignores a tap where another button has just been.
  await page.getByRole('button', { name: '保存' }).press('Enter')

  // Returns the fields of the newest save request, or undefined while there is none, so that the
  // poll below can ask from the start. Only after that poll may the fields be taken apart.
  const saved = () =>
    backend.world.log.filter(({ path }) => path === '/app/applets/saveAppletsEmployeeCard').at(-1)?.fields
  await expect.poll(() => saved()?.attribute1).toBeTruthy()
  const { picUrl, attribute1, shareCardUrl } = saved()!
  /** Returns the size of a picture, and how much of it is black. */
  const look = (address?: string) =>
    page.evaluate(async address => {
      const picture = new Image()
      picture.src = address
      await picture.decode()
      const canvas = document.createElement('canvas')
      // `Object.assign` returns the canvas, so the size is read back from it. It must be set
      // before the picture is drawn, because setting a canvas's size clears it.
      const { width, height } = Object.assign(canvas, { width: picture.width, height: picture.height })
      const context = canvas.getContext('2d')!
      context.drawImage(picture, 0, 0)
      const { data } = context.getImageData(0, 0, width, height)
      const black = data.filter((value, index) => index % 4 === 0 && value < 50).length
      // A picture of 300 by 150 pixels with 22,500 black ones gives 0.5.
      return { width, height, black: black / width / height }
    }, address!)
  // The portrait must be a square of four fifths of the screen's width, rounded down: a width of
  // 390 gives 312.
  const side = Math.floor(page.viewportSize()!.width * 0.8)
  const portrait = await look(picUrl)
  expect(portrait).toMatchObject({ width: side, height: side })
  // The corners of the picture aren't black, because the turned photo doesn't reach them.
  expect(portrait.black).toBeGreaterThan(0.5)
  expect(portrait.black).toBeLessThan(0.99)
  for (const card of [attribute1, shareCardUrl]) expect((await look(card)).black).toBeGreaterThan(0.01)
})

test('with large letters on a small phone every button and label keeps its text on one line', async ({
  page,
}) => {
  await signInAsSeller(page)
  await page.setViewportSize({ width: 320, height: 640 })
  // Android enlarges letters like this for users who have chosen large letters.
  await page.addStyleTag({ content: '* { text-size-adjust: 130% !important }' })
  /** Returns the texts that wrap, or are wider than their element. */
  const cramped = () =>
    page.evaluate(() => {
      const parts = document.querySelectorAll('.van-button, .van-field__label, .van-tab')
      const isCramped = (part: Element) => {
        const text = document.createRange()
        // The range measures the text itself, because an element can keep its size while its text
        // runs over. A part without an inner span or label is measured whole.
        text.selectNodeContents(part.querySelector('span, label') ?? part)
        const { width, height } = text.getBoundingClientRect()
        // With letters of 14 px the limit is 28 px, so one line of 20 px passes and two lines,
        // together 40 px, don't.
        return width > part.clientWidth || height > 2 * parseFloat(getComputedStyle(part).fontSize)
      }
      return [...parts].filter(part => part.textContent && isCramped(part)).map(part => part.textContent)
    })
  const screens = {
    'page/goodsDetails&1001': '加入购物车',
    'page/personal/myOrderList': '再来一单',
    'page/personal/addressDetail': '所在地区',
    'page/guide/myCustomerRegister': '会员姓名',
  }
  for (const [view, text] of Object.entries(screens)) {
    await openByPush(page, view)
    await page.getByText(text).first().waitFor()
    // The view goes along as the message, so a failure names the screen as well as its cramped
    // texts.
    expect(await cramped(), view).toEqual([])
  }
})

test('a seller sees all tiles of his home and three of his customers without scrolling, and what he has tapped', async ({
  page,
}) => {
  await signInAsSeller(page)
  const lowerEdge = async (part: Locator) => {
    const { y, height } = await stablePlace(part)
    return y + height
  }
  await page.getByText('Harlund 竹炭净味内墙漆').first().waitFor()
  const tab = await stablePlace(page.locator('#tab-bar').getByText('首页'))
  const arrears = page.getByRole('button', { name: '欠款审核' })
  // The button must end above the label in the tab bar, which is stricter than ending above the
  // edge of the screen.
  expect(await lowerEdge(arrears)).toBeLessThan(tab.y)

  // Two buttons ask the same question. The dialog must not cover the button that was tapped.
  await arrears.click()
  const reject = page.getByRole('button', { name: '不通过' }).first()
  await reject.click()
  const question = page.getByRole('dialog').filter({ hasText: '确认审核吗' })
  // Places count from the top of the screen, so the dialog has to begin lower than the tapped
  // button ends.
  expect((await stablePlace(question)).y).toBeGreaterThan(await lowerEdge(reject))
  await question.getByText('取消').click()
  await page.goBack()

  await page.getByRole('button', { name: /我的顾客/ }).click()
  const third = page.locator('[data-view=myCustomerNew]').getByRole('article').nth(2)
  await third.waitFor()
  expect(await lowerEdge(third)).toBeLessThan(page.viewportSize()!.height)
})
