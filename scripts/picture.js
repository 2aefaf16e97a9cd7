/*
 * Drives the app in a phone-sized browser through steps from the command line, and saves pictures
 * of it. The words become a list of steps, and each step is handed to the function of the same
 * name in actions. After each one the script waits until the screen is at rest, so that the next
 * step or picture meets a finished screen. Meanwhile listeners print what the page and the server
 * complain about. The server and the browser are opened once and serve both attempts to run the
 * steps.
 */
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { openPhone } from './chromium.js'
import { install, root } from './install.js'

const help = `Takes a picture of a screen at phone size, and prints errors and refused requests.

  npm run picture -- --as seller --open page/hotGoods --scroll 600 --click 切换门店 --out /tmp/goods.png

Steps, in the order given:
  --as seller             sign in as somebody from backend/company/people.ts, by his account, member or visitor;
                          --user '{"storeId":299}' after it changes fields of the account's record
  --open page/hotGoods    open a screen; --extras '{"a":1}' and --id NAME after it belong to it
  --click 文字             tap what shows this text; or a selector: --click css=.van-icon-search
  --fill 标签=内容          fill the field with this label or placeholder
  --press Enter           press a key
  --scroll 600            scroll down by so many pixels
  --back                  the phone's back key
  --wait 1000             wait so many milliseconds more
  --keep                  keep the screen as it is now: the next picture shows it beside what follows
  --out FILE              take a picture; without this step one is taken at the end

Settings:
  --width 320             a narrower phone
  --height 2000           a taller one, to see a long screen whole
  --on bankCard,coins     with what src/core/app/hidden.ts hides; --on all shows everything
  --url ADDRESS           the development server's; http://localhost:5173 unless named, or a new one`

/**
 * The keys are the names of the steps: readArguments takes a word as a step if it finds it here.
 * Each function gets the page, the step's value and the options that followed the step.
 */
const actions = {
  as: (page, account, { user = '{}' }) =>
    page.evaluate(([name, fields]) => window.quendry.signIn(name, fields), [account, JSON.parse(user)]),
  // Here void drops what openview returns, so evaluate neither waits for it nor has to serialize
  // it. The waiting is left to settle.
  open: (page, view, { extras = '{}', id }) =>
    page.evaluate(options => void window.quendry.openview(options), {
      view,
      id,
      extrasobj: JSON.parse(extras),
    }),
  click: async (page, text) => (await find(page, text, ['text', 'label', 'placeholder'])).click(),
  fill: async (page, text) => {
    // Splits at the first equals sign, so 备注=a=b fills the field 备注 with a=b. A text without the
    // sign names a field and empties it.
    const [, name, value] = /^(.*?)=(.*)$/s.exec(text) ?? [text, text, '']
    await (await find(page, name, ['label', 'placeholder'], 'input, textarea')).fill(value)
  },
  press: (page, key) => page.keyboard.press(key),
  scroll: async (page, pixels) => {
    const { width, height } = page.viewportSize()
    // The wheel scrolls what lies under the mouse, so the mouse has to be over the content first.
    await page.mouse.move(width / 2, height / 2)
    await page.mouse.wheel(0, Number(pixels))
  },
  back: page => page.evaluate(() => history.back()),
  wait: (page, milliseconds) => page.waitForTimeout(Number(milliseconds)),
  keep: async page => void kept.push(await page.screenshot()),
  out: async (page, file) => {
    const last = await page.screenshot({ path: file })
    // Taking the pictures out with splice empties the list, so a later --out starts afresh. The
    // joined picture overwrites the single one just written.
    if (kept.length) await showTogether(page.context(), [...kept.splice(0), last], file)
    console.log(file)
  },
}
/**
 * Without this list, readArguments would swallow the next step as the value of these. As help is
 * no action, it falls through to the branch that shows the help.
 */
const withoutValue = ['back', 'keep', 'help']
/**
 * Pictures that --keep has set aside for the next --out.
 */
const kept = []

/** Puts several pictures into one, from left to right. */
async function showTogether(phone, pictures, file) {
  const page = await phone.newPage()
  const images = pictures.map(picture => `<img src="data:image/png;base64,${picture.toString('base64')}">`)
  const { width, height } = page.viewportSize()
  // Room for all pictures and the gaps of 8 pixels between them: two pictures of 390 need (390 +
  // 8) * 2 - 8 = 788.
  await page.setViewportSize({ width: (width + 8) * pictures.length - 8, height })
  await page.setContent(`<meta name="viewport" content="width=device-width">
    <style>body { display: flex; gap: 8px; margin: 0; background: gray } img { width: ${width}px }</style>
    ${images.join('')}`)
  // The phone draws two pixels for each CSS pixel. With this scale the file is as wide as the
  // page, 788 and not 1576.
  await page.screenshot({ path: file, scale: 'css' })
  await page.close()
}

