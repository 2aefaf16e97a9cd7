import { ActionSheet as VantActionSheet } from 'vant/es/action-sheet/index.mjs'

const overlayProps = { type: Object, default: () => ({ 'aria-label': '关闭' }) }

/**
 * Vant's action sheet. A screen reader calls the dimmed page beside the sheet "关闭", because a tap there
 * closes the sheet.
 */
export const ActionSheet = {
  ...VantActionSheet,
  props: { ...VantActionSheet.props, overlayProps },
}
