import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import type { Plugin, Rolldown } from 'vite'
import { defineConfig } from 'vitest/config'
import { standInPlugin } from './backend/serve.ts'

const testing = Boolean(process.env.VITEST)
const path = (from: string) => fileURLToPath(new URL(from, import.meta.url))
const read = (file: string) => readFileSync(path(file), 'utf8')

/**
 * Imports a component of Vant from its own folder. The file that names all components would load them all with the
 * first screen. The app has its own version of some, in `src/ui/vant`.
 */
function findVantComponent(component: string) {
  if (!component.startsWith('Van')) return undefined
  const name = component.slice(3)
  const folder = name.replace(/(?<=.)[A-Z]/g, '-$&').toLowerCase()
  const [from, style] = vantFiles(folder)
  const isOurs = existsSync(path(`./src/ui/vant/${folder}.ts`))
  return { name, from: isOurs ? `@/ui/vant/${folder}` : from, sideEffects: testing ? undefined : style }
}
const vantFiles = (folder: string) =>
  [`vant/es/${folder}/index.mjs`, `vant/es/${folder}/style/index.mjs`] as const

// The development server prepares these files at the start. Otherwise it would reload the whole page whenever a screen
// needs a new one.
const allVantFiles = readdirSync(path('node_modules/vant/es'))
  .flatMap(vantFiles)
  .filter(file => existsSync(path(`node_modules/${file}`)))

/** On a computer, the development server shows the app in a page with tools for trying it. */
const desktop: Plugin = {
  name: 'desktop',
  apply: 'serve',
  configureServer(server) {
    server.middlewares.use((request, _, next) => {
      if (request.url === '/favicon.ico')
        request.url = '/android/app/src/main/res/mipmap-xxxhdpi/ic_launcher.png'
      next()
    })
    const printUrls = server.printUrls.bind(server)
    server.printUrls = () => {
      printUrls()
      server.config.logger.info('  ➜  Ctrl+C ends it')
    }
  },
  transformIndexHtml: (_, { path }) =>
    path === '/index.html'
      ? [
          {
            tag: 'script',
            children:
              "if (matchMedia('(min-width: 960px) and (pointer: fine)').matches) location.replace('/desktop.html')",
            // Must come after the viewport's tag: before it, phones are 980 pixels wide.
            injectTo: 'head',
          },
        ]
      : [],
}

const filesIn = (folder: string) =>
  readdirSync(path(folder), { recursive: true }).map(file => `${folder}/${file}`.replaceAll('\\', '/'))

/**
 * Returns a function that tells whether the app or Vant uses an icon. It keeps all arrows, because some names of arrows
 * are put together in the code.
 */
