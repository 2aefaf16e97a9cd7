import type { VNode } from 'vue'
import { Search as VantSearch } from 'vant/es/search/index.mjs'
import { extendVant } from './redrawn'

/**
 * Vant's search field. Vant makes one button of everything beside the field. This is wrong here, because the app puts
 * its own buttons there.
 */
export const Search = extendVant(VantSearch, (drawn, { attrs, slots }) => {
  const beside = (drawn.children as (VNode | undefined)[]).at(-1)
  if (slots.action && beside) Object.assign(beside.props!, { role: undefined, tabindex: undefined })
  return attrs
})