/** Reads the steps as [name, value, options], and the settings. */
function readArguments(words) {
  const steps = []
  const settings = {}
  while (words.length) {
    // Takes both --scroll 600 and --scroll=600. A word without the two dashes leaves the name
    // undefined, which ends in the help.
    const [, name, joined] = /^--(\w+)(?:=(.*))?$/s.exec(words.shift()) ?? []
    const value = joined ?? (withoutValue.includes(name) ? '' : words.shift())
    if (name in actions && value !== undefined) steps.push([name, value, {}])
    else if (['extras', 'id', 'user'].includes(name) && steps.length) steps.at(-1)[2][name] = value
    else if (['width', 'height'].includes(name)) settings[name] = Number(value)
    else if (['url', 'on'].includes(name)) settings[name] = value
    else return { settings: { help: true } }
  }
  if (!steps.length) return { settings: { help: true } }
  // Makes sure that the steps end with a picture. In a folder named app, the last opened
  // page/hotGoods gives app-page-hotGoods.png; without any --open it is app-start.png.
  if (steps.at(-1)[0] !== 'out') {
    const view = steps.findLast(([name]) => name === 'open')?.[1] ?? 'start'
    const name = [basename(root), ...view.split(/[/?]/)].join('-')
    steps.push(['out', join(tmpdir(), `${name}.png`), {}])
  }
  return { steps, settings }
}

/** Finds an element that shows the text and can be tapped now. A whole match comes before a part of a longer text. */
async function find(page, text, kinds, elements = '*') {
  if (text.startsWith('css=')) return page.locator(text).first()
  const by = { text: 'getByText', label: 'getByLabel', placeholder: 'getByPlaceholder' }
  // Lists all exact matches before the partial ones, and within each the kinds in the given order.
  // The elements narrow the search, so that --fill finds fields and not their labels.
  const places = [true, false].flatMap(exact =>
    kinds.map(kind => page[by[kind]](text, { exact }).and(page.locator(elements))),
  )
  // Looks again every 100 ms for about four seconds, since the element may still be loading or
  // moving. A trial click makes the checks of a real one without clicking, so an element that is
  // covered or disabled is passed over and the next candidate gets its turn.
  for (const end = Date.now() + 4000; Date.now() < end; await page.waitForTimeout(100))
    for (const place of places)
      for (const element of await place.filter({ visible: true }).all())
        if (
          await element.click({ trial: true, timeout: 300 }).then(
            () => true,
            () => false,
          )
        )
          return element
  throw new Error(`Nothing to tap shows it. The screen reads:\n${await page.innerText('body')}`)
}

/** Shows functions that the app hides. */
const switchOn = (phone, names) =>
  phone.route('**/core/app/hidden.ts*', async route => {
    const response = await route.fetch()
    // The names become alternatives of a pattern: bankCard,coins gives bankCard|coins, which turns
    // "coins: false" into "coins: true". This changes the answer to the browser, not the file on
    // the disk.
    const wanted = names === 'all' ? '\\w+' : names.replaceAll(',', '|')
    const body = (await response.text()).replace(new RegExp(`\\b(${wanted}): false`, 'g'), '$1: true')
    await route.fulfill({ response, body })
  })

/** Waits until all requests are answered and nothing moves any more. */
async function settle(page, requests) {
  // Runs inside the page, so it can't use variables of this script. Endless animations don't
  // count, or a turning icon would hold up every step until the time limit.
  const moves = () =>
    document.querySelector('.waiting') !== null ||
    document
      .getAnimations()
      .some(
        ({ playState, effect }) => playState === 'running' && effect.getComputedTiming().endTime !== Infinity,
      )
  // Asks for three quiet looks in a row, 50 ms apart, because a new request may follow shortly
  // after an answer. Any activity starts the count again. After ten seconds it goes on without an
  // error, so a request that stays open delays a step but doesn't stop it.
  for (let calm = 0, end = Date.now() + 10_000; calm < 3 && Date.now() < end; await page.waitForTimeout(50))
    calm = requests.size || (await page.evaluate(moves)) ? 0 : calm + 1
}

