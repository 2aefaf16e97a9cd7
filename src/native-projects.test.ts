/*
 * Compares the app's sources with its Android and iOS projects, by reading the files as text and
 * searching them with patterns. Nothing is built. The list `plugins` is worked out once from the
 * imports in `src`, and several tests start from it. The paths are relative, so the tests must run
 * from the root of the project, with the packages installed.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import config from '../capacitor.config'
import { thisRelease } from './core/app/release-notes'
import { otherApps } from './platform/other-app'

const read = (file: string) => readFileSync(file, 'utf8')
const filesIn = (folder: string, name: RegExp) =>
  readdirSync(folder, { recursive: true })
    .map(file => `${folder}/${file}`)
    .filter(file => name.test(file))

/**
 * The lookbehind leaves out files that end in `.test.ts`, so what only tests import doesn't count
 * as used by the app.
 */
const sources = filesIn('src', /(?<!\.test)\.(ts|vue)$/).map(read)
/**
 * Returns what the first group of the pattern captures, each value once. The pattern needs the
 * flag `g`, because `matchAll` throws without it.
 */
const allIn = (texts: string[], pattern: RegExp) => [
  ...new Set(texts.flatMap(text => [...text.matchAll(pattern)].map(([, found]) => found!))),
]

/** The plugins that the app imports, and that have a part in each native project. */
const plugins = allIn(sources, /(?:from |import\()'((?:@[\w-]+\/)?[\w-]+)'/g).filter(
  name =>
    config.includePlugins!.includes(name) && JSON.parse(read(`node_modules/${name}/package.json`)).capacitor,
)

test('every plugin that the app uses is in both native projects', () => {
  const android = read('android/capacitor.settings.gradle')
  const ios = read('ios/App/CapApp-SPM/Package.swift')
  // The closing quotes belong to the search: without them, a plugin would also be found where its
  // name only begins a longer one.
  const missing = plugins.filter(
    name => !(android.includes(`/${name}/android'`) && ios.includes(`/${name}"`)),
  )
  expect(missing, 'npx cap sync adds them').toEqual([])
})

test('every plugin that the app calls by its name has this name in both', () => {
  // Plugins can also live in the app's own native code, so its two folders are searched along with
  // the packages.
  const folders = [...plugins.map(name => `node_modules/${name}`), 'android/app/src', 'ios/App/App']
  const native = folders.flatMap(folder => filesIn(folder, /\.(java|kt|swift)$/)).map(read)
  const called = allIn(sources, /registerPlugin<\w+>\('(\w+)'/g)
  // The native side may have more plugins than the app calls, but not fewer.
  expect(allIn(native, /@CapacitorPlugin\(\s*name = "(\w+)"/g)).toEqual(expect.arrayContaining(called))
  expect(allIn(native, /jsName = "(\w+)"/g)).toEqual(expect.arrayContaining(called))
})

test('what Android’s project shares with a plugin is of one version', () => {
  // The match runs on through the colons to the end of the version, so another version in the
  // plugin's file fails the test.
  const kit = /com\.tencent[\w.:-]+/
  const [own] = kit.exec(read('android/app/build.gradle'))!
  expect(read('node_modules/@capgo/capacitor-wechat/android/build.gradle')).toContain(own)
})

test('a build for the stores has one version, whatever update packages follow', () => {
  // Only the three numbers are taken, so whatever follows them in the version of a release makes
  // no difference here.
  const [version] = /\d+\.\d+\.\d+/.exec(thisRelease.version)!
  expect(read('android/app/build.gradle')).toContain(`versionName "${version}"`)
  const project = read('ios/App/App.xcodeproj/project.pbxproj')
  // The project names its version in several places. `allIn` removes duplicates, so a single value
  // means that they all agree.
  expect(allIn([project], /MARKETING_VERSION = (.*);/g)).toEqual([version])
})

test('Xcode knows of every class', () => {
  const project = read('ios/App/App.xcodeproj/project.pbxproj')
  // A Swift file that merely lies in the folder isn't compiled. Xcode needs it among the sources
  // of the project.
  const unknown = readdirSync('ios/App/App').filter(
    name => name.endsWith('.swift') && !project.includes(`/* ${name} in Sources */,`),
  )
  expect(unknown).toEqual([])
})

test('phones tell the app of every other one that it looks for', () => {
  const manifest = read('android/app/src/main/AndroidManifest.xml')
  const info = read('ios/App/App/Info.plist')
  // Android wants the package of the other app in the manifest, and iOS its URL scheme in
  // Info.plist, there without "://".
  for (const { Android, iOS } of Object.values(otherApps)) {
    expect(manifest).toContain(`<package android:name="${Android}" />`)
    expect(info).toContain(`<string>${iOS.replace('://', '')}</string>`)
  }
})

test('the native projects ask for what the plugins’ documentation wants', () => {
  const wanted = plugins.map(name => read(`node_modules/${name}/README.md`))
  // The contacts plugin needs these permissions. Its README doesn't name them, because its documentation is on a
  // website.
  wanted.push('NSContactsUsageDescription android.permission.READ_CONTACTS android.permission.WRITE_CONTACTS')
  // The plugins' READMEs name these two permissions, but the manifest does without them. The
  // comparison is exact: it fails if another permission is missing, and also if one of these is
  // added.
  const onlyForGalleries = ['READ_MEDIA_IMAGES', 'READ_MEDIA_VIDEO']

  const manifest = read('android/app/src/main/AndroidManifest.xml')
  const permissions = allIn(wanted, /\bandroid\.permission\.(\w+)/g)
  expect(permissions.filter(name => !manifest.includes(`.${name}"`))).toEqual(onlyForGalleries)
  const info = read('ios/App/App/Info.plist')
  const reasons = allIn(wanted, /\b(NS\w+UsageDescription)\b/g)
  expect(reasons.filter(name => !info.includes(`<key>${name}</key>`))).toEqual([])
})
