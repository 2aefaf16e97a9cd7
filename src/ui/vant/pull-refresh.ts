import { cloneVNode, type SetupContext, type VNode } from 'vue'
import { PullRefresh as VantPullRefresh } from 'vant/es/pull-refresh/index.mjs'
import { canScrollVertically } from '../nearing'

interface Props {
  disabled: boolean
}
const { setup } = VantPullRefresh as unknown as {
  setup: (props: Props, context: SetupContext) => () => VNode
}

/**
 * Tells whether an element uses the pull itself: a popup, the letters beside a list, or an element that
 * scrolls up and down.
 */
const hasOwnPull = (element: Element) =>
  element.matches('.van-popup, .van-index-bar__sidebar') || canScrollVertically(element)

/** Vant's pull-to-refresh. Pulling refreshes the page only if no other element under the finger uses the pull. */
export const PullRefresh = {
  ...VantPullRefresh,
  setup(props: Props, context: SetupContext) {
    let isPullElsewhere = false
    function onTouchstartCapturePassive({ target, currentTarget, touches }: TouchEvent) {
      const page = currentTarget as HTMLElement
      // A second finger enlarges something and doesn't pull the page, unless the first finger has already begun to pull
      // it.
      if (touches.length > 1)
        return void (isPullElsewhere ||= !(page.firstElementChild as HTMLElement).style.transform)
      let element = target as Element
      while (element !== page && !hasOwnPull(element)) element = element.parentElement!
      isPullElsewhere = element !== page
    }
    // Vant reads `disabled` at each touch, so the answer can depend on the element under the finger.
    const adjustedProps = new Proxy(props, {
      get: (_, name: keyof Props) => props[name] || (name === 'disabled' && isPullElsewhere),
    })
    const draw = setup(adjustedProps, context)
    return () => cloneVNode(draw(), { onTouchstartCapturePassive })
  },
}
