import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

// Many build machines set NODE_ENV for all programs. Here each command decides by itself: it always needs the packages
// for development, and a release must contain nothing of development.
delete process.env.NODE_ENV

export const root = fileURLToPath(new URL('..', import.meta.url))

const packagesIn = file => JSON.parse(readFileSync(root + file, 'utf8')).packages

/** Tells whether `node_modules` has the packages of `package-lock.json`. */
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

/**
 * Installs the packages that are missing or outdated. Scripts must import packages only after this call, with `await
 * import(…)`.
 */
export function install() {
  if (isInstalled()) return
  console.log('Installing packages …')
  execSync('npm ci --include=dev --no-audit --no-fund', { cwd: root, stdio: 'inherit' })
}
