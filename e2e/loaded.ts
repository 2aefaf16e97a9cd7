import { existsSync, readFileSync } from 'node:fs'
import { SourceMap } from 'node:module'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { inject } from 'vitest'

interface LoadedFile {
  path: string
  /** The compressed size in bytes. */
  size: number
}

export const totalSize = (files: LoadedFile[]) => files.reduce((total, { size }) => total + size, 0)

/** Returns the scripts and styles that the page loads while `open` runs, the largest first. */
export async function loadedWhile(page: Page, build: 'build' | 'pages', open: () => Promise<unknown>) {
  // Leaves the present page first, because it may still load files.
  await page.goto('about:blank')
  const paths = new Set<string>()
  page.on('request', request => {
    const { pathname } = new URL(request.url())
    // Two kinds of scripts don't count. `stable` adds functions that old phones lack, and is on the phone with the app.
    // `web` replaces the phone's plugins in browsers.
    if (build === 'pages' || !/\/(stable|web)-/.test(pathname)) paths.add(pathname)
  })
  await open()

  const filesOf = (ending: string): LoadedFile[] =>
    [...paths]
      .filter(path => path.endsWith(ending))
      // The files are in one folder of the build, wherever this folder is served.
      .map(path => path.split('/').slice(-2).join('/'))
      .map(path => ({ path, size: gzipSync(readFileSync(join(inject(build), path))).length }))
      .sort((one, other) => other.size - one.size)
  return { scripts: filesOf('.js'), styles: filesOf('.css') }
}

/** Returns the scripts and styles that the app loads for a signed-in user until the home is complete. */
export async function loadedForHome(page: Page) {
  const app = page.url()
  return loadedWhile(page, 'build', async () => {
    // While the page's clock stands still, the home loads nothing in advance for other screens.
    await page.clock.install()
    await page.clock.pauseAt(Date.now() + 60_000)
    await page.goto(app)
    // The last part of the home.
    await page.getByText('产品介绍').waitFor()
  })
}

/** Returns the modules that take up most of these scripts, with their number of characters before compression. */
export function largestModules(scripts: LoadedFile[]) {
  const sizes = new Map<string, number>()
  const step = 20
  for (const { path } of scripts) {
    const file = join(inject('build'), path)
    // Scripts without a map contain only code of the bundler itself.
    if (!existsSync(`${file}.map`)) continue
    const map = new SourceMap(JSON.parse(readFileSync(`${file}.map`, 'utf8')))
    for (const [number, line] of readFileSync(file, 'utf8').split('\n').entries())
      for (let column = 0; column < line.length; column += step) {
        const { originalSource = 'the bundler itself' } = map.findEntry(number, column) as {
          originalSource?: string
        }
        const module = originalSource.replace(/^.*?(?=src\/|node_modules\/)/, '')
        sizes.set(module, (sizes.get(module) ?? 0) + step)
      }
  }
  return [...sizes]
    .map(([module, size]) => ({ module, size }))
    .sort((one, other) => other.size - one.size)
    .slice(0, 50)
}
