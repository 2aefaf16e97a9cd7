import { viewIdWithoutNumber } from '@/platform/view-name'
import { closeView, findView, viewStack, type View } from '@/platform/views'

/**
 * Closes the screens with these `ids` when what they show has ended, such as an order. A screen with unsaved entries
 * stays open, unless it led to `view`.
 */
export function closeScreensOfFinishedTask(view: Pick<View, 'opener'>, ids: string[]) {
  const openers = new Set<View>()
  for (let one = findView(view.opener); one && !openers.has(one); one = findView(one.opener)) openers.add(one)
  const isFinished = (one: View) =>
    ids.includes(viewIdWithoutNumber(one.id)) && (openers.has(one) || !one.unsavedForm)
  viewStack.filter(isFinished).forEach(closeView)
}
