/*
 * Holds the choices for filtering customers by their purchases, and turns the chosen ones into
 * flat fields. Without a choice, the grades and both bounds of the count become empty texts.
 */
import type { FilterValue } from '@/ui/filter-row'
import { filterPeriods, findPeriod } from '../periods'

/** Filters customers by what they have bought. */
export interface PurchaseFilters {
  /** Classes of goods. An empty list means all goods. */
  grades: FilterValue[]
  /** The number of purchases. */
  count?: FilterValue
  period?: FilterValue
}

export const noFilters = (): PurchaseFilters => ({ grades: [] })

export const gradeFilters: FilterValue[] = [
  { id: '2', name: '高端' },
  { id: '1', name: '中端' },
  { id: '0', name: '低端' },
  { id: 'GQ', name: 'Harlund找平' },
]

/**
 * Both bounds belong to the band. The last band has no upper one.
 */
const bands: Record<string, [least: string, most: string]> = {
  '1-3次': ['1', '3'],
  '4-10次': ['4', '10'],
  '11-15次': ['11', '15'],
  '15次以上': ['16', ''],
}
export const orderCountFilters = Object.keys(bands).map(name => ({ name }))

export const periodFilters = filterPeriods.map(name => ({ name }))

export function purchaseFilterFields({ grades: chosen, count, period }: PurchaseFilters) {
  const { startTime, endTime } = findPeriod(period?.name)
  const [startBuyNumber, endBuyNumber] = bands[count?.name ?? ''] ?? ['', '']
  // Compares by identity, so `grades` must hold the objects of `gradeFilters`. Their order counts:
  // 低端 chosen before 高端 still gives `2,0`.
  const goodsGrade = gradeFilters.filter(grade => chosen.includes(grade)).map(({ id }) => id)
  return { goodsGrade: goodsGrade.join(), startTime, endTime, startBuyNumber, endBuyNumber }
}
