// Finds what the browsers of the oldest phones don't know: functions that the code calls, and features in the built
// style sheets. Functions of JavaScript itself matter only on the web pages, because the app brings them all along.
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { install, root } from './install.js'

install()
process.chdir(root)
const require = createRequire(import.meta.url)
const { api, css, javascript } = require('@mdn/browser-compat-data')
const postcss = require('postcss')
const ts = require('typescript')
const { build, resolveConfig } = await import('vite')

const { target } = (await resolveConfig({}, 'build')).build
const [chromium, ios] = target.map(browser => Number(browser.replace(/\D/g, '')))

/** Tells whether a browser of this version knows a feature by its standard name. */
const knows = (browser, version, feature) =>
  [feature.__compat.support[browser]]
    .flat()
    .some(
      ({ version_added: since, prefix, alternative_name: otherName, flags }) =>
        !prefix && !otherName && !flags && parseFloat(String(since).replace('≤', '')) <= version,
    )
const isTooNew = feature =>
  feature?.__compat && !(knows('chrome_android', chromium, feature) && knows('safari_ios', ios, feature))

const findings = new Set()

// Functions

/** Reads the app as the type check does, with its components. */
function readApp() {
  const ofTypeCheck = createRequire(require.resolve('vue-tsc'))
  const { proxyCreateProgram } = ofTypeCheck('@volar/typescript')
  const { createParsedCommandLine, createVueLanguagePlugin } = ofTypeCheck('@vue/language-core')
  const { options, vueOptions } = createParsedCommandLine(ts, ts.sys, `${root}tsconfig.json`)
  const createProgram = proxyCreateProgram(ts, ts.createProgram, () => [
    createVueLanguagePlugin(ts, options, vueOptions),
  ])
  const rootNames = ts.sys.readDirectory(`${root}src`, ['.ts', '.vue'], ['**/*.test.ts'])
  return createProgram({ rootNames, options, host: ts.createCompilerHost(options) })
}

/**
 * Tells whether the oldest phones lack a function of the browser. The declaration tells to which class the function
 * belongs.
 */
function isMissing(name, { parent }) {
  const isStatic = ts.isTypeLiteralNode(parent)
  const owner = (isStatic ? parent.parent : parent).name?.text
  if (!owner) return isTooNew(api[name] ?? api.Window[name])
  if (api[owner]) return isTooNew(api[owner][isStatic ? `${name}_static` : name])
  // Functions that several classes share are declared apart from these classes.
  const shared = Object.values(api).flatMap(other => other[name] ?? [])
  return shared.length > 0 && shared.every(isTooNew)
}

function checkFunctions(checker, file, node = file) {
  ts.forEachChild(node, child => checkFunctions(checker, file, child))
  if (!(ts.isCallExpression(node) || ts.isNewExpression(node)) || node.questionDotToken) return
  const called = node.expression.name ?? node.expression
  const declaration = checker.getSymbolAtLocation(called)?.declarations?.[0]
  if (!declaration?.getSourceFile().fileName.includes('lib.dom')) return
  const isAskedFor = file.text.includes(`'${called.text}' in `)
  if (!isAskedFor && isMissing(called.text, declaration))
    findings.add(`${file.fileName.replace(root, '')}: ${node.expression.getText(file)}()`)
}

const program = readApp()
for (const file of program.getSourceFiles())
  if (file.fileName.startsWith(`${root}src/`)) checkFunctions(program.getTypeChecker(), file)

// Style sheets

/** Without these properties and selectors a screen works, only slower or less pretty. */
const dispensable =
  /^(-\w.*|contain-intrinsic-.*|content-visibility|cursor|mix-blend-mode|overscroll-behavior|resize|scroll-margin.*|scroll-snap-stop|scrollbar-width|selection)$/

const types = { ...css.types, ...css.types.color, ...css.types.length }
for (const unit of ['dvh', 'dvw', 'lvh', 'lvw', 'svh', 'svw'])
  types[unit] = types.viewport_percentage_units_dynamic

const wordsIn = (text, pattern) => (text.match(pattern) ?? []).filter(word => !dispensable.test(word))

/** Returns the features that a browser must know to follow a rule, a declaration or an at-rule. */
function featuresOf({ type, name, selector, prop, value }) {
  if (type === 'atrule') return [css['at-rules'][name]]
  if (type === 'rule') return wordsIn(selector, /(?<=:)[a-z-]+/g).map(pseudo => css.selectors[pseudo])
  if (type !== 'decl' || dispensable.test(prop)) return []
  const text = value.replace(/url\(.*?\)|".*?"|--[\w-]+/g, '')
  return [
    css.properties[prop],
    ...wordsIn(text, /[a-z-]+/g).map(keyword => css.properties[prop]?.[keyword]),
    ...wordsIn(text, /(?<=\d)[a-z]+|[a-z-]+(?=\()/g).map(unitOrFunction => types[unitOrFunction]),
  ]
}

/**
 * Tells whether another declaration of the same property comes before this one. A browser that doesn't know the later
 * declaration follows the earlier one.
 */
const hasFallback = ({ type, prop, parent }, index) =>
  type === 'decl' &&
  !prop.startsWith('--') &&
  parent.nodes.slice(0, index).some(other => other.prop?.replace(/^-\w+-/, '') === prop)

function checkStyles(sheet, styles) {
  for (const [index, style] of styles.entries()) {
    if (style.name === 'supports') continue
    if (featuresOf(style).some(isTooNew) && !hasFallback(style, index)) {
      const { name, params, selector = `@${name} ${params}`, prop, parent } = style
      findings.add(`${sheet}: ${prop ? `${parent.selector} { ${style} }` : selector}`)
    }
    checkStyles(sheet, style.nodes ?? [])
  }
}

// Functions of JavaScript itself

const {
  Array: list,
  Map: map,
  Object: object,
  Promise: promise,
  Set: set,
  String: text,
} = javascript.builtins
const classes = [list, map, object, promise, set, text]

/** Tells whether the oldest phones know no function of this name. */
function isNewName(name) {
  const found = classes.flatMap(owner => owner[name] ?? owner[`${name}_static`] ?? [])
  return found.length > 0 && found.every(isTooNew)
}

const added = readFileSync('src/web/older-phones.ts', 'utf8')

/** Checks the part of each module that is in the built web pages. */
function checkLanguage(modules) {
  for (const [file, { code }] of Object.entries(modules)) {
    if (!code || !file.startsWith(`${root}src/`)) continue
    for (const [, name] of code.matchAll(/\.(\w+)\(/g))
      if (isNewName(name) && !added.includes(`'${name}'`))
        findings.add(`${file.replace(root, '').replace(/\?.*/, '')}: ${name}(), on a web page`)
  }
}

const [app, pages] = await Promise.all(
  ['vite.config.ts', 'vite.pages.config.ts'].map(configFile =>
    build({ configFile, logLevel: 'error', build: { write: false } }),
  ),
)
for (const { modules = {} } of pages.output) checkLanguage(modules)
for (const { fileName, source, code = '' } of [...app.output, ...pages.output]) {
  if (fileName.endsWith('.css')) checkStyles(fileName, postcss.parse(source).nodes)
  if (/\(\?<[=!]/.test(code)) findings.add(`${fileName}: a regular expression that looks behind`)
}

if (findings.size) {
  console.log(`Phones with iOS ${ios} or Chromium ${chromium} don't know:

  ${[...findings].join('\n  ')}

Use something older. Or ask for a function first, as in \`'share' in navigator\`, and put a plain declaration before the
newer one, or the newer one into \`@supports\`.`)
  process.exitCode = 1
}
