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

/** A web page for people outside the app, as it was built. */
const page = async (name: string) => {
  const file = join(inject('pages'), 'cms', `${name}.html`)
  return existsSync(file) ? readFileSync(file, 'utf8') : undefined
}

/** The built app with a stand-in back-end behind it, on a free port. */
const startServer = (backend: Backend) =>
  new Promise<{ address: string; close: () => void }>(resolve => {
    const site = new Hono()
    // The files of the web pages lie beside them.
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

/** A test gets `page`, the app at its first launch on a phone, and `backend` behind it. Errors in the page fail it. */
export const test = plainTest
  .extend('backend', () => createBackend({ page }))
  .extend('page', async ({ backend, task }, { onCleanup }) => {
    const server = await startServer(backend)
    const phone = await openPhone()
    const page = await phone.newPage()
    const errors: string[] = []
    page.on('pageerror', error => errors.push(error.stack ?? error.message))
    page.on('console', message => {
      // A test that cuts the connection means it.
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

/** From the first launch to the home of a customer manager, on the screens that he sees. */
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

/** Where something stays, once the browser has laid out what is around it, and nothing moves any more. */
export async function placeOf(part: Locator) {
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

/** A push message leads straight to a screen. */
export const openByPush = (page: Page, banner: string) =>
  page.evaluate(banner => dispatchEvent(new CustomEvent('push', { detail: { banner } })), banner)

/**
 * Touches the screen as fingers do, which a mouse doesn't show: a browser takes their movements for scrolling, and gives the
 * tap of one with a `radius` to what reacts near by.
 */
export async function fingersOn(page: Page) {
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
