import { execSync } from 'node:child_process'
import { accessSync, constants, existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { root } from './install.js'

const names = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
]

/** Finds the browser in CHROMIUM_PATH, on the PATH, or the one that Playwright has downloaded. */
async function findChromium() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = folders.flatMap(folder => names.map(name => join(folder, name))).find(isExecutable)
  if (onPath) return onPath
  const { chromium } = await import('playwright-core')
  return existsSync(chromium.executablePath()) ? chromium.executablePath() : undefined
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

function installChromium() {
  const run = command => execSync(command, { cwd: root, stdio: 'inherit' })
  const isDebian =
    existsSync('/etc/os-release') && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))
  if (isDebian && process.getuid?.() === 0)
    run('apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y chromium fonts-wqy-microhei')
  else run('npx playwright-core install chromium')
}

/** Returns the path of a Chromium. Installs one if there is none. */
export async function chromiumPath() {
  const found = await findChromium()
  if (found) return found
  console.log('No Chromium found, installing one …')
  installChromium()
  const installed = await findChromium()
  if (!installed) throw new Error('No Chromium found. Name one in CHROMIUM_PATH.')
  return installed
}

/** Opens a browser with the size and the features of a phone. */
export async function openPhone({ width = 390, height = 844 } = {}) {
  const executablePath = await chromiumPath()
  const { chromium, selectors } = await import('playwright-core')
  const browser = await chromium.launch({ executablePath })
  const phone = await browser.newContext({
    viewport: { width, height },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    // The stand-in uses the machine's day, so the phone needs the machine's time zone.
    timezoneId: Intl.DateTimeFormat().resolvedOptions().timeZone,
    permissions: ['geolocation'],
    // A place in Chengdu.
    geolocation: { latitude: 30.57, longitude: 104.06 },
  })
  if (parseInt(browser.version()) < 105) await helpPlaywright(phone, selectors)
  return phone
}

let taught

/** Adds functions that Playwright needs, and that browsers before 2022 don't have. */
async function helpPlaywright(phone, selectors) {
  // Playwright's own code runs apart from the page's code, with its own copies of the browser's functions. Only a
  // selector can change these copies.
  taught ??= selectors.register('older', () => {
    Element.prototype.checkVisibility = function () {
      return this.getClientRects().length > 0
    }
    return {}
  })
  await taught
  await phone.addInitScript(() =>
    Object.defineProperty(HTMLElement.prototype, 'inert', {
      get() {
        return this.hasAttribute('inert')
      },
      set(inert) {
        this.toggleAttribute('inert', inert)
      },
    }),
  )
}
