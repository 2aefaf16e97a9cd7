import type { VNode } from 'vue'
import { Search as VantSearch } from 'vant/es/search/index.mjs'
import { redrawn } from './redrawn'

/** Beside it stand the app's own buttons: what holds them is none. */
export const Search = redrawn(VantSearch, (drawn, { attrs, slots }) => {
  const beside = (drawn.children as (VNode | undefined)[]).at(-1)
  if (slots.action && beside) Object.assign(beside.props!, { role: undefined, tabindex: undefined })
  return attrs
})
