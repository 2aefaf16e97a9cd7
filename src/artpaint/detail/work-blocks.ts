import type { ArtLine } from '@/core/trade/art-lines'
import { dateOnly, today } from '@/core/texts/dates'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { currentDispatches, isUserNamedIn, currentStage, assignedWorkers } from '../dispatch'
import type { ArtPaintOrder, OrderRole } from '../order'
import { workDaysWithSuggestedStart, workModes, type LineWork, type WorkMode } from '../work-form'
import type { OrderRights } from './actions'
import { userRole, type ArtOrderDraft } from './draft'

/** Returns one part of the work form for each product line. The user's entries replace what the order suggests. */
export function workBlocks(draft: ArtOrderDraft, { mode, lines }: NonNullable<OrderRights['work']>) {
  const { order, work } = draft
  const role = userRole(draft)
  return lines.map((line): LineWork => {
    const workers = assignedWorkers(order, line, role)
    const days = suggestedDays(order, line, mode, role)
    return { line, workers, ...days, result: '', remark: '', pictures: [], ...work[line] }
  })
}

function suggestedDays(order: ArtPaintOrder, line: ArtLine, mode: WorkMode, { isCentre }: OrderRole) {
  if (workModes[mode].isPlan)
    return workDaysWithSuggestedStart(
      mode === 'dispatchInspection' ? order.baseInspectTime : order.constructTime,
    )
  // A planned day in the past is probably the real one. Otherwise the form suggests today.
  const todayOrEarlier = (day: string | undefined) => (day && day <= today() ? day : today())
  const planned = currentDispatches(order, line, currentStage(order)).find(
    record => !isCentre || isUserNamedIn(record),
  )
  if (mode !== 'reportInspection')
    return {
      start: todayOrEarlier(dateOnly(planned?.constructTime)),
      end: todayOrEarlier(dateOnly(planned?.finish)),
    }
  return {
    start: todayOrEarlier(isCentre ? dateOnly(planned?.baseInspectTime) : order.baseInspectTime),
    end: '',
  }
}

/**
 * Returns which work the user can enter. If the app doesn't know the order's product lines, shows a message
 * and ends the action.
 */
export function mustHaveWorkForm({ work }: OrderRights) {
  if (work) return work
  toast('当前版本没有可处理的产品线，请更新App后重试！')
  throw new ActionEnded()
}

/** Scrolls to what the user must fill in or check, and ends the action. */
export function endActionAndScrollTo(
  draft: ArtOrderDraft,
  sought: NonNullable<ArtOrderDraft['sought']>,
): never {
  draft.sought = sought
  if (typeof sought !== 'string') toast(sought.text)
  throw new ActionEnded()
}
