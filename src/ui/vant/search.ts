import type { VNode } from 'vue'
import { Search as VantSearch } from 'vant/es/search/index.mjs'
import { extendVant } from './redrawn'

/**
 * Vant's search field. The app puts its own buttons beside the field, so the part around them must not be a
 * button, too.
 */
export const Search = extendVant(VantSearch, (drawn, { attrs, slots }) => {
  const beside = (drawn.children as (VNode | undefined)[]).at(-1)
  if (slots.action && beside) Object.assign(beside.props!, { role: undefined, tabindex: undefined })
  return attrs
})
