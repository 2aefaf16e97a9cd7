import { loadPolyfills } from './platform/older-phones'
import { makeApp, startApp } from './start'
import './theme.css'

async function main() {
  await loadPolyfills()
  await startApp()
  makeApp().mount('#app')
  if (import.meta.env.DEV) await import('./dev')
}

// Don't write `await main()`: the app would never start, because in the build some code that `main` loads waits for
// this file.
void main()
