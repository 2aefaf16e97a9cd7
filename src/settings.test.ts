import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const namesIn = (file: string) => readFileSync(file, 'utf8').match(/\bVITE_[A-Z_]+\b/g) ?? []

test('every setting is explained to whoever makes a release, and is read somewhere', () => {
  const files = ['src', 'cms'].flatMap(folder =>
    readdirSync(folder, { recursive: true }).map(file => `${folder}/${file}`),
  )
  const code = files.filter(file => /(?<!\.test)\.(ts|vue|html)$/.test(file))
  const read = [...code, 'capacitor.config.ts', 'vite.pages.config.ts'].flatMap(namesIn)
  const explained = readFileSync('.env.example', 'utf8').match(/^VITE_\w+/gm)
  expect(explained?.sort()).toEqual([...new Set(read)].sort())
})
