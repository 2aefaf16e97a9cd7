import { cloneVNode, type SetupContext, type VNode } from 'vue'

// Vant's components leave out some of what is read to those who don't see the screen. The files in this folder stand in
// their place in every template.

type Setup<Props> = (props: Props, context: SetupContext) => () => VNode

/** Vant's component: `complete` may add to what it draws, and gives the attributes of its outermost element. */
export const redrawn = <Props extends object, Component extends object>(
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
