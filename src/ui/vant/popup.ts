import type { PopupProps } from 'vant'
import type { VNode } from 'vue'
import { Popup as VantPopup } from 'vant/es/popup/index.mjs'
import { redrawn } from './redrawn'

/** The page beneath, which a tap there goes back to, and the sheet itself with the cross at its end. */
interface Parts {
  children: [VNode | undefined, { children: { default: () => { children: [unknown, VNode?] } | undefined } }]
}

/** What closes it has a name: its cross or, where there is none, the page beneath. */
export const Popup = redrawn(VantPopup, (drawn, _, { closeable }: Partial<PopupProps>) => {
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
