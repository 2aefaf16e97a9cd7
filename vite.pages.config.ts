import { readdirSync } from 'node:fs'
import { defineConfig, type Plugin } from 'vite'
import { shared, stylesInScripts } from './vite.config.ts'

// The web pages for people outside the app. Each is served as `/productPromotion/<page>`, and finds its files there.

let openId: string | undefined

/** The server that sends the order page fills in who pays, and knows the place by a mark of its own. */
const payerMark: Plugin = {
  name: 'payer-mark',
  configResolved: ({ env }) => void (openId = env.VITE_WEB_OPEN_ID),
  transformIndexHtml: html => html.replace('{{openId}}', mark => openId || mark),
}

export default defineConfig({
  resolve: shared.resolve,
  // Files of their own would hold back the words that a page begins with.
  plugins: [...shared.plugins, payerMark, stylesInScripts(() => false)],
  base: './',
  publicDir: false,
  build: {
    target: shared.target,
    outDir: 'dist-pages',
    assetsDir: 'productPromotion',
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: readdirSync(new URL('cms', import.meta.url)).map(page => `cms/${page}`),
    },
  },
})
