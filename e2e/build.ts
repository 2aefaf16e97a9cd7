import { execSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder with the app, built as for a phone but with the stand-in servers. */
    build: string
    /** The folder with the web pages for people outside the app, built in the same way. */
    pages: string
  }
}

export default function (project: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'quendry-'))
  const build = (name: 'build' | 'pages', config: string) => {
    const outDir = join(folder, name)
    // The mode is `e2e`, so that the build gets no settings of a release.
    execSync(
      `npx vite build --config ${config} --mode e2e --logLevel error --sourcemap hidden --emptyOutDir --outDir "${outDir}"`,
      { env: { ...process.env, NODE_ENV: 'production', VITEST: '' }, stdio: 'inherit' },
    )
    project.provide(name, outDir)
  }
  build('build', 'vite.config.ts')
  build('pages', 'vite.pages.config.ts')
  return () => rmSync(folder, { recursive: true })
}
