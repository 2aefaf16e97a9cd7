import { viewName } from '@/platform/view-name'
import { closeView, findView, stack, type View } from '@/platform/views'

/**
 * Something has ended: the screens that led to it close, and others with these ids, which may show it as it was. It asks
 * nobody. What the user has entered on another of them stays.
 */
export function closeFinished(view: Pick<View, 'opener'>, ids: string[]) {
  const way = new Set<View>()
  for (let one = findView(view.opener); one && !way.has(one); one = findView(one.opener)) way.add(one)
  const isFinished = (one: View) => ids.includes(viewName(one.id)) && (way.has(one) || !one.keeper)
  stack.filter(isFinished).forEach(closeView)
}
