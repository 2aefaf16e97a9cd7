/*
 * Walks through the app as a seller and as a member, and runs axe on each screen that is named on
 * the way. `startLooking` gives each test one shared list of faults, which `look` fills and the
 * test compares with an empty list at its very end. Before each look, the test waits for something
 * that belongs to the new screen, because `look` itself waits only for animations.
 */
import axe from 'axe-core'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { signInAsSeller, test } from './app'

const rules = {
  // The app needs no zoom: it is as large as the phone shows it, and its letters follow the phone's setting.
  'meta-viewport': { enabled: false },
}

/**
 * Tells whether all animations have ended. Elements are pale while they appear or vanish. Endless animations, such as a
 * waiting sign, don't count.
 */
const isStill = () =>
  document
    .getAnimations()
    .every(
      ({ playState, effect }) => playState !== 'running' || effect?.getComputedTiming().endTime === Infinity,
    )

/**
 * Returns functions that check one screen after another for faults. The faults matter to people who use a screen reader
 * or see badly.
 */
function startLooking(page: Page) {
  // Collects instead of failing at once, so that one run reports the faults of all screens it has
  // passed.
  const missing: string[] = []
  const look = async (screen: string) => {
    // A pale element in the middle of an animation would be reported for too little contrast.
    await page.waitForFunction(isStill)
    // Puts axe into the page as a global, which the next step reads from `window`. It runs again
    // on each look, so it is also there after a page has loaded anew.
    await page.evaluate(axe.source)
    const found = await page.evaluate(async rules => {
      const { axe: tool } = window as unknown as { axe: typeof axe }
      const { violations } = await tool.run({
        runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'],
        rules,
      })
      // One rule can fail on several elements, and each of them becomes a line of its own with its
      // HTML.
      return violations.flatMap(({ help, nodes }) => nodes.map(({ html }) => `${help}: ${html}`))
    }, rules)
    missing.push(...found.map(what => `${screen}: ${what}`))
  }
  // The name only has to end with the title, so a button still matches when other text, such as a
  // count, stands before it.
  const openTab = (title: string) =>
    page
      .getByRole('navigation')
      .getByRole('button', { name: new RegExp(`${title}$`) })
      .click()
  return { missing, look, openTab }
}

test('a seller has his screens read aloud, from the home to the payment of an order', async ({ page }) => {
  const { missing, look, openTab } = startLooking(page)
  await signInAsSeller(page)
  await page.getByText('产品介绍').waitFor()
  await look('home')

  await openTab('商品')
  await page.getByRole('article').filter({ visible: true }).first().waitFor()
  await look('goods')

  await openTab('我的')
  await page.getByText('用户名').first().waitFor()
  await look('own page')

  await openTab('我的订单')
  const orders = page.getByRole('article').filter({ visible: true })
  await orders.first().waitFor()
  await look('orders')
  await orders.filter({ hasText: '待付款' }).first().click()
  await page.locator('[data-view=myOrderDetail]').getByText('付款详情').waitFor()
  await look('order')
  await page.getByRole('button', { name: '去支付' }).click()
  await page.getByRole('dialog').getByText('应付金额').waitFor()
  await look('pay sheet')
  expect(missing).toEqual([])
})

test('a member has his read aloud, from the login to the order that he confirms', async ({
  page,
  backend,
}) => {
  const { missing, look, openTab } = startLooking(page)
  await page.getByRole('button', { name: '立即体验' }).click()
  await openTab('我的')
  await page.getByRole('button', { name: '登录 / 注册' }).click()
  await page.getByRole('button', { name: '顾客登录' }).click()
  const login = page.locator('[data-view=loginSMSCode]')
  await login.getByPlaceholder('请输入手机号').fill('13800000006')
  await look('login')
  await login.getByRole('button', { name: '获取验证码' }).click()
  const code = async () => {
    // Asks the backend directly, without the page, for the messages it has sent. Until the code is
    // there, the function returns an empty text and the poll goes on.
    const outbox = await backend.fetch(new Request(new URL('/servers/main/outbox', page.url())))
    return /验证码是 (\d{6})/.exec(await outbox.text())?.[1] ?? ''
  }
  await expect.poll(code).not.toBe('')
  await login.getByPlaceholder('请输入验证码').fill(await code())
  await login.getByRole('checkbox').click()
  await login.getByRole('button', { name: '验证码登录' }).click()
  await login.waitFor({ state: 'detached' })

  await openTab('首页')
  await page.getByRole('heading', { name: 'Harlund 竹炭净味内墙漆' }).last().click()
  const goods = page.locator('[data-view=goodsDetails]')
  await goods.getByText('立即购买').waitFor()
  await look('goods detail')
  await goods.getByText('加入购物车').click()
  await goods.getByRole('button', { name: '确定' }).click()
  await page.getByText('加入成功').waitFor()
  await page.goBack()
  // The goods must be gone before the next tab is tapped, because going back takes a moment.
  await goods.waitFor({ state: 'detached' })
  await openTab('下料清单')
  const next = page.getByRole('button', { name: /下一步/ })
  await next.waitFor()
  await look('material list')
  await next.click()
  await page.locator('[data-view=chooseGift]').getByRole('button', { name: '下一步' }).click()

  const order = page.locator('[data-view=order]')
  await order.getByRole('button', { name: '提交订单' }).waitFor()
  await look('order')
  expect(missing).toEqual([])
})
