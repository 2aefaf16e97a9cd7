import { createApp } from 'vue'
import App from './App.vue'
import { startApp } from './start'
import './theme.css'

await startApp()
createApp(App).mount('#app')
if (import.meta.env.DEV) await import('./dev')
