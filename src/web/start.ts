import { createApp, type Component } from 'vue'
import { helpOlderPhones } from '@/platform/older-phones'
import '../theme.css'

/** Shows a page for people outside the app. */
export async function startPage(page: Component) {
  await helpOlderPhones()
  createApp(page).mount('#page')
}