function findIcons() {
  const sources = ['src', 'node_modules/vant/es']
    .flatMap(filesIn)
    .filter(file => /\.(vue|ts|mjs)$/.test(file))
  const texts = new Set(sources.flatMap(file => read(file).match(/(?<=["'`])[a-z][a-z-]*(?=["'`])/g) ?? []))
  return (name: string) => name.startsWith('arrow') || texts.has(name)
}

/**
 * Moves the font of the icons out of Vant's styles, because the first screen need not wait for it. Removes all icons
 * that nothing uses.
 */
const icons: Plugin = {
  name: 'icons',
  apply: 'build',
  enforce: 'pre',
  transform(css, id) {
    if (!id.endsWith('/vant/es/icon/index.css')) return
    const isNamed = findIcons()
    const named = css.replace(/\.van-icon-([a-z\d-]+):before\{[^}]*\}/g, (rule, name: string) =>
      isNamed(name) ? rule : '',
    )
    return named.replace(/url\(data:font\/woff2[^,]*,([^)]+)\)/, (_, font: string) => {
      const source = Buffer.from(font, 'base64')
      return `url(__VITE_ASSET__${this.emitFile({ type: 'asset', name: 'icons.woff2', source })}__)`
    })
  },
}

/**
 * Puts styles into the scripts that need them. Otherwise the first screen would have to know which files each screen
 * needs. `stay` chooses the scripts whose styles remain files.
 */
export const stylesInScripts = (stay: (script: Rolldown.OutputChunk) => boolean): Plugin => ({
  name: 'styles-in-scripts',
  // A build that is only checked, and not written, keeps its style sheets as files.
  apply: ({ build }, { command }) => command === 'build' && build?.write !== false,
  enforce: 'post',
  generateBundle(_, bundle) {
    const moved = new Set<string>()
    for (const script of Object.values(bundle)) {
      if (script.type !== 'chunk' || stay(script)) continue
      const files = script.viteMetadata?.importedCss ?? new Set()
      for (const file of files) {
        const sheet = bundle[file]
        if (sheet?.type !== 'asset') continue
        const textContent = JSON.stringify(sheet.source)
          // Files beside the style sheet are also beside the script.
          .replace(/url\((\.\/[^)]+)\)/g, 'url("+new URL("$1",import.meta.url)+")')
        script.code += `\ndocument.head.append(Object.assign(document.createElement("style"),{textContent:${textContent}}))`
        moved.add(file)
      }
      files.clear()
    }
    for (const file of moved) delete bundle[file]
    for (const page of Object.values(bundle))
      if (page.type === 'asset' && page.fileName.endsWith('.html'))
        page.source = String(page.source).replace(
          / *<link rel="stylesheet".* href="(.*)">\n/g,
          (link, href: string) => ([...moved].some(file => href.endsWith(file)) ? '' : link),
        )
  },
})

/** Adds what the web pages for people outside the app show until their code has loaded, and if it fails to load. */
const opening: Plugin = {
  name: 'opening',
  transformIndexHtml: {
    order: 'pre',
    handler: html => html.replace('<div id="page">', place => place + read('src/web/opening.html')),
  },
}

/** Keeps phones and browsers from changing the colours in their own dark mode. Users choose paint by what they see. */
const trueColours: Plugin = {
  name: 'true-colours',
  // `light` alone doesn't stop Chromium.
  transformIndexHtml: () => [{ tag: 'meta', attrs: { name: 'color-scheme', content: 'only light' } }],
}

/** The tests that replace a module. The next file in the same thread would also get the replacement. */
const testsThatReplaceModules = ['src', 'backend']
  .flatMap(filesIn)
  .filter(file => file.endsWith('.test.ts') && /\bvi\.(mock|doMock|resetModules)\b/.test(read(file)))

/** The settings that the app and the web pages share. */
export const sharedSettings = {
  resolve: { alias: { '@': path('./src') } },
  plugins: [
    // All components are written with `setup`, those of Vant too.
    vue({ features: { optionsAPI: false } }),
    // Templates use Vant's components without an import. Each component loads with the screen that uses it.
    components({ dirs: [], dts: false, resolvers: [findVantComponent] }),
    icons,
    opening,
    trueColours,
  ],
  // Many customers have older phones; `older-phones.ts` adds what these lack of the language's functions.
  target: ['chrome87', 'safari14'],
}

/** Tells whether a script belongs to the first screen. Its styles must be there when the screen is drawn. */
const isOfFirstScreen = ({ isEntry, name }: Rolldown.OutputChunk) =>
  isEntry || ['start', 'home'].includes(name)

export default defineConfig({
  resolve: sharedSettings.resolve,
  plugins: [...sharedSettings.plugins, standInPlugin(), desktop, stylesInScripts(isOfFirstScreen)],
  optimizeDeps: { include: allVantFiles },
  build: {
    target: sharedSettings.target,
    // The files are on the phone, so nothing must be loaded in advance. Otherwise the first screen would have to list
    // the files of every screen.
    modulePreload: {
      polyfill: false,
      resolveDependencies: (_, files, { hostType }) => (hostType === 'js' ? [] : files),
    },
    rolldownOptions: {
      // Screens import all rules from one file. Each rule still loads only with the screens that use it.
      treeshake: { moduleSideEffects: [{ test: /src[\\/]core[\\/]rules/, sideEffects: false }] },
      output: {
        codeSplitting: {
          groups: [
            // All that the first screen needs, and nothing else. `main.ts` isn't in it, because it waits for some of
            // these files.
            { name: 'start', test: /src[\\/](start\.ts|App\.vue|home[\\/]LaunchView\.vue)$/, priority: 2 },
            // What the home loads next: the tools that float above it, and what lies below its first screen.
            { name: 'home', test: /src[\\/](home[\\/]HomeFoot|ui[\\/]FloatingEntries)\.vue$/, priority: 1 },
            // The clean-up at each start. It must not load the code that all screens share before the first goods are
            // shown.
            { name: 'files', test: /src[\\/]platform[\\/]files\.ts$/, priority: 1 },
            // Code that many screens share is in one file, not in one for each set of screens.
            { name: 'common', minShareCount: 25 },
          ],
        },
      },
    },
  },
  test: {
    environment: 'happy-dom',
    setupFiles: ['test/setup.ts'],
    pool: 'threads',
    // Newer versions of Node.js have their own `localStorage`, which would hide that of the simulated document.
    execArgv: process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : [],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    restoreMocks: true,
    unstubGlobals: true,
    unstubEnvs: true,
    projects: [
      { extends: true, test: { name: 'apart', include: testsThatReplaceModules } },
      {
        extends: true,
        // Capacitor refuses a plugin that is registered twice. So it starts anew with the app's modules, and is read as
        // in the build.
        resolve: { mainFields: ['module'] },
        test: {
          name: 'shared',
          include: ['src/**/*.test.ts', 'backend/**/*.test.ts'],
          exclude: testsThatReplaceModules,
          isolate: false,
          server: { deps: { inline: [/capacitor/] } },
        },
      },
    ],
  },
})
