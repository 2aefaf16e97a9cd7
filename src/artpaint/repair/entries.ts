import type { Fault, WorkEntries } from '../work-form'
import { financePayRow, type RepairPayWay } from './payment'
import { repairAmounts, type Repair } from './repair'
import type { RepairRights } from './rights'
import type { ArtLine } from '@/core/trade/art-lines'

/** What the user has entered for a repair, and not sent yet. */
export interface RepairEntries {
  way?: RepairPayWay
  amount?: string
  work: Partial<Record<ArtLine, Partial<WorkEntries>>>
  /** What the user has to correct. The form scrolls to it. */
  fault?: Fault
}

/** Returns the chosen way to pay, and the amount as text. Without an entry of the user, the amount is the rest. */
export function chosenPayment(repair: Repair, entry: RepairRights['entry'], { way, amount }: RepairEntries) {
  const { rest } = repairAmounts(repair)
  const all = String(rest ?? '')
  if (entry === 'refund') return { way: financePayRow.way, amount: all }
  if (entry === 'rest') return { way, amount: all }
  return { way, amount: amount ?? (Number(rest) < 0 ? '' : all) }
}
