import type { PopupProps } from 'vant'
import type { VNode } from 'vue'
import { Popup as VantPopup } from 'vant/es/popup/index.mjs'
import { extendVant } from './redrawn'

/** What Vant draws for a popup: the dimmed page beneath, and the sheet, which has the close button at its end. */
interface Parts {
  children: [VNode | undefined, { children: { default: () => { children: [unknown, VNode?] } | undefined } }]
}

/**
 * Vant's popup. A screen reader calls the close button "关闭" or, if there is none, the dimmed page, where a
 * tap closes the popup.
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
