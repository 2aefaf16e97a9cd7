// Builds the app and the web pages: a release, or with `--trial` a version that runs without the company's servers.
import { createPublicKey } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { install, root } from './install.js'

install()
process.chdir(root)
const { build, loadEnv } = await import('vite')

async function buildBoth(mode) {
  await build({ mode })
  await build({ mode, configFile: 'vite.pages.config.ts' })
}

if (process.argv.includes('--trial')) await buildBoth('trial')
else await buildRelease(loadEnv('production', root))

async function buildRelease(settings) {
  const [needed, wanted] = readFileSync('.env.example', 'utf8')
    .split(/^####.*/m)
    .slice(1)
    .map(part => part.match(/^VITE_\w+/gm).filter(name => !settings[name]))
  const faults = [...needed.map(name => `${name} is missing`), ...wrongSettings(settings)]
  if (faults.length) {
    console.error(`
This would be no release. In .env.production.local
  ${faults.join('\n  ')}
.env.example tells more. To try a build without the company's servers: npm run build -- --trial && npx vite preview`)
    process.exit(1)
  }

  await buildBoth('production')

  // Xcode doesn't read the settings of the build, so it gets the id and the link for WeChat in a file. `npx cap sync`
  // hands over the other settings.
  const { VITE_WECHAT_APP_ID: appId, VITE_WECHAT_LINK: link } = settings
  if (appId && link)
    writeFileSync(
      'ios/wechat.local.xcconfig',
      `WECHAT_APP_ID = ${appId}\nWECHAT_LINK_HOST = ${new URL(link).host}\n`,
    )

  for (const [name, day] of Object.entries(settings))
    if (name.startsWith('VITE_POINTS_END') && new Date(`${day}T24:00`) < new Date())
      wanted.push(`${name}: ${day} has passed`)
  if (wanted.length)
    console.warn(`
Users will miss something without these settings; .env.example tells what:
  ${wanted.join('\n  ')}`)
}

/** Returns the settings with a wrong value, and what is wrong with each. */
function wrongSettings(settings) {
  const servers =
    /^VITE_(SERVER|BACKSTAGE|CONTENT|PARTNER|STORAGE|PAGES|ADDRESS|TRAINING|(WEB_)?WECHAT_(PROFILE|LOGIN)|A?MAP(_T|$))/
  const forms = [
    [
      /^VITE_SERVER_RELEASE$/,
      text => text.startsWith('https://') && isServer(text),
      'is no address like https://app.example.com',
    ],
    [servers, isServer, 'is no address like https://app.example.com'],
    [/^VITE_(PAGE_|COLOUR_|MAP_WEBSITE)/, isAddress, 'is no address that begins with https:// or http://'],
    [
      /^VITE_WECHAT_LINK$/,
      text => text.startsWith('https://') && isAddress(text),
      'has to begin with https://',
    ],
    [/^VITE_UPDATE_KEY$/, isPublicKey, 'is no RSA public key without its first and last line'],
    [/^VITE_POINTS_END/, isDay, 'is no day like 2027-01-31'],
    [/^VITE_LOCAL_WECHAT$/, text => text !== 'on', 'lets everybody sign in through WeChat as one person'],
  ]
  return Object.entries(settings).flatMap(([name, value]) => {
    const [, isRight, fault] = forms.find(([names]) => names.test(name)) ?? []
    return !value || !isRight || isRight(value) ? [] : `${name} ${fault}: ${value}`
  })
}

/** Tells whether a text is an address with `http` or `https`. */
function isAddress(text) {
  return /^https?:\/\/[^\s/]\S*$/.test(text) && URL.canParse(text)
}

/** Tells whether a text is the address of a server. Paths are added to it, so it must not end with a slash. */
function isServer(text) {
  return isAddress(text) && !text.endsWith('/')
}

/** Tells whether a text is a day that exists. */
function isDay(text) {
  return /^\d{4}-\d\d-\d\d$/.test(text) && new Date(text).toJSON()?.slice(0, 10) === text
}

function isPublicKey(text) {
  try {
    const key = createPublicKey({ key: Buffer.from(text, 'base64'), format: 'der', type: 'spki' })
    return key.asymmetricKeyType === 'rsa'
  } catch {
    return false
  }
}
