import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { companies } from './core/user/codes'

const files = readdirSync('src', { recursive: true })
  .map(file => `/${String(file).replaceAll('\\', '/')}`)
  .filter(file => /^\/.+\/.+\.(ts|vue)$/.test(file))

/** What all areas stand on, from the ground up. */
const floors = ['platform', 'core', 'ui', 'popups']

const roomOf = ({ pathname }: URL) => pathname.split('/')[1]!

const sourceOf = (path: string) => readFileSync(`src${path}`, 'utf8')

/** The rooms that each room uses, with a file that does so. */
const uses = new Map(files.map(path => [path.split('/')[1]!, new Map<string, string>()]))
for (const path of files) {
  const file = new URL(path, 'file:///')
  for (const [, from] of sourceOf(path).matchAll(/(?:from |import\(|import )'([@.][^']*)'/g)) {
    const used = roomOf(new URL(from!.replace('@', ''), file))
    if (used !== roomOf(file) && uses.has(used)) uses.get(roomOf(file))!.set(used, path)
  }
}

/** The areas that an area needs, directly or not. */
function areasBelow(area: string, found = new Set<string>()) {
  for (const used of uses.get(area)!.keys())
    if (!floors.includes(used) && !found.has(used)) areasBelow(used, found.add(used))
  return found
}

function mayUse(room: string, used: string) {
  if (floors.includes(room)) return floors.slice(0, floors.indexOf(room)).includes(used)
  return floors.includes(used) || !areasBelow(used).has(room)
}

test('no room uses one that stands on it', () => {
  const wrong = [...uses].flatMap(([room, used]) =>
    [...used].filter(([other]) => !mayUse(room, other)).map(([other, path]) => `${path} uses ${other}`),
  )
  expect(wrong).toEqual([])
})

test('no request swallows that a token has expired: `orNothing` asks again', () => {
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
