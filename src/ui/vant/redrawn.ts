import { cloneVNode, type SetupContext, type VNode } from 'vue'

// Vant's components lack some labels for screen readers. This folder adds the labels. The build uses the components of
// this folder in every template, in place of Vant's own.

type Setup<Props> = (props: Props, context: SetupContext) => () => VNode

/**
 * Returns a copy of a Vant component. `complete` can change what the component draws, and returns the
 * attributes of its outermost element.
 */
export const extendVant = <Props extends object, Component extends object>(
  component: Component,
  complete: (drawn: VNode, context: SetupContext, props: Partial<Props>) => SetupContext['attrs'],
): Component => ({
  ...component,
  inheritAttrs: false,
  setup(props: Props, context: SetupContext) {
    const draw = (component as Component & { setup: Setup<Props> }).setup(props, context)
    return () => {
      const drawn = draw()
      return cloneVNode(drawn, complete(drawn, context, props))
    }
  },
})
