import { readdirSync } from 'node:fs'
import { defineConfig, type Plugin } from 'vite'
import { sharedSettings, stylesInScripts } from './vite.config.ts'

// The web pages for people outside the app. Each is served as `/productPromotion/<page>`, and finds its files in this
// folder.

let openId: string | undefined

/**
 * The server writes the payer's WeChat id into the order page, in place of a mark. VITE_WEB_OPEN_ID sets the server's
 * mark.
 */
const payerMark: Plugin = {
  name: 'payer-mark',
  configResolved: ({ env }) => void (openId = env.VITE_WEB_OPEN_ID),
  transformIndexHtml: html => html.replace('{{openId}}', mark => openId || mark),
}

export default defineConfig({
  resolve: sharedSettings.resolve,
  // The styles are in the scripts. As separate files, they would delay the first text of a page.
  plugins: [...sharedSettings.plugins, payerMark, stylesInScripts(() => false)],
  base: './',
  publicDir: false,
  build: {
    target: sharedSettings.target,
    outDir: 'dist-pages',
    assetsDir: 'productPromotion',
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: readdirSync(new URL('cms', import.meta.url)).map(page => `cms/${page}`),
    },
  },
})
