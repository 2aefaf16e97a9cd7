import type { Page } from 'playwright-core'
import { stablePlace } from './app'

/** Returns the address of a web page for people outside the app, as the app sends it. */
export const webPageAddress = (page: Page, name: string, query = '') =>
  new URL(`/servers/services/productPromotion/${name}${query}`, page.url()).href

/** Returns the link in the simulated share sheet, after the user has chosen how to share. */
export const sharedLink = async (page: Page) =>
  (await page.getByText('链接：').innerText()).replace('链接：', '')

/** Tells whether the end of a page, which is a picture, stays clear of the bar with this text. */
export async function isEndClearOf(page: Page, text: string) {
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
  const end = await stablePlace(page.locator('img').last())
  return end.y + end.height < (await stablePlace(page.getByText(text))).y
}

/** Makes the browser look like that of WeChat. */
export async function useWeChat(page: Page) {
  const browser = await page.context().newCDPSession(page)
  const userAgent = `${await page.evaluate(() => navigator.userAgent)} MicroMessenger/8.0`
  await browser.send('Emulation.setUserAgentOverride', { userAgent })
}
