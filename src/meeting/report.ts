import { sum } from '@/core/texts/format'
import type { Sheet } from './sheet'

// The daily report shows the sheet's figures about the work with designers.

interface ReportFigures {
  title?: string
  unit: string
  /** The codes of the rows with the targets of the month. The targets are added up. */
  targets: string[]
  /** The code of the row that tells what was achieved today and in this month. */
  results: string
}

const ofRow = (code: string, unit: string, title?: string): ReportFigures => ({
  title,
  unit,
  targets: [code],
  results: code,
})

const stages: { title: string; parts: ReportFigures[] }[] = [
  {
    title: '设计师成交',
    parts: [
      ofRow('MSXL003', '个客户', '一、首次成交：'),
      { title: '一、成交：', unit: '个客户', targets: ['MSXL003', 'MSXL033'], results: 'SJSKHCJRS35' },
    ],
  },
  { title: '签约前拜访', parts: [ofRow('MSLB014', '个')] },
  { title: '签约后拜访', parts: [ofRow('MSHLB16', '个')] },
]

/**
 * Returns the figures about the work with designers. If the server hasn't sent a row, its figures are "-" and not 0.
 */
export const workWithDesignersReport = (sheet: Sheet) =>
  stages.map(stage => ({
    ...stage,
    parts: stage.parts.map(({ title, unit, targets, results }) => {
      const known = targets.flatMap(code => sheet[code]!.first ?? [])
      const { second, running } = sheet[results]!
      return {
        title,
        unit,
        figures: {
          '1.本月目标：': known.length ? String(sum(known)) : '-',
          '2.今日达成：': second ?? '-',
          '3.累计本月达成：': second === undefined ? '-' : running || '0',
        },
      }
    }),
  }))
