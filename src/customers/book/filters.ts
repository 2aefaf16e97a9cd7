import type { Value } from '@/ui/filter-row'
import { listPeriods, periodNamed } from '../periods'

/** Whom the lists show, by what he has bought. */
export interface Filters {
  /** Classes of goods; without any, all. */
  grades: Value[]
  /** How often he has bought. */
  count?: Value
  period?: Value
}

export const noFilters = (): Filters => ({ grades: [] })

export const grades: Value[] = [
  { id: '2', name: '高端' },
  { id: '1', name: '中端' },
  { id: '0', name: '低端' },
  { id: 'GQ', name: 'Harlund找平' },
]

const bands: Record<string, [least: string, most: string]> = {
  '1-3次': ['1', '3'],
  '4-10次': ['4', '10'],
  '11-15次': ['11', '15'],
  '15次以上': ['16', ''],
}
export const counts = Object.keys(bands).map(name => ({ name }))

export const periods = listPeriods.map(name => ({ name }))

export function filterFields({ grades: chosen, count, period }: Filters) {
  const { startTime, endTime } = periodNamed(period?.name)
  const [startBuyNumber, endBuyNumber] = bands[count?.name ?? ''] ?? ['', '']
  const goodsGrade = grades.filter(grade => chosen.includes(grade)).map(({ id }) => id)
  return { goodsGrade: goodsGrade.join(), startTime, endTime, startBuyNumber, endBuyNumber }
}
