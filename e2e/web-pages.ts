import type { Page } from 'playwright-core'

/** The address of a web page for people outside the app, as the app sends it. */
export const addressOf = (page: Page, name: string, query = '') =>
  new URL(`/servers/services/productPromotion/${name}${query}`, page.url()).href

/** From now on the browser is the one of WeChat. */
export async function useWeChat(page: Page) {
  const browser = await page.context().newCDPSession(page)
  const userAgent = `${await page.evaluate(() => navigator.userAgent)} MicroMessenger/8.0`
  await browser.send('Emulation.setUserAgentOverride', { userAgent })
}
