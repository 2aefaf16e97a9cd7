// Runs the browser tests in a browser as old as those of the oldest phones.
import { execSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { brotliDecompressSync } from 'node:zlib'
import { chromiumPath } from './chromium.js'
import { install, root } from './install.js'

const folder = `${root}.cache/oldphone/`
const browser = `${folder}chromium`

function fetchBrowser() {
  console.log('Fetching a Chromium of 2021 …')
  mkdirSync(`${folder}swiftshader`, { recursive: true })
  const run = (command, input) =>
    execSync(command, { cwd: folder, input, stdio: ['pipe', 'ignore', 'inherit'] })
  run('npm pack --silent chrome-aws-lambda@8.0.2 && tar xzf chrome-aws-lambda-8.0.2.tgz')
  const unpack = name => brotliDecompressSync(readFileSync(`${folder}package/bin/${name}.br`))
  run('tar x -C swiftshader', unpack('swiftshader.tar'))
  writeFileSync(`${browser}.part`, unpack('chromium'), { mode: 0o755 })
  run('rm -r package *.tgz && mv chromium.part chromium')
}

if (process.platform !== 'linux' || process.arch !== 'x64') {
  console.log('The old browser needs Linux on an x64 processor.')
  process.exit(1)
}
install()
// Installs a new Chromium if there is none. The old browser needs its libraries and fonts.
await chromiumPath()
if (!existsSync(browser)) fetchBrowser()
// Leaves out the test of the page for computers, which developers open in a new browser.
const options = ['--config', 'e2e/vitest.config.ts', '--exclude', 'e2e/desktop.e2e.ts']
const { status } = spawnSync('npx', ['vitest', 'run', ...options], {
  cwd: root,
  env: { ...process.env, CHROMIUM_PATH: browser },
  stdio: 'inherit',
})
process.exitCode = status
