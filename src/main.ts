import { makeApp, startApp } from './start'
import './theme.css'

async function main() {
  // What the web components of older phones lack of the language.
  // @ts-expect-error The package has no types.
  if (!('toSorted' in Array.prototype)) await import('core-js/stable')
  await startApp()
  makeApp().mount('#app')
  if (import.meta.env.DEV) await import('./dev')
}

// Awaited here, it would never end: code that it loads can wait for this file in the build.
void main()
