export {}
declare module 'vue' {
  interface GlobalComponents {
    /** Vant declares its other components for templates itself. */
    VanSignature: (typeof import('vant'))['Signature']
  }
}