/** Prints errors, warnings and refused requests, each only once. */
function report(page, address) {
  const said = new Set()
  const say = text => {
    // Prints the message with the first line of its stack, but compares the message alone, so the
    // same error from two places appears once.
    const [what, where = ''] = text.split('\n')
    if (!said.has(what)) console.log(what + where)
    said.add(what)
  }
  page.on('pageerror', error => say(`Error: ${error.stack ?? error}`))
  page.on('console', message => {
    // The browser's message about a failed resource is left out, because the listener for
    // responses prints the status together with the path.
    if (
      ['error', 'warning'].includes(message.type()) &&
      !message.text().startsWith('Failed to load resource')
    )
      say(`Console: ${message.text()}`)
  })
  page.on('response', async response => {
    const path = response.url().replace(address, '/')
    if (response.status() >= 400) return say(`${response.status()} ${path}`)
    // Only answers below /servers/ are read as JSON. There a code other than 0 means a refusal,
    // even with the status 200.
    if (!path.startsWith('/servers/')) return
    const answer = await response.json().catch(() => undefined)
    if (answer?.code) say(`Refused: ${path} ${response.request().postData() ?? ''} → ${answer.message}`)
  })
}

/** Finds the development server of this folder, or starts one. */
async function findServer(address = 'http://localhost:5173/') {
  const file = new URL(`/@fs/${root}package.json`.replace('//', '/'), address)
  const answer = await fetch(file).catch(() => undefined)
  // Somebody else started this server, so closing it does nothing.
  if (answer?.ok) return { address, close: () => {} }
  const { createServer } = await import('vite')
  // A cache of its own keeps this server from disturbing the bundled packages of another one in
  // the same folder.
  const server = await createServer({ root, cacheDir: 'node_modules/.vite/picture', logLevel: 'warn' })
  await server.listen()
  return { address: server.resolvedUrls.local[0], close: () => server.close() }
}

/**
 * Needs at least one step, which readArguments guarantees unless it asks for the help.
 */
const signsIn = steps => steps[0][0] === 'as'

/**
 * Runs the steps in a new page. Returns false if the app didn't start, or if the server has renewed its packages in the
 * meantime.
 */
async function run(phone, address, steps) {
  const page = await phone.newPage()
  const requests = new Set()
  // A second attempt must not join pictures that the first one kept.
  kept.length = 0
  let outdated = false
  page.on('request', request => requests.add(request))
  page.on('requestfinished', request => requests.delete(request))
  page.on('requestfailed', request => requests.delete(request))
  // Vite answers 504 when a page asks for bundled packages that have since been renewed. Once set,
  // the mark stays for the whole attempt.
  page.on('response', response => (outdated ||= response.status() === 504))
  report(page, address)

  await page.goto(address)
  // The steps sign in and open screens through window.quendry, so none can run before the app has
  // set it.
  const start = page.waitForFunction(() => window.quendry, undefined, { timeout: 15_000 })
  if (!(await start.catch(() => false))) return false
  if (!signsIn(steps)) await settle(page, requests)
  let failed = false
  for (const [name, value, options] of steps) {
    // After a failed step only pictures are still taken, so that they show where it got stuck.
    if (failed && name !== 'out') continue
    try {
      await actions[name](page, value, options)
    } catch (error) {
      // Says nothing about the error, since the caller repeats all steps in a new page.
      if (outdated) break
      console.log(`--${name} ${value}: ${error.message}`)
      failed = true
      process.exitCode = 1
    }
    await settle(page, requests)
  }
  await page.close()
  return !outdated
}

// Has to come before openPhone and findServer, which import packages.
install()
const { steps, settings } = readArguments(process.argv.slice(2))
if (settings.help) {
  console.log(help)
  process.exit(1)
}
const [server, phone] = await Promise.all([findServer(settings.url), openPhone(settings)])
// Changes that others save meanwhile must not reload the page.
await phone.routeWebSocket(/.*/, () => {})
// The route must exist before the page loads the module.
if (settings.on) await switchOn(phone, settings.on)
// Skips the welcome screen, so that the home opens for a visitor. If the first step signs in, the home isn't needed.
if (!signsIn(steps))
  await phone.addInitScript(() => localStorage.setItem('CapacitorStorage.lauchFlag', 'true'))
// Somebody may be saving a file at this moment, so a second try often helps.
if (!(await run(phone, server.address, steps)) && !(await run(phone, server.address, steps))) {
  console.log('The app does not start.')
  process.exitCode = 1
}
// The phone is just a context, so its browser has to be closed too.
await phone.browser().close()
await server.close()
