import { cloneVNode, getCurrentInstance, type SetupContext, type VNode } from 'vue'
import { Tab as VantTab } from 'vant/es/tab/index.mjs'

const { setup } = VantTab as unknown as { setup: (props: never, context: SetupContext) => unknown }

/** Most tabs choose what one list beneath them shows. Such a tab names no panel of its own: there is none. */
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
