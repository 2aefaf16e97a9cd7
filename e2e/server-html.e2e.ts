/*
 * Runs the HTML cleaner from the finished build inside a browser page and checks the markup that
 * comes out. `clean` finds the script, imports it in the page and turns the result into text,
 * which the tests search for what must be gone and what must remain.
 */
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, inject } from 'vitest'
import { test } from './app'

// These tests need a real browser, because the function that cleans HTML uses its document.

/** Returns HTML from a server as the app would show it. */
function clean(page: Page, html: string) {
  // The build adds a changing part to the file's name, so only its beginning and ending are
  // compared.
  const file = readdirSync(join(inject('build'), 'assets')).find(name => /^clean-html.*\.js$/.test(name))
  // The code goes to the page as text, so the import is resolved there. `JSON.stringify` makes the
  // HTML a valid string literal, whatever quotes it contains.
  return page.evaluate<string>(`import('/assets/${file}').then(module => {
    const [cleanHtml] = Object.values(module)
    const content = cleanHtml(${JSON.stringify(html)}, 'https://cms.example')
    return new XMLSerializer().serializeToString(content)
  })`)
}

test('nothing in server HTML runs, navigates or posts', async ({ page }) => {
  const shown = await clean(
    page,
    `<p onclick="steal()">文字</p><script>steal()</script><img src="x" onerror="steal()">
    <a href="javascript:steal()">链接</a><form action="https://evil.example"><input></form>
    <iframe srcdoc="<script>steal()</script>"></iframe><iframe src="javascript:steal()"></iframe>`,
  )
  expect(shown).toContain('文字')
  expect(shown).not.toMatch(/steal|<form|<iframe/)
})

test('pictures find their server and lose their widths, and videos play', async ({ page }) => {
  const shown = await clean(
    page,
    `<p><img src="/a.png" style="width: 9px"></p><p><img src="http://other.example/b.png"></p>
    <p>看 <span>video|https://v.example/play?vid=1</span></p><p>video 教程</p>
    <p><iframe src="https://v.example/2" onload="steal()"></iframe></p>`,
  )
  const sources = Array.from(shown.matchAll(/src="(.*?)"/g), ([, source]) => source)
  expect(sources).toEqual([
    'https://cms.example/a.png',
    'http://other.example/b.png',
    'https://v.example/play?vid=1',
    'https://v.example/2',
  ])
  // One frame comes from the text with `video|`, the other from the frame in the HTML.
  expect(shown.match(/<iframe[^>]* sandbox="/g)).toHaveLength(2)
  expect(shown).toContain('video 教程')
  expect(shown).not.toMatch(/style=|steal/)
})
