// Runs all checks side by side. What failed is printed in full; the last line adds up the tests.
import { exec } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromiumPath } from './chromium.js'
import { install, root } from './install.js'

install()
// Found, and where needed installed, before the browser tests begin.
process.env.CHROMIUM_PATH = await chromiumPath()
process.env[process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR'] = '1'

const reports = mkdtempSync(join(tmpdir(), 'quendry-test-'))
const filters = process.argv.slice(2).map(filter => JSON.stringify(filter))
const vitest = 'vitest run --silent=passed-only --reporter=dot --reporter=json --outputFile.json'

const checks = {
  format: 'prettier --check .',
  lint: 'oxlint',
  types: 'vue-tsc --noEmit',
  'unit tests': `${vitest} "${reports}/unit.json" ${filters.join(' ')}`,
  'browser tests': `${vitest} "${reports}/browser.json" --config e2e/vitest.config.ts`,
}

function run([name, command]) {
  const start = Date.now()
  return new Promise(resolve =>
    exec(`npx ${command}`, { cwd: root, maxBuffer: Infinity }, (error, stdout, stderr) => {
      const seconds = ((Date.now() - start) / 1000).toFixed(1)
      console.log(error ? `\n✗ ${name}\n\n${stdout}${stderr}` : `✓ ${name} (${seconds} s)`)
      resolve({ name, failed: Boolean(error) })
    }),
  )
}

function countTests(file, failed) {
  const path = join(reports, file)
  const report = existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {}
  // A run can fail without a failed test, for example when a file can't be loaded.
  return [report.numPassedTests ?? 0, report.numFailedTests || Number(failed)]
}

const results = await Promise.all(Object.entries(checks).map(run))
const failures = results.filter(result => result.failed).map(result => result.name)
const unit = countTests('unit.json', failures.includes('unit tests'))
const browser = countTests('browser.json', failures.includes('browser tests'))
rmSync(reports, { recursive: true })

if (failures.length) console.log(`Failed: ${failures.join(', ')}`)
console.log(`${unit[0] + browser[0]} passed, ${unit[1] + browser[1]} failed`)
process.exitCode = failures.length ? 1 : 0
