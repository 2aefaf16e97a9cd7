import { helpOlderPhones } from './platform/older-phones'
import { makeApp, startApp } from './start'
import './theme.css'

async function main() {
  await helpOlderPhones()
  await startApp()
  makeApp().mount('#app')
  if (import.meta.env.DEV) await import('./dev')
}

// Awaited here, it would never end: code that it loads can wait for this file in the build.
void main()
