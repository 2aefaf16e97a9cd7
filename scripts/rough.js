// Opens the screens that the tests open, each time with one field of the server's answers missing, empty, of another
// type or with an unknown code. Prints what then fails, vanishes or becomes 0.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { install, root } from './install.js'

install()
const folder = mkdtempSync(join(tmpdir(), 'quendry-rough-'))
// Faults are printed at once. This reporter leaves out the results of the tests, which don't matter here.
const options = ['--reporter=hanging-process', '--testTimeout=3600000', ...process.argv.slice(2)]
spawnSync('npx', ['vitest', 'run', ...options], {
  cwd: root,
  env: { ...process.env, ROUGH: folder },
  stdio: ['ignore', 'inherit', 'ignore'],
})
rmSync(folder, { recursive: true })
