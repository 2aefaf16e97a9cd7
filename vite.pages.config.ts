import { readdirSync } from 'node:fs'
import { defineConfig } from 'vite'
import { shared } from './vite.config.ts'

// The web pages for people outside the app. Each is served as `/productPromotion/<page>`, and finds its files there.

export default defineConfig({
  resolve: shared.resolve,
  plugins: shared.plugins,
  base: './',
  publicDir: false,
  build: {
    target: shared.target,
    outDir: 'dist-pages',
    assetsDir: 'productPromotion',
    rolldownOptions: {
      input: readdirSync(new URL('cms', import.meta.url)).map(page => `cms/${page}`),
    },
  },
})
