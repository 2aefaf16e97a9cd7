import type { InjectionKey, Ref } from 'vue'

/** What a page does for those that stand on it or float above it. */
export interface Page {
  /** The lower edge of its header, in pixels of the screen. */
  headerEnd: () => number
  /** The user goes down the page, or down a list on it. */
  goesDown: Readonly<Ref<boolean>>
  /** Keeps in sight what is typed on the app's keypad, until it is called without an element. */
  showAboveKeypad: (typed?: HTMLElement) => unknown
}

export const pageKey: InjectionKey<Page> = Symbol('page')
