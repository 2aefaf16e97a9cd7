import { createApp, type Component } from 'vue'
import { guardTaps } from '@/platform/taps'
import './older-phones'
import '../theme.css'

/** Shows a page for people outside the app. Pages that differ little share a component, and give it its props. */
export async function startPage(page: Component, props?: Record<string, string>) {
  // The page's own script adds its styles after this call.
  await undefined
  guardTaps()
  createApp(page, props).mount('#page')
}
