import type { InjectionKey, Ref } from 'vue'

/** What a page tells those that float above it. */
export interface Page {
  /** The lower edge of its header, in pixels of the screen. */
  headerEnd: () => number
  /** The user goes down the page, or down a list on it. */
  goesDown: Readonly<Ref<boolean>>
}

export const pageKey: InjectionKey<Page> = Symbol('page')
