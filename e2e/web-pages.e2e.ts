import { readdirSync } from 'node:fs'
import { expect } from 'vitest'
import { test } from './app'
import { loadedWhile, totalOf } from './loaded'
import { addressOf } from './web-pages'

/** By page: what its link says, and what stands there once its content shows. */
const pages: Record<string, { query?: string; shown: string }> = {
  qdrPay: { shown: '下载QuendryApp' },
}

test('each page for people outside the app shows its content after little code', async ({ page }) => {
  expect(Object.keys(pages).sort()).toEqual(readdirSync('cms').map(file => file.replace('.html', '')))
  for (const [name, { query, shown }] of Object.entries(pages)) {
    const address = addressOf(page, name, query)
    const { scripts, styles } = await loadedWhile(page, 'pages', async () => {
      await page.goto(address)
      await page.getByText(shown).first().waitFor()
    })
    expect(scripts.length || styles.length, name).toBeGreaterThan(0)
    expect(totalOf([...scripts, ...styles]), name).toBeLessThan(65_000)
  }
})
