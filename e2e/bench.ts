import type { CDPSession, Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import { signInAsSeller, test } from './app'
import { loadedForHome, totalSize } from './loaded'

// Measures how fast the built app is on a phone. `npm run bench` prints the results. A slow app fails no test.

const rounds = 5
/** The names of the goods on the home. */
const goods = '[data-view=index] article h3'
/** How long a phone's network holds back each answer, in milliseconds. */
const latency = 150

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

const slowDown = (devtools: CDPSession, rate: number) =>
  devtools.send('Emulation.setCPUThrottlingRate', { rate })

/**
 * Returns the time from a tap until the new screen shows the server's content. `Infinity` if this takes more than 30
 * seconds.
 */
async function measureTap(page: Page, tapped: Locator, content: string) {
  // The page itself measures the time. Otherwise the messages between the test and the page would count, too.
  const time = page.evaluate(
    selector =>
      new Promise<number>(resolve => {
        setTimeout(() => resolve(Infinity), 30_000)
        let start = 0
        addEventListener('click', () => (start = performance.now()), { capture: true, once: true })
        new MutationObserver((_, changes) => {
          if (!start || !document.querySelector(selector)) return
          changes.disconnect()
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
        }).observe(document, { childList: true, subtree: true })
      }),
    content,
  )
  await tapped.click()
  return time
}

test('size', async ({ page }) => {
  await signInAsSeller(page)
  const { scripts, styles } = await loadedForHome(page)
  const size = (files: typeof scripts) => `${Math.round(totalSize(files) / 1000)} kB`
  console.table({
    'scripts until the home stands, compressed': size(scripts),
    'styles until then': size(styles),
  })
})

test('start', { timeout: 300_000 }, async ({ page, backend }) => {
  const { fetch } = backend
  const results: Record<string, string> = {}
  const devtools = await page.context().newCDPSession(page)
  await page.addInitScript(
    selector =>
      new MutationObserver((_, changes) => {
        if (!document.querySelector(selector)) return
        changes.disconnect()
        requestAnimationFrame(() => setTimeout(() => performance.mark('goods')))
      }).observe(document, { childList: true, subtree: true }),
    goods,
  )
  const goodsAt = async () => {
    const time = await page.waitForFunction(() => performance.getEntriesByName('goods')[0]?.startTime)
    return (await time.jsonValue()) ?? Infinity
  }

  async function measure(who: string) {
    await page.locator(goods).first().waitFor()
    backend.fetch = async request => {
      const answer = await fetch(request)
      await new Promise(resolve => setTimeout(resolve, latency))
      return answer
    }
    await slowDown(devtools, 4)
    const times: number[] = []
    for (let round = 0; round < rounds; round++) {
      await page.reload({ waitUntil: 'commit' })
      times.push(await goodsAt())
      // The rest of this start must not slow down the next one.
      await page.waitForTimeout(1000)
    }
    await slowDown(devtools, 1)
    backend.fetch = fetch
    results[who] = `${Math.round(median(times))} ms`
  }

  await page.getByRole('button', { name: '立即体验' }).click()
  await measure('a visitor')
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await signInAsSeller(page)
  await measure('a seller')
  console.log(`Until the home shows goods, with a slow processor and ${latency} ms for each answer:`)
  console.table(results)
})

test('speed', { timeout: 900_000 }, async ({ page }) => {
  const results: Record<string, string> = {}
  const openings: Record<string, { first: string; again: string }> = {}
  const devtools = await page.context().newCDPSession(page)
  const back = async (id: string) => {
    await page.goBack()
    await page.locator(`[data-view=${id}]`).waitFor({ state: 'detached' })
  }

  /**
   * Opens a screen twice in an app that has just started, and records both times. The last tap in `way` opens the
   * screen.
   */
  async function measure(name: string, id: string, content: string, ...way: Locator[]) {
    const first: number[] = []
    const again: number[] = []
    const opening = way.pop()!
    await slowDown(devtools, 4)
    for (let round = 0; round < rounds; round++) {
      await page.reload()
      await page.locator(goods).first().waitFor()
      // The user looks at the home before the first tap.
      await page.waitForTimeout(3000)
      for (const tapped of way) await tapped.click()
      for (const times of [first, again]) {
        const time = await measureTap(page, opening, `[data-view=${id}] ${content}`)
        times.push(time)
        if (time === Infinity) break
        await back(id)
      }
    }
    await slowDown(devtools, 1)
    openings[name] = { first: `${Math.round(median(first))} ms`, again: `${Math.round(median(again))} ms` }
  }

  await page.getByRole('button', { name: '立即体验' }).click()
  const centre = page.getByText('我的', { exact: true })
  const [identify, login] = ['登录 / 注册', '员工登录'].map(name => page.getByRole('button', { name }))
  await measure('login', 'login', 'input', centre, identify!, login!)
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await signInAsSeller(page)

  const home = page.locator('[data-view=index]')
  const list = page.locator('[data-view=hotGoods]')
  const goodsList = home.getByText('为您推荐')
  const materialList = list.getByRole('button', { name: /^下料清单/ })
  await goodsList.click()
  await list.getByRole('button', { name: '加入下料清单' }).first().click()
  await list.locator('.van-stepper').waitFor()

  await measure('goods detail', 'goodsDetails', 'img', home.locator('article h3').first())
  await measure('goods list', 'hotGoods', 'article', goodsList)
  await measure('goods of a kind', 'goodsOilList', 'article', home.getByText('涂料', { exact: true }))
  await measure('material list', 'cart', 'main img', goodsList, materialList)
  const order = page.getByRole('button', { name: /下一步/ })
  await measure('step to an order', 'chooseCustom', 'input', goodsList, materialList, order)

  // Answers with 400 effects, as many as the largest product line has.
  await page.route('**/app/artLacquer/goods', async route => {
    const response = await route.fetch()
    const { content, ...envelope } = await response.json()
    const list = Array.from({ length: 400 }, (_, index) => ({
      ...content.list[index % content.list.length],
      id: index + 1,
    }))
    await route.fulfill({ response, json: { ...envelope, content: { ...content, list } } })
  })
  await measure('art-paint store', 'artPaintStore', 'article', home.getByText('效果', { exact: true }))

  const heap = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / 1e6
  }
  const openAndClose = async (rounds: number) => {
    for (let round = 0; round < rounds; round++) {
      await list.locator('article h3').first().click()
      await page.locator('[data-view=goodsDetails] img').first().waitFor()
      await back('goodsDetails')
    }
  }
  await page.reload()
  await goodsList.click()
  // The first views leave things in memory that stay, such as compiled code and fonts.
  await openAndClose(10)
  const before = await heap()
  await openAndClose(100)
  results['memory after 100 views were opened and closed'] =
    `${before.toFixed(1)} MB → ${(await heap()).toFixed(1)} MB`

  console.table(results)
  console.log('From a tap until the screen is painted, with the processor slowed four times:')
  console.table(openings)
  expect(Object.keys(openings)).toHaveLength(7)
})
