import type { Fault, WorkEntries } from '../work-form'
import { toFinance, type RepairWay } from './payment'
import { amountsOf, type Repair } from './repair'
import type { RepairRights } from './rights'
import type { ArtLine } from '@/core/trade/art-lines'

/** What the user has entered under a repair, until it is sent. */
export interface RepairEntries {
  way?: RepairWay
  amount?: string
  work: Partial<Record<ArtLine, Partial<WorkEntries>>>
  /** What he has to fill in: it comes into sight. */
  fault?: Fault
}

/** How much is paid, as text, and how. */
export function paymentOf(repair: Repair, entry: RepairRights['entry'], { way, amount }: RepairEntries) {
  const { rest } = amountsOf(repair)
  const all = String(rest ?? '')
  if (entry === 'refund') return { way: toFinance.way, amount: all }
  if (entry === 'rest') return { way, amount: all }
  return { way, amount: amount ?? (Number(rest) < 0 ? '' : all) }
}
