import type { PopupProps } from 'vant'
import type { VNode } from 'vue'
import { Popup as VantPopup } from 'vant/es/popup/index.mjs'
import { extendVant } from './redrawn'

/** What Vant draws for a popup: the dimmed page beneath, and the sheet, which has the close button at its end. */
interface Parts {
  children: [VNode | undefined, { children: { default: () => { children: [unknown, VNode?] } | undefined } }]
}

/**
 * Vant's popup. Names the close button "关闭" for screen readers. A popup without this button closes with a tap on the
 * dimmed page, so there the dimmed page gets the name.
 */
export const Popup = extendVant(VantPopup, (drawn, _, { closeable }: Partial<PopupProps>) => {
  const [beneath, sheet] = (drawn as unknown as Parts).children
  if (beneath?.props!.role)
    Object.assign(
      beneath.props!,
      closeable ? { role: undefined, tabindex: undefined } : { 'aria-label': '关闭' },
    )
  const { default: draw } = sheet.children
  sheet.children.default = () => {
    const shown = draw()
    const cross = shown?.children[1]
    if (cross) cross.props!['aria-label'] = '关闭'
    return shown
  }
  return {}
})
