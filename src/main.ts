import { createApp } from 'vue'
import App from './App.vue'
import { startApp } from './start'
import './theme.css'

async function main() {
  await startApp()
  createApp(App).mount('#app')
  if (import.meta.env.DEV) await import('./dev')
}

// Awaited here, it would never end: code that it loads can wait for this file in the build.
void main()
