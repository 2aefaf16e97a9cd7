import type { Page } from 'playwright-core'
import { placeOf } from './app'

/** The address of a web page for people outside the app, as the app sends it. */
export const addressOf = (page: Page, name: string, query = '') =>
  new URL(`/servers/services/productPromotion/${name}${query}`, page.url()).href

/** What the simulated share sheet sends, once the user has chosen how. */
export const sharedLink = async (page: Page) =>
  (await page.getByText('链接：').innerText()).replace('链接：', '')

/** Whether the end of a page, which is a picture, stays clear of the bar with this text. */
export async function isEndClearOf(page: Page, text: string) {
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
  const end = await placeOf(page.locator('img').last())
  return end.y + end.height < (await placeOf(page.getByText(text))).y
}

/** From now on the browser is the one of WeChat. */
export async function useWeChat(page: Page) {
  const browser = await page.context().newCDPSession(page)
  const userAgent = `${await page.evaluate(() => navigator.userAgent)} MicroMessenger/8.0`
  await browser.send('Emulation.setUserAgentOverride', { userAgent })
}
