// Measures the built app in Chromium, and prints the results.
import { execSync } from 'node:child_process'
import { install, root } from './install.js'

install()
execSync('npx vitest run --config e2e/vitest.config.ts --reporter=dot', {
  cwd: root,
  env: { ...process.env, BENCH: '1' },
  stdio: 'inherit',
})
