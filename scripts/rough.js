// Opens the screens that the tests open, with each field of the server's answers missing, empty, of the other type or of
// an unknown code, and prints what then fails, vanishes or becomes 0.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { install, root } from './install.js'

install()
const folder = mkdtempSync(join(tmpdir(), 'quendry-rough-'))
// What is found is printed at once; how the tests themselves end doesn't matter here, and this reporter leaves it out.
const options = ['--reporter=hanging-process', '--testTimeout=3600000', ...process.argv.slice(2)]
spawnSync('npx', ['vitest', 'run', ...options], {
  cwd: root,
  env: { ...process.env, ROUGH: folder },
  stdio: ['ignore', 'inherit', 'ignore'],
})
rmSync(folder, { recursive: true })
