import { existsSync, readFileSync } from 'node:fs'
import { SourceMap } from 'node:module'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { inject } from 'vitest'

interface LoadedFile {
  path: string
  /** In bytes, compressed. */
  size: number
}

export const totalOf = (files: LoadedFile[]) => files.reduce((total, { size }) => total + size, 0)

/** The scripts and styles that the page loads meanwhile, the largest first. */
export async function loadedWhile(page: Page, build: 'build' | 'pages', open: () => Promise<unknown>) {
  // Until it has gone, the page as it was loads more.
  await page.goto('about:blank')
  const paths = new Set<string>()
  page.on('request', request => {
    const { pathname } = new URL(request.url())
    // What older phones lack of the language lies with the app; what stands in for a phone, only browsers load.
    if (build === 'pages' || !/\/(stable|web)-/.test(pathname)) paths.add(pathname)
  })
  await open()

  const filesOf = (ending: string): LoadedFile[] =>
    [...paths]
      .filter(path => path.endsWith(ending))
      // The files lie in one folder of the build, wherever that is served.
      .map(path => path.split('/').slice(-2).join('/'))
      .map(path => ({ path, size: gzipSync(readFileSync(join(inject(build), path))).length }))
      .sort((one, other) => other.size - one.size)
  return { scripts: filesOf('.js'), styles: filesOf('.css') }
}

/** The same for an app with a signed-in user, until its home stands. */
export async function loadedForHome(page: Page) {
  const app = page.url()
  return loadedWhile(page, 'build', async () => {
    // While the page's clock stands still, the home loads nothing ahead for other screens.
    await page.clock.install()
    await page.clock.pauseAt(Date.now() + 60_000)
    await page.goto(app)
    // The last part of the home.
    await page.getByText('产品介绍').waitFor()
  })
}

/** The modules that take most of these scripts, each with its characters there before compression. */
export function largestModules(scripts: LoadedFile[]) {
  const sizes = new Map<string, number>()
  const step = 20
  for (const { path } of scripts) {
    const file = join(inject('build'), path)
    // What the bundler itself adds comes from no module.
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
