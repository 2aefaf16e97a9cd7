/*
 * Compares the setting names that the code mentions with those that `.env.example` declares, and
 * runs the real build script with bad values to see which settings its error output names. All
 * paths are relative to the working directory, so the tests have to run from the project's root.
 */
import { spawnSync } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const namesIn = (file: string) => readFileSync(file, 'utf8').match(/\bVITE_[A-Z_]+\b/g) ?? []

test('every setting is explained to whoever makes a release, and is read somewhere', () => {
  const files = ['src', 'cms'].flatMap(folder =>
    readdirSync(folder, { recursive: true }).map(file => `${folder}/${file}`),
  )
  // Leaves out tests, as the names in this very file would otherwise count as read.
  const code = files.filter(file => /(?<!\.test)\.(ts|vue|html)$/.test(file))
  const read = [...code, 'capacitor.config.ts', 'vite.pages.config.ts'].flatMap(namesIn)
  const explained = readFileSync('.env.example', 'utf8').match(/^VITE_\w+/gm)
  // Only the names from the code lose their duplicates, so a setting that is declared twice in
  // `.env.example` fails as well.
  expect(explained?.sort()).toEqual([...new Set(read)].sort())
})

test('a build that would do harm ends with an error, which names each setting that is wrong', () => {
  const env = {
    VITE_SERVER_RELEASE: 'http://app.example.com',
    VITE_STORAGE: 'http://storage.example.com',
    VITE_CONTENT: 'cms.example.com',
    VITE_MAP: 'https://map.example.com/',
    VITE_MAP_TILES: 'https://tiles.example.com',
    VITE_PAGE_PAY: 'https://web.example.com/pay/',
    VITE_WECHAT_PROFILE: 'https://app.example.com/wechat/',
    VITE_UPDATE_KEY: 'update.key',
    VITE_POINTS_END: '2027-02-30',
    VITE_POINTS_END_ZHENGZHOU: '2027-13-45',
    VITE_LOCAL_WECHAT: 'on',
  }
  const build = spawnSync('node', ['scripts/build.js'], { env: { ...process.env, ...env }, encoding: 'utf8' })
  expect(build.status).toBe(1)
  // The space after the name matters: without it, a message about `VITE_MAP_TILES` would also
  // count as one about `VITE_MAP`.
  const named = Object.keys(env).filter(name => build.stderr.includes(`${name} `))
  expect(named).toEqual([
    'VITE_SERVER_RELEASE',
    'VITE_CONTENT',
    'VITE_MAP',
    'VITE_WECHAT_PROFILE',
    'VITE_UPDATE_KEY',
    'VITE_POINTS_END',
    'VITE_POINTS_END_ZHENGZHOU',
    'VITE_LOCAL_WECHAT',
  ])
})
