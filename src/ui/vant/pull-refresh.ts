import { cloneVNode, type SetupContext, type VNode } from 'vue'
import { PullRefresh as VantPullRefresh } from 'vant/es/pull-refresh/index.mjs'
import { isScrolled } from '../nearing'

interface Props {
  disabled: boolean
}
const { setup } = VantPullRefresh as unknown as {
  setup: (props: Props, context: SetupContext) => () => VNode
}

/** A popup, the letters beside a list, and what scrolls up and down by itself. */
const takesPulls = (element: Element) =>
  element.matches('.van-popup, .van-index-bar__sidebar') || isScrolled(element)

/** What the finger pulls is the page only where nothing else there takes it. */
export const PullRefresh = {
  ...VantPullRefresh,
  setup(props: Props, context: SetupContext) {
    let isOthers = false
    function onTouchstartCapturePassive({ target, currentTarget, touches }: TouchEvent) {
      const page = currentTarget as HTMLElement
      // Two fingers want to enlarge something, unless the first has begun to pull.
      if (touches.length > 1)
        return void (isOthers ||= !(page.firstElementChild as HTMLElement).style.transform)
      let element = target as Element
      while (element !== page && !takesPulls(element)) element = element.parentElement!
      isOthers = element !== page
    }
    // Vant asks it at each touch.
    const asked = new Proxy(props, {
      get: (_, name: keyof Props) => props[name] || (name === 'disabled' && isOthers),
    })
    const draw = setup(asked, context)
    return () => cloneVNode(draw(), { onTouchstartCapturePassive })
  },
}
