// Runs all checks at the same time. Prints the failed checks in full, and at the end how many tests passed and failed.
import { exec } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromiumPath } from './chromium.js'
import { install, root } from './install.js'

install()
// Installs a browser if there is none. If this fails, the browser tests report it.
await chromiumPath().catch(() => {})
process.env[process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR'] = '1'

const reports = mkdtempSync(join(tmpdir(), 'quendry-test-'))
const failures = []

function run(name, command) {
  const start = Date.now()
  return new Promise(resolve =>
    exec(command, { cwd: root, maxBuffer: Infinity }, (error, stdout, stderr) => {
      const seconds = ((Date.now() - start) / 1000).toFixed(1)
      console.log(error ? `\n✗ ${name}\n\n${stdout}${stderr}` : `✓ ${name} (${seconds} s)`)
      if (error) failures.push(name)
      resolve()
    }),
  )
}

/** Returns how many tests have passed and failed. */
async function runTests(name, options, vitest = 'npx vitest') {
  const file = join(reports, `${name}.json`)
  await run(
    name,
    `${vitest} run --silent=passed-only --reporter=dot --reporter=json --outputFile.json="${file}" ${options}`,
  )
  const report = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  // A run can fail without a failed test, for example when a file can't be loaded.
  const failed = report.numFailedTests || Number(failures.includes(name))
  return { passed: report.numPassedTests ?? 0, failed }
}

const filters = process.argv
  .slice(2)
  .map(filter => JSON.stringify(filter))
  .join(' ')

async function runAllTests() {
  const unit = await runTests('unit tests', filters)
  // The browser tests run after the unit tests. Both use all processors, and the browser tests fail if the browser is
  // too slow.
  const browser = await runTests('browser tests', '--config e2e/vitest.config.ts')
  const newest = await runWithNewestNode()
  return `${unit.passed + browser.passed} passed, ${unit.failed + browser.failed + newest.failed} failed`
}

/**
 * In CI, NEWEST_NODE is the newest Node.js, which a new machine gets. All unit tests then run again with it, shortly
 * before the end of a leap day. This finds faults that depend on the day or the hour.
 */
async function runWithNewestNode() {
  const node = process.env.NEWEST_NODE
  if (!node) return { failed: 0 }
  process.env.NOW = '2028-02-29 23:50'
  return runTests('tests with the newest Node.js', filters, `${node} node_modules/vitest/vitest.mjs`)
}

// Prettier deletes its cache at the usual place whenever somebody runs it without `--cache`.
const format = 'prettier --cache --cache-location=node_modules/.cache/format'

const [result] = await Promise.all([
  runAllTests(),
  run('format', `npx ${format} --check .`),
  run('lint', 'npx oxlint'),
  run('types', 'npx vue-tsc --noEmit'),
  run('browser support', 'node scripts/browser-support.js'),
])
rmSync(reports, { recursive: true })
if (failures.length) console.log(`Failed: ${failures.join(', ')}`)
console.log(result)
process.exitCode = failures.length ? 1 : 0
