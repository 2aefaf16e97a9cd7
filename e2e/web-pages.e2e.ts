/*
 * Opens the pages for people outside the app under poor conditions: an old browser, late or lost
 * files, a failure right after a login. The table of pages drives the first two tests, and its
 * texts mark when a page has its content. The tests of failure intercept the script requests, wait
 * for the button that reports the failure, and let the requests through before they press it.
 */
import { readdirSync } from 'node:fs'
import type { Page, Route } from 'playwright-core'
import { expect } from 'vitest'
import type { Backend } from '../backend'
import { orders } from '../backend/orders/orders'
import { test } from './app'
import { loadedWhile, totalSize } from './loaded'
import { webPageAddress, useWeChat } from './web-pages'

/** For each page, the query of its link, and a text that the page shows with its content. */
const pages: Record<string, { query?: string; shown: string }> = {
  paletteFeatures: { shown: '选择颜色' },
  qdrGoodsDetail: {
    query: '?dataInfo={"userId":100,"userType":0,"goodsId":1001}',
    shown: '配送 • 退货 • 退款',
  },
  qdrOrderDetail: { shown: '请在微信中打开哦！' },
  qdrOrderPayDone: { shown: '支付成功' },
  qdrPay: { shown: '下载QuendryApp' },
  qdrcompany: { shown: '投递简历' },
  qdrhr: { shown: '投递简历' },
  // The largest article.
  qdrTradeSchoolInfo: { query: '?dataInfo={"qdrId":"61"}', shown: '用QuendryApp打开' },
  upgrade: { shown: '127.0.0.1' },
}
/**
 * The one page that must load no script. The size check insists on this, and the test of late code
 * skips the page, as there is nothing to hold back.
 */
const plain = 'qdrOrderPayDone'

/**
 * Takes the order from the backend's own data, and names its creator as the user in the link.
 * Throws if no order is UNPAID.
 */
function unpaidOrderQuery({ world }: Backend) {
  const { orderNumber: orderNo, creator } = orders(world).find(({ status }) => status === 'UNPAID')!
  return `?dataInfo=${JSON.stringify({ userId: creator.userId, userType: creator.identityType, orderNo })}`
}

const textIn = (page: Page, text: string) => page.getByText(text).or(page.getByLabel(text)).first()

test('each page for people outside the app shows its content after little code, on an old phone too', async ({
  page,
  backend,
}) => {
  // A page in the folder without an entry in the table fails here, so none escapes the checks
  // below.
  expect(Object.keys(pages).sort()).toEqual(readdirSync('cms').map(file => file.replace('.html', '')))
  // Removes the JavaScript functions that the browsers of 2021 don't have.
  await page.addInitScript(() => {
    for (const { prototype } of [Array, String])
      for (const name of ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with'])
        Reflect.deleteProperty(prototype, name)
    Reflect.deleteProperty(Object, 'hasOwn')
  })
  // While the clock stands still, the pages don't load the parts that they show later.
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 60_000)
  const sizeOf = async (name: string, query: string | undefined, shown: string) => {
    const address = webPageAddress(page, name, query)
    const { scripts, styles } = await loadedWhile(page, 'pages', async () => {
      await page.goto(address)
      await textIn(page, shown).waitFor()
    })
    expect(scripts.length > 0, name).toBe(name !== plain)
    return totalSize([...scripts, ...styles])
  }
  for (const [name, { query, shown }] of Object.entries(pages))
    expect(await sizeOf(name, query, shown), name).toBeLessThan(65_000)

  // Comes after the loop, because there qdrOrderDetail must still ask for WeChat. Here it gets a
  // real order and shows the pay button.
  await useWeChat(page)
  expect(await sizeOf('qdrOrderDetail', unpaidOrderQuery(backend), '立即支付')).toBeLessThan(65_000)
})

test('a page whose code is late or does not arrive says so, and opens by a tap', async ({ page }) => {
  // Without this, the download page loads twice.
  await page.evaluate(() => (window.name = 'isreload'))
  let isCut = true
  let held: Route[] = []
  // Reads isCut at each request, so one handler first holds the scripts and later lets them
  // through.
  await page.route('**/*.js', route => (isCut ? void held.push(route) : route.continue()))
  const again = page.getByRole('button', { name: '加载失败，点击刷新' })
  for (const [index, [name, { query, shown }]] of Object.entries(pages).entries()) {
    if (name === plain) continue
    isCut = true
    held = []
    // The held scripts would keep the load event from coming, so goto waits only until the
    // navigation is committed.
    await page.goto(webPageAddress(page, name, query), { waitUntil: 'commit' })
    await page.getByText('数据加载中...').waitFor()
    // The remainder below needs at least one held request, and keeps the index in range:
    // qdrcompany has index 5, so with 3 requests held, 5 % 3 = 2 picks the third.
    await expect.poll(() => held.length).toBeGreaterThan(0)
    // Each page loses a different one of its files.
    await held[index % held.length]!.abort('internetdisconnected')
    await again.waitFor()
    // Must come before the tap, or the new requests would be held as well.
    isCut = false
    await again.click()
    await textIn(page, shown).waitFor()
  }
})

test('a payer whose page fails right after WeChat’s login is known when he opens it again', async ({
  page,
  backend,
}) => {
  await useWeChat(page)
  // The address contains the code of the login.
  const isBack = (url: string) => url.includes('&code=')
  // Scripts that the page itself requests carry its address as referer. They load before the
  // login, and fail once the address contains the code.
  await page.route('**/*.js', route =>
    isBack(route.request().headers().referer ?? '') ? route.abort('internetdisconnected') : route.continue(),
  )
  await page.goto(webPageAddress(page, 'qdrOrderDetail', unpaidOrderQuery(backend)))
  const again = page.getByRole('button', { name: '加载失败，点击刷新' })
  await again.waitFor()
  await page.unrouteAll()
  await again.click()
  await page.getByRole('button', { name: '立即支付' }).waitFor()
})
