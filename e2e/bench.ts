import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { gzipSync } from 'node:zlib'
import { expect, inject } from 'vitest'
import { signInAsSeller, test } from './app'

// How fast the built app is on a phone: `npm run bench` prints it. It fails nothing.

const rounds = 5

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/** From a tap until its screen shows what the server sent. */
async function timeTo(
  page: Page,
  tap: () => Promise<unknown>,
  content: string,
  back: () => Promise<unknown>,
) {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    // The page notes the time itself: the way to it and back is not the app's.
    const shown = page.evaluate(
      selector =>
        new Promise<number>(resolve => {
          let start = 0
          addEventListener('click', () => (start = performance.now()), { capture: true, once: true })
          const look = () =>
            start && document.querySelector(selector)
              ? resolve(performance.now() - start)
              : requestAnimationFrame(look)
          look()
        }),
      content,
    )
    await tap()
    times.push(await shown)
    await back()
  }
  return `${Math.round(median(times))} ms`
}

test('speed', { timeout: 300_000 }, async ({ page }) => {
  const results: Record<string, string> = {}
  await signInAsSeller(page)

  const starts: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = Date.now()
    await page.reload({ waitUntil: 'commit' })
    await page.getByText('为您推荐').waitFor()
    starts.push(Date.now() - start)
  }
  const loaded = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const compressed = (ending: string) => {
    const files = loaded.map(address => new URL(address).pathname).filter(path => path.endsWith(ending))
    const sizes = files.map(path => gzipSync(readFileSync(inject('build') + path)).length)
    return `${Math.round(sizes.reduce((sum, size) => sum + size, 0) / 1000)} kB`
  }
  results['compressed JavaScript until the home can be used'] = compressed('.js')
  results['compressed CSS until then'] = compressed('.css')
  results['time until then'] = `${median(starts)} ms`

  const devtools = await page.context().newCDPSession(page)
  const back = (id: string) => async () => {
    await page.goBack()
    await page.locator(`[data-view=${id}]`).waitFor({ state: 'detached' })
  }
  const heap = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / 1e6
  }

  const openGoods = () => page.getByText('为您推荐').click()
  const openDetail = () => page.locator('[data-view=hotGoods] article h3').first().click()
  const openCart = () =>
    page.locator('[data-view=hotGoods]').getByRole('button', { name: '下料清单', exact: true }).click()

  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  results['tap to goods list, processor slowed four times'] = await timeTo(
    page,
    openGoods,
    '[data-view=hotGoods] article',
    back('hotGoods'),
  )
  await openGoods()
  results['tap to goods detail'] = await timeTo(
    page,
    openDetail,
    '[data-view=goodsDetails] img',
    back('goodsDetails'),
  )
  await page.getByRole('button', { name: '加入下料清单' }).last().click()
  results['tap to material list'] = await timeTo(page, openCart, '[data-view=cart] main img', back('cart'))

  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  const openAndClose = async (rounds: number) => {
    for (let round = 0; round < rounds; round++) {
      await openDetail()
      await page.locator('[data-view=goodsDetails] img').first().waitFor()
      await back('goodsDetails')()
    }
  }
  // The first ones bring what stays: compiled code, fonts.
  await openAndClose(10)
  const before = await heap()
  await openAndClose(100)
  results['memory after 100 views were opened and closed'] =
    `${before.toFixed(1)} MB → ${(await heap()).toFixed(1)} MB`

  console.table(results)
  expect(Object.keys(results)).toHaveLength(7)
})
