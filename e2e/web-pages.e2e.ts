import { readdirSync } from 'node:fs'
import { expect } from 'vitest'
import { test } from './app'
import { loadedWhile, totalOf } from './loaded'
import { addressOf } from './web-pages'

/** By page: what its link says, and what stands there once its content shows. */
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
  qdrTradeSchoolInfo: { query: '?dataInfo={"qdrId":"3"}', shown: '二、不能退的商品' },
  upgrade: { shown: '127.0.0.1' },
}

test('each page for people outside the app shows its content after little code', async ({ page }) => {
  expect(Object.keys(pages).sort()).toEqual(readdirSync('cms').map(file => file.replace('.html', '')))
  // While the clock stands still, no page goes on to what it shows later.
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 60_000)
  for (const [name, { query, shown }] of Object.entries(pages)) {
    const address = addressOf(page, name, query)
    const { scripts, styles } = await loadedWhile(page, 'pages', async () => {
      await page.goto(address)
      await page.getByText(shown).or(page.getByLabel(shown)).first().waitFor()
    })
    const isPlain = name === 'qdrOrderPayDone'
    expect(scripts.length > 0, name).toBe(!isPlain)
    expect(totalOf([...scripts, ...styles]), name).toBeLessThan(65_000)
  }
})
