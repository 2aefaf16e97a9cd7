import type { ArtLine } from '@/core/trade/art-lines'
import { dateOnly, today } from '@/core/texts/dates'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { currentDispatches, isAmong, stageOf, workersNow } from '../dispatch'
import type { ArtPaintOrder, OrderRole } from '../order'
import { plannedDays, workModes, type LineWork, type WorkMode } from '../work-form'
import type { Rights } from './actions'
import { roleOf, type OrderDraft } from './draft'

/** The blocks of the form: what the order suggests for each line, and over it what the user has entered. */
export function workBlocks(draft: OrderDraft, { mode, lines }: NonNullable<Rights['work']>) {
  const { order, work } = draft
  const role = roleOf(draft)
  return lines.map((line): LineWork => {
    const workers = workersNow(order, line, role)
    const days = suggestedDays(order, line, mode, role)
    return { line, workers, ...days, result: '', remark: '', pictures: [], ...work[line] }
  })
}

function suggestedDays(order: ArtPaintOrder, line: ArtLine, mode: WorkMode, { isCentre }: OrderRole) {
  if (workModes[mode].isPlan)
    return plannedDays(mode === 'dispatchInspection' ? order.baseInspectTime : order.constructTime)
  // What was planned has probably happened then, unless it is still to come.
  const past = (day: string | undefined) => (day && day <= today() ? day : today())
  const planned = currentDispatches(order, line, stageOf(order)).find(record => !isCentre || isAmong(record))
  if (mode !== 'reportInspection')
    return { start: past(dateOnly(planned?.constructTime)), end: past(dateOnly(planned?.finish)) }
  return { start: past(isCentre ? dateOnly(planned?.baseInspectTime) : order.baseInspectTime), end: '' }
}

/** What the user does on the walls now. Lines that the app doesn't know have no form: he reads why nothing happens. */
export function workOf({ work }: Rights) {
  if (work) return work
  toast('当前版本没有可处理的产品线，请更新App后重试！')
  throw new Ended()
}

/** Leads the user to what he has to fill in or to check; the action ends. */
export function seek(draft: OrderDraft, sought: NonNullable<OrderDraft['sought']>): never {
  draft.sought = sought
  if (typeof sought !== 'string') toast(sought.text)
  throw new Ended()
}
