import { createApp, type Component } from 'vue'
import { helpOlderPhones } from '@/platform/older-phones'
import { guardTaps } from '@/platform/taps'
import '../theme.css'

/** Shows a page for people outside the app. Pages that differ little share a component, and give it its props. */
export async function startPage(page: Component, props?: Record<string, string>) {
  await helpOlderPhones()
  guardTaps()
  createApp(page, props).mount('#page')
}
