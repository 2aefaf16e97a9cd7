import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { existsSync, readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Locator, Page } from 'playwright-core'
import { expect, inject, test as plainTest } from 'vitest'
import { createBackend, type Backend } from '../backend'
import { openPhone } from '../scripts/chromium.js'

/** Returns the HTML of a web page for people outside the app, as it was built. Undefined if there is no such page. */
const readWebPage = async (name: string) => {
  const file = join(inject('pages'), 'cms', `${name}.html`)
  return existsSync(file) ? readFileSync(file, 'utf8') : undefined
}

/** Serves the built app on a free port, with the stand-in behind it. */
const startServer = (backend: Backend) =>
  new Promise<{ address: string; close: () => void }>(resolve => {
    const site = new Hono()
    // The files of the web pages are served beside the pages.
    site.get(
      '/servers/services/*/:file{.+\\..+}',
      serveStatic({
        root: inject('pages'),
        rewriteRequestPath: path => path.replace(/.*(?=\/productP)/, ''),
      }),
    )
    site.all('/servers/*', context => backend.fetch(context.req.raw))
    site.get('/favicon.ico', context => context.body(null, 204))
    site.use(serveStatic({ root: inject('build') }))
    const server = serve({ fetch: site.fetch, port: 0, hostname: '127.0.0.1' }, ({ port }: AddressInfo) =>
      resolve({ address: `http://127.0.0.1:${port}/`, close: () => server.close() }),
    )
  })

/**
 * A test with `page`, the app at its first launch on a phone, and `backend`, the stand-in. Errors in the page fail the
 * test.
 */
export const test = plainTest
  .extend('backend', () => createBackend({ page: readWebPage }))
  .extend('page', async ({ backend, task }, { onCleanup }) => {
    const server = await startServer(backend)
    const phone = await openPhone()
    const page = await phone.newPage()
    const errors: string[] = []
    page.on('pageerror', error => errors.push(error.stack ?? error.message))
    page.on('console', message => {
      // A test that cuts the connection expects this error.
      const isMeant = message.text().includes('ERR_INTERNET_DISCONNECTED')
      if (message.type() === 'error' && !isMeant) errors.push(message.text())
    })
    onCleanup(async () => {
      if (task.result?.state === 'fail') console.log(`The page showed:\n${await page.innerText('body')}`)
      await phone.browser()?.close()
      server.close()
      expect(errors, 'errors in the page').toEqual([])
    })
    await page.goto(server.address)
    return page
  })

/** Signs in as a customer manager on the screens, from the first launch to the home. */
export async function signInAsSeller(page: Page) {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('我的', { exact: true }).click()
  await page.getByRole('button', { name: '登录 / 注册' }).click()
  await page.getByRole('button', { name: '员工登录' }).click()
  await page.getByPlaceholder('请输入用户名').fill('seller')
  await page.getByPlaceholder('请输入密码').fill('demo1234')
  await page.getByRole('checkbox').click()
  await page.locator('[data-view=login]').getByRole('button', { name: '登录', exact: true }).click()
  await page.locator('[data-view=login]').waitFor({ state: 'detached' })
  await page.getByText('高新旗舰店').first().waitFor()
}

/** Returns the place of an element on the screen, after everything around it has stopped moving. */
export async function stablePlace(part: Locator) {
  const nextFrames = () =>
    part.evaluate(() => new Promise<void>(done => requestAnimationFrame(() => setTimeout(done, 50))))
  let place = (await part.boundingBox())!
  for (let before; before?.y !== place.y || before.x !== place.x || before.height !== place.height;) {
    before = place
    await nextFrames()
    place = (await part.boundingBox())!
  }
  return place
}

export const openByPush = (page: Page, banner: string) =>
  page.evaluate(banner => dispatchEvent(new CustomEvent('push', { detail: { banner } })), banner)

/**
 * Returns a function that touches the screen as fingers do. Unlike a mouse, a moving finger scrolls. A finger with a
 * `radius` covers an area: if it misses a button by a little, the browser still taps the button.
 */
export async function startTouching(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  return (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    ...places: [x: number, y: number, radius?: number][]
  ) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map(([x, y, radius], id) => ({ id, x, y, radiusX: radius, radiusY: radius })),
    })
}
