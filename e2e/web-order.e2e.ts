/*
 * Follows one unpaid order from the member who shares it to the friend who pays it. The same
 * browser page plays both: it signs in and shares a link, then poses as WeChat and opens that
 * link. Two cancelled payments and one without a connection come before the real one, so the order
 * must stay payable after each. The order number from the link finds the backend's record at the
 * end.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Backend } from '../backend'
import { orders } from '../backend/orders/orders'
import { test } from './app'
import { sharedLink, useWeChat } from './web-pages'

async function signInAsMember(page: Page, backend: Backend) {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('我的', { exact: true }).click()
  await page.getByRole('button', { name: '登录 / 注册' }).click()
  await page.getByRole('button', { name: '顾客登录' }).click()
  await page.getByPlaceholder('请输入手机号').fill('13800000006')
  await page.getByRole('button', { name: '获取验证码' }).click()
  // Asks the backend directly, so the page stays on the login form. Until the message is there,
  // the pattern finds nothing, the result is an empty string, and the poll below tries again.
  const code = async () => {
    const outbox = await backend.fetch(new Request(new URL('/servers/main/outbox', page.url())))
    return /验证码是 (\d{6})/.exec(await outbox.text())?.[1] ?? ''
  }
  await expect.poll(code).not.toBe('')
  await page.getByPlaceholder('请输入验证码').fill(await code())
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '验证码登录' }).click()
}

test('a friend pays a member’s order in WeChat, once', async ({ page, backend }) => {
  const app = page.url()
  await signInAsMember(page, backend)
  await page.getByText('我的订单').click()
  await page.getByRole('button', { name: '去支付' }).first().click()
  await page.getByText('好友代付').click()
  await page.getByRole('button', { name: '微信好友' }).click()
  const link = await sharedLink(page)
  const number = /XS\d+/.exec(link)![0]

  await useWeChat(page)
  const pay = page.getByRole('button', { name: '立即支付' })
  const cancel = async () => {
    await pay.click()
    // Exact, because the message 用户取消支付！ contains the same words.
    await page.getByText('取消支付', { exact: true }).click()
  }
  // If the code of the page's own dialog doesn't load, the message must come in a dialog of the browser.
  const said = new Promise(resolve =>
    page.once('dialog', async dialog => {
      await dialog.accept()
      resolve(dialog.message())
    }),
  )
  // Blocks only the file of the dialog, and must do so before the page loads. The second
  // cancellation runs without this block and expects the page's own dialog.
  await page.route('**/MessageDialog-*', route => route.abort('internetdisconnected'))
  await page.goto(link)
  await cancel()
  expect(await said).toBe('用户取消支付！')

  await page.unrouteAll()
  await page.goto(link)
  await cancel()
  await page.getByText('用户取消支付！').waitFor()
  await page.getByRole('button', { name: '确认' }).click()

  await page.context().setOffline(true)
  await pay.click()
  await page.getByText('没有收到支付请求的答复').waitFor()
  await page.getByRole('button', { name: '确认' }).click()
  const again = page.getByRole('button', { name: '刷新' })
  await again.waitFor()
  // The connection must be back before the press, or the refresh would have none either.
  await page.context().setOffline(false)
  // A key presses the button, because a tap would be too close to the next one.
  await again.press('Enter')

  await pay.dblclick()
  await page.getByText('支付成功', { exact: true }).click()
  await page.getByText('支付成功！').waitFor()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('待发货').waitFor()
  // count() doesn't wait, so 待发货 has to be visible first.
  expect(await pay.count()).toBe(0)
  const order = orders(backend.world).find(({ orderNumber }) => orderNumber === number)!
  // The list must have exactly one entry, so the double click on the pay button may lead to one
  // payment only.
  expect(order.payments).toEqual([expect.objectContaining({ payType: 'WECHAT', amount: order.total })])

  await page.goto(app)
  await page.getByText('我的订单').click()
  await page.locator('article').filter({ hasText: number }).getByText('待发货').waitFor()
})
