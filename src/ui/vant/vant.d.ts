/**
 * The types of Vant's single components. Each is imported from its own file: an import from `vant` would load
 * the components of all screens with the first one.
 */
declare module 'vant/es/*/index.mjs' {
  export * from 'vant'
}
