import { createApp, type Component } from 'vue'
import { ignoreTapsOnNewContent } from '@/platform/taps'
import './older-phones'
import '../theme.css'

/** Shows a page for people outside the app. Pages that differ little share a component and have different `props`. */
export async function startPage(page: Component, props?: Record<string, string>) {
  // Waits until the page's own script has added its styles.
  await undefined
  ignoreTapsOnNewContent()
  createApp(page, props).mount('#page')
}
