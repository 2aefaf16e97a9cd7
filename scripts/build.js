// Builds the app and the web pages: a release, or with `--trial` what runs without the company's servers.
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
  const faults = [...needed.map(name => `${name} is missing`), ...wrongOnes(settings)]
  if (faults.length) {
    console.error(`
This would be no release. In .env.production.local
  ${faults.join('\n  ')}
.env.example tells more. To try a build without the company's servers: npm run build -- --trial && npx vite preview`)
    process.exit(1)
  }

  await buildBoth('production')

  // Xcode reads no settings of the build; `npx cap sync` hands over the rest.
  const { VITE_WECHAT_APP_ID: appId, VITE_WECHAT_LINK: link } = settings
  if (appId && link)
    writeFileSync(
      'ios/wechat.local.xcconfig',
      `WECHAT_APP_ID = ${appId}\nWECHAT_LINK_HOST = ${new URL(link).host}\n`,
    )

  if (wanted.length)
    console.warn(`
Users will miss something without these settings; .env.example tells what:
  ${wanted.join('\n  ')}`)
}

function wrongOnes(settings) {
  const isServer = /^VITE_(SERVER|BACKSTAGE|CONTENT|PARTNER|STORAGE)/
  const wrong = Object.entries(settings)
    .filter(([name, value]) => value && isServer.test(name) && !isAddress(value))
    .map(([name, value]) => `${name} is no address like https://app.example.com: ${value}`)
  const { VITE_UPDATE_KEY: key, VITE_WECHAT_LINK: link } = settings
  if (key && !isPublicKey(key))
    wrong.push('VITE_UPDATE_KEY is no RSA public key without its first and last line')
  if (link && !/^https:\/\/\w/.test(link)) wrong.push(`VITE_WECHAT_LINK has to begin with https://: ${link}`)
  return wrong
}

/** With `http` or `https`, and no slash at its end. */
function isAddress(text) {
  return /^https?:\/\/\S*[^\s/]$/.test(text) && URL.canParse(text)
}

function isPublicKey(text) {
  try {
    const key = createPublicKey({ key: Buffer.from(text, 'base64'), format: 'der', type: 'spki' })
    return key.asymmetricKeyType === 'rsa'
  } catch {
    return false
  }
}
