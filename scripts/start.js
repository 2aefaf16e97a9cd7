/*
 * Installs what is missing, then runs Vite from the project's root.
 */
import { install, root } from './install.js'

install()
process.chdir(root)
await import('../node_modules/vite/bin/vite.js')
