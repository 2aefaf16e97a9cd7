/*
 * Reads the source files as text and checks rules about them that the type checker doesn't know.
 * The imports are first collected into a map from folder to used folders, from which the first
 * test derives who stands on whom. The other tests search the same files for forbidden patterns.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { companies } from './core/user/codes'

/**
 * Paths begin with "/", and only files inside a folder are kept: '/quotation/entry.ts' stays,
 * while '/screens.ts' is left out and may use any area.
 */
const files = readdirSync('src', { recursive: true })
  .map(file => `/${String(file).replaceAll('\\', '/')}`)
  .filter(file => /^\/.+\/.+\.(ts|vue)$/.test(file))

/** The folders that all areas may use. Each may use only those before it. */
const sharedFolders = ['platform', 'core', 'ui', 'popups']

const folderOf = ({ pathname }: URL) => pathname.split('/')[1]!

const sourceOf = (path: string) => readFileSync(`src${path}`, 'utf8')

/** The other folders that each folder uses, with the path of a file that uses them. */
const uses = new Map(files.map(path => [path.split('/')[1]!, new Map<string, string>()]))
for (const path of files) {
  const file = new URL(path, 'file:///')
  // Resolves a path as a URL: '@/core/x' becomes '/core/x', and './entry' starts from the file's
  // folder. Folders outside `src` aren't keys of `uses` and are skipped.
  for (const [, from] of sourceOf(path).matchAll(/(?:from |import\(|import )'([@.][^']*)'/g)) {
    const used = folderOf(new URL(from!.replace('@', ''), file))
    if (used !== folderOf(file) && uses.has(used)) uses.get(folderOf(file))!.set(used, path)
  }
}

/** Returns the areas that an area uses, directly or through others. */
function areasBelow(area: string, found = new Set<string>()) {
  // An area is added to `found` before its own uses are followed, so a circle of areas can't
  // recurse forever.
  for (const used of uses.get(area)!.keys())
    if (!sharedFolders.includes(used) && !found.has(used)) areasBelow(used, found.add(used))
  return found
}

/**
 * A shared folder may use only those before it, so `ui` may use `platform` and `core`. An area may
 * use another unless that one leads back to it.
 */
function mayUse(folder: string, used: string) {
  if (sharedFolders.includes(folder))
    return sharedFolders.slice(0, sharedFolders.indexOf(folder)).includes(used)
  return sharedFolders.includes(used) || !areasBelow(used).has(folder)
}

test('no room uses one that stands on it', () => {
  const wrong = [...uses].flatMap(([folder, used]) =>
    [...used].filter(([other]) => !mayUse(folder, other)).map(([other, path]) => `${path} uses ${other}`),
  )
  expect(wrong).toEqual([])
})

test('no request swallows that a token has expired: `orNothing` asks again', () => {
  // The lookbehind lets a `.catch` directly after a lazy `import('…')` pass, as that is no
  // request.
  const wrong = files.filter(
    path => !/^\/platform\/|\.test\./.test(path) && /(?<!import\('.*'\))\.catch\(\(\)/.test(sourceOf(path)),
  )
  expect(wrong).toEqual([])
})

test('what a company does otherwise is a rule of `core`, which screens ask by its name', () => {
  const codes = new RegExp(`'(${Object.values(companies).join('|')})'`)
  const wrong = files.filter(path => !/^\/core\/|\.test\./.test(path) && codes.test(sourceOf(path)))
  expect(wrong).toEqual([])
})
