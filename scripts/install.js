import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

// Many machines that build have it set for all programs. Here each command decides by itself: the packages of
// development are always needed, and nothing of development belongs into a release.
delete process.env.NODE_ENV

export const root = fileURLToPath(new URL('..', import.meta.url))

const packagesIn = file => JSON.parse(readFileSync(root + file, 'utf8')).packages

/** Whether `node_modules` holds what `package-lock.json` names. */
function isInstalled() {
  try {
    const installed = packagesIn('node_modules/.package-lock.json')
    const wanted = Object.entries(packagesIn('package-lock.json'))
    return wanted.every(
      ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
    )
  } catch {
    return false
  }
}

/** Installs the packages that are missing or outdated. Import packages only after it, with `await import(…)`. */
export function install() {
  if (isInstalled()) return
  console.log('Installing packages …')
  execSync('npm ci --include=dev --no-audit --no-fund', { cwd: root, stdio: 'inherit' })
}
