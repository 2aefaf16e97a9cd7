import { readFileSync, writeFileSync } from 'node:fs'
import { install, root } from './install.js'

install()
process.chdir(root)
const { build, loadEnv } = await import('vite')
const settings = loadEnv('production', root)
const { VITE_WECHAT_APP_ID: appId, VITE_WECHAT_LINK: link } = settings
if (link && !/^https:\/\/\w/.test(link)) {
  console.error(`VITE_WECHAT_LINK has to begin with https://, and is ${link}`)
  process.exit(1)
}
await build()
await build({ configFile: 'vite.pages.config.ts' })

// Xcode reads no settings of the build; `npx cap sync` hands over the rest.
if (appId && link)
  writeFileSync(
    'ios/wechat.local.xcconfig',
    `WECHAT_APP_ID = ${appId}\nWECHAT_LINK_HOST = ${new URL(link).host}\n`,
  )

const servers =
  /^VITE_(SERVER|BACKSTAGE|CONTENT|PARTNER|STORAGE|MAP|AMAP|ADDRESS_PARSER|PAGE_APP_STORE|WECHAT|WEB)\w*/gm
const missing = readFileSync('.env.example', 'utf8')
  .match(servers)
  .filter(name => !settings[name])
if (missing.length)
  console.warn(`
These servers and accounts are not set, and the stand-in that takes their place does not exist outside development:
  ${missing.join('\n  ')}
Set them in .env.production.local; .env.example tells more.`)
