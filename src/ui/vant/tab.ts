import { cloneVNode, getCurrentInstance, type SetupContext, type VNode } from 'vue'
import { Tab as VantTab } from 'vant/es/tab/index.mjs'

const { setup } = VantTab as unknown as { setup: (props: never, context: SetupContext) => unknown }

/**
 * Vant's tab. Most tabs have no panel of their own: they choose what a shared list shows. Such a tab must not name a
 * panel to screen readers.
 */
export const Tab = {
  ...VantTab,
  setup(props: never, context: SetupContext) {
    const draw = setup(props, context)
    const tab = getCurrentInstance()!.proxy as unknown as { renderTitle: (tap: unknown) => VNode }
    const { renderTitle } = tab
    if (!context.slots.default) tab.renderTitle = tap => cloneVNode(renderTitle(tap), { controls: undefined })
    return draw
  },
}
