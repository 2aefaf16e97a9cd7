import { execSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder with the app, built as for a phone but with the stand-in servers. */
    build: string
  }
}

export default function (project: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'quendry-'))
  // A mode of its own, so that no setting of the release gets in.
  execSync(
    `npx vite build --mode e2e --logLevel error --sourcemap hidden --emptyOutDir --outDir "${folder}"`,
    {
      env: { ...process.env, NODE_ENV: 'production', VITEST: '' },
      stdio: 'inherit',
    },
  )
  project.provide('build', folder)
  return () => rmSync(folder, { recursive: true })
}
