import { ActionSheet as VantActionSheet } from 'vant/es/action-sheet/index.mjs'

const overlayProps = { type: Object, default: () => ({ 'aria-label': '关闭' }) }

/** The page beneath, which a tap there goes back to, has a name. */
export const ActionSheet = {
  ...VantActionSheet,
  props: { ...VantActionSheet.props, overlayProps },
}
