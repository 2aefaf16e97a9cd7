/*
 * Starts a Vite server of its own and opens the same address in two ways. In a wide window the app
 * runs inside the `#phone` frame, while the buttons for the users and the letters lie outside it.
 * In a phone's page the app fills the page itself, and the address must stay unchanged.
 */
import { createServer } from 'vite'
import { expect, test } from 'vitest'
import { openPhone } from '../scripts/chromium.js'

test('a computer shows the app beside its users and the outbox, a phone the app alone', async () => {
  const server = await createServer({ cacheDir: 'node_modules/.vite/e2e', logLevel: 'error' })
  await server.listen(0)
  const address = server.resolvedUrls!.local[0]!
  const phone = await openPhone()
  const browser = phone.browser()!
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 720 } })
    await page.goto(address)
    const app = page.frameLocator('#phone')
    const signIn = (name: string) => page.getByRole('button', { name }).click()
    await signIn('stranger')
    await page.getByText('stranger can’t use the app').waitFor()
    await signIn('expired')
    await app.getByText('您的密码已超过6个月未修改').waitFor()
    await signIn('driver')
    await app.getByText('用户名：赵师傅').waitFor()

    const letter = page.getByRole('listitem').filter({ hasText: '待发货' }).first()
    await letter.getByText('发货', { exact: true }).click()
    await page.getByText('待发货：发货').waitFor()

    const alone = await phone.newPage()
    await alone.goto(address)
    await alone.getByRole('button', { name: '立即体验' }).waitFor()
    expect(alone.url()).toBe(address)
  } finally {
    // The wide page and the phone's pages belong to one browser, so this closes them all, even
    // after a failed step.
    await browser.close()
    await server.close()
  }
})
