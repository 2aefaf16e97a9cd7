/** Each component's own file: the one that names all of them would bring all that any screen uses to the first one. */
declare module 'vant/es/*/index.mjs' {
  export * from 'vant'
}
