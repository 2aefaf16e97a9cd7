import type { View } from '@/platform/views'

// The animation of goods that the user adds to the material list: a dot flies to the cart button of the same view.

const cartButtons = new WeakMap<View, HTMLElement>()

/** Sets the element of a view to which added goods fly. */
export const setFlightTarget = (view: View, button: HTMLElement) => void cartButtons.set(view, button)

/** Users who prefer reduced motion don't see this animation. */
export function flyToCart(view: View, from: HTMLElement) {
  const button = cartButtons.get(view)
  if (!button?.animate || matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const start = from.getBoundingClientRect()
  const end = button.getBoundingClientRect()
  const dot = document.body.appendChild(document.createElement('i'))
  dot.className = 'flying-goods'
  const at = ({ left, top, width, height }: DOMRect, lift = 0) =>
    `translate(${left + width / 2}px, ${top + height / 2 - lift}px)`
  const middle = new DOMRect((start.left + end.left) / 2, Math.min(start.top, end.top), 0, 0)
  const flight = dot.animate(
    [{ transform: at(start) }, { transform: at(middle, 60) }, { transform: at(end), opacity: 0.5 }],
    { duration: 450, easing: 'ease-in' },
  )
  flight.onfinish = () => dot.remove()
}
