/*
 * Checks how the daily report adds up targets and marks figures that the server hasn't sent.
 */
import { expect, test } from 'vitest'
import { workWithDesignersReport } from './report'
import { sheetFromRows, type SheetRow } from './sheet'

/**
 * Gives one string per part: target, today, month so far.
 */
const report = (rows: SheetRow[]) =>
  workWithDesignersReport(sheetFromRows(rows)).flatMap(({ parts }) =>
    parts.map(({ figures }) => Object.values(figures).join(' ')),
  )

test('all deals with designers have the targets of first and repeated ones; what is not known is no 0', () => {
  const first = { scType: 'MSXL003', onMonthConclude: 12, onDayConclude: '1', cumulative: 4 }
  const repeated = { scType: 'MSXL033', onMonthConclude: '5', onDayConclude: 2, cumulative: 6 }
  const all = { scType: 'SJSKHCJRS35', onDayConclude: 3 }
  const visits = { scType: 'MSHLB16', onMonthConclude: 20, onDayConclude: 7, cumulative: 8 }
  // The second part adds the targets 12 and "5" to 17, but takes its results from `all`, whose
  // missing total reads 0.
  expect(report([first, repeated, all, visits])).toEqual(['12 1 4', '17 3 0', '- - -', '20 7 8'])
  expect(report([first])).toEqual(['12 1 4', '12 - -', '- - -', '- - -'])
})
