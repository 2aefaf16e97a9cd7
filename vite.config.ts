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
 * A component of Vant, from its own folder: the file that names all of them would bring all that any screen uses to the
 * first one. Some stand in `src/ui/vant` as the app needs them.
 */
function vant(component: string) {
  if (!component.startsWith('Van')) return undefined
  const name = component.slice(3)
  const folder = name.replace(/(?<=.)[A-Z]/g, '-$&').toLowerCase()
  const [from, style] = vantFiles(folder)
  const isOurs = existsSync(path(`./src/ui/vant/${folder}.ts`))
  return { name, from: isOurs ? `@/ui/vant/${folder}` : from, sideEffects: testing ? undefined : style }
}
const vantFiles = (folder: string) =>
  [`vant/es/${folder}/index.mjs`, `vant/es/${folder}/style/index.mjs`] as const

// Named ahead for the development server: found only when a screen opens, each would reload the whole page.
const allOfVant = readdirSync(path('node_modules/vant/es'))
  .flatMap(vantFiles)
  .filter(file => existsSync(path(`node_modules/${file}`)))

/** On a computer the development server shows the app in a page with all that helps to try it. */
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
            // After the viewport's tag: before it phones are 980 pixels wide.
            injectTo: 'head',
          },
        ]
      : [],
}

const filesIn = (folder: string) =>
  readdirSync(path(folder), { recursive: true }).map(file => `${folder}/${file}`.replaceAll('\\', '/'))

/** Tells whether the app or one of Vant's components names an icon. Of arrows some put the name together. */
function findIcons() {
  const sources = ['src', 'node_modules/vant/es']
    .flatMap(filesIn)
    .filter(file => /\.(vue|ts|mjs)$/.test(file))
  const texts = new Set(sources.flatMap(file => read(file).match(/(?<=["'`])[a-z][a-z-]*(?=["'`])/g) ?? []))
  return (name: string) => name.startsWith('arrow') || texts.has(name)
}

/** Takes the icons' font out of Vant's styles, as the first screen need not wait for it, and all icons that nobody names. */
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
 * Puts styles into the scripts that need them, as they come in development: those of all that loads later, as the first
 * screen would have to know which files each screen needs. `stay` names the scripts whose styles remain files.
 */
export const stylesInScripts = (stay: (script: Rolldown.OutputChunk) => boolean): Plugin => ({
  name: 'styles-in-scripts',
  // Whoever only looks at a build finds the files.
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
          // What lies beside the style sheet lies beside the script.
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

/** What the web pages for people outside the app show until their code is there, and when it doesn't arrive. */
const opening: Plugin = {
  name: 'opening',
  transformIndexHtml: {
    order: 'pre',
    handler: html => html.replace('<div id="page">', place => place + read('src/web/opening.html')),
  },
}

/** Keeps phones and browsers with a dark mode of their own from turning colours round: users order paint by what they see. */
const trueColours: Plugin = {
  name: 'true-colours',
  // `light` alone doesn't keep Chromium from it.
  transformIndexHtml: () => [{ tag: 'meta', attrs: { name: 'color-scheme', content: 'only light' } }],
}

/** The tests that put something in place of a module: the next file in their thread would meet it, too. */
const replacingModules = ['src', 'backend']
  .flatMap(filesIn)
  .filter(file => file.endsWith('.test.ts') && /\bvi\.(mock|doMock|resetModules)\b/.test(read(file)))

/** What the app's build and that of the web pages have in common. */
export const shared = {
  resolve: { alias: { '@': path('./src') } },
  plugins: [
    // All components are written with `setup`, those of Vant too.
    vue({ features: { optionsAPI: false } }),
    // Vant's components are known in every template and arrive with the screen that uses them.
    components({ dirs: [], dts: false, resolvers: [vant] }),
    icons,
    opening,
    trueColours,
  ],
  // Many customers have older phones; `older-phones.ts` adds what these lack of the language's functions.
  target: ['chrome87', 'safari14'],
}

/** The first screen is drawn once, with its styles. */
const isOfFirstScreen = ({ isEntry, name }: Rolldown.OutputChunk) =>
  isEntry || ['start', 'home'].includes(name)

export default defineConfig({
  resolve: shared.resolve,
  plugins: [...shared.plugins, standInPlugin(), desktop, stylesInScripts(isOfFirstScreen)],
  optimizeDeps: { include: allOfVant },
  build: {
    target: shared.target,
    // The files lie on the phone: the first screen need not carry a list of what each screen consists of.
    modulePreload: {
      polyfill: false,
      resolveDependencies: (_, files, { hostType }) => (hostType === 'js' ? [] : files),
    },
    rolldownOptions: {
      // Screens import all rules from one file; each rule still arrives with the screens that ask for it.
      treeshake: { moduleSideEffects: [{ test: /src[\\/]core[\\/]rules/, sideEffects: false }] },
      output: {
        codeSplitting: {
          groups: [
            // All that the first screen needs, and nothing else. `main.ts` waits for some of it, so it stays outside.
            { name: 'start', test: /src[\\/](start\.ts|App\.vue|home[\\/]LaunchView\.vue)$/, priority: 2 },
            // What the home loads next: the tools that float above it, and what lies below its first screen.
            { name: 'home', test: /src[\\/](home[\\/]HomeFoot|ui[\\/]FloatingEntries)\.vue$/, priority: 1 },
            // What clears up at each start: it must not bring all that screens share before the first goods are there.
            { name: 'files', test: /src[\\/]platform[\\/]files\.ts$/, priority: 1 },
            // What many screens share is one file, in place of one for each set of screens.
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
    // Newer versions of Node.js have a `localStorage` of their own, which would hide that of the simulated document.
    execArgv: process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : [],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    restoreMocks: true,
    unstubGlobals: true,
    unstubEnvs: true,
    projects: [
      { extends: true, test: { name: 'apart', include: replacingModules } },
      {
        extends: true,
        // Capacitor takes no plugin twice: it starts anew with the app's modules, read as the build reads it.
        resolve: { mainFields: ['module'] },
        test: {
          name: 'shared',
          include: ['src/**/*.test.ts', 'backend/**/*.test.ts'],
          exclude: replacingModules,
          isolate: false,
          server: { deps: { inline: [/capacitor/] } },
        },
      },
    ],
  },
})
