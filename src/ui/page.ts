import type { InjectionKey, Ref } from 'vue'

/** What `PageFrame.vue` offers to the components on the page. */
export interface PageContext {
  /** Returns the lower edge of the page's header, in pixels from the top of the screen. */
  headerEnd: () => number
  /** Whether the user has last scrolled down and not up, on the page or in a list on it. */
  goesDown: Readonly<Ref<boolean>>
  /** Scrolls a field into sight above the app's keypad. Call it without a field when the keypad closes. */
  showAboveKeypad: (typed?: HTMLElement) => unknown
}

export const pageKey: InjectionKey<PageContext> = Symbol('page')
