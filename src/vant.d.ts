export {}
declare module 'vue' {
  interface GlobalComponents {
    /** Vant names its other components for templates itself. */
    VanSignature: (typeof import('vant'))['Signature']
  }
}
