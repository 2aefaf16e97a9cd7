import { tidyRemark } from '@/core/texts/format'
import { meetingRows, type MeetingFigureRow, type MeetingRow } from './rows'

/** A row of a meeting sheet, as the server sends and expects it. */
export interface SheetRow {
  scType?: string
  onMonthConclude?: string | number
  onDayConclude?: string | number
  /** A total that the server calculates. The app never sends it. */
  cumulative?: string | number
  tomorrowSchedule?: string
}

/** A field is missing if its content is unknown. */
export interface RowEntry {
  first?: string
  second?: string
  running?: string
  text?: string
  items?: string[]
}

/** The content of a sheet, by the codes of its rows. Every row has an entry. */
export type Sheet = Record<string, RowEntry>

const sheetOf = (entryOf: (row: MeetingRow) => RowEntry): Sheet =>
  Object.fromEntries(meetingRows.map(row => [row.code, entryOf(row)]))

/** The entry of a missing row is empty. */
export function sheetFromRows(sent: SheetRow[] = []) {
  const byCode = new Map(sent.map(row => [row.scType, row]))
  return sheetOf(row => {
    const found = byCode.get(row.code)
    if (!found) return {}
    const { onMonthConclude, onDayConclude, cumulative, tomorrowSchedule } = found
    if (row.kind === 'text') return { text: tomorrowSchedule }
    if (row.kind === 'list') return { items: tomorrowSchedule ? tomorrowSchedule.split('&') : [] }
    return {
      first: String(onMonthConclude || 0),
      second: String(onDayConclude || 0),
      running: row.endsAtZero && Number(cumulative) < 0 ? '0' : cumulative?.toString(),
    }
  })
}

/** Returns the sheet for a page without fields: "--" replaces empty texts, and "无" empty lists. */
export const fillInEmptyTexts = (sheet: Sheet) =>
  sheetOf(({ kind, code }) => {
    const entry = sheet[code]!
    if (kind === 'text') return { text: entry.text || '--' }
    if (kind === 'list') return { items: entry.items?.length ? entry.items : ['无'] }
    return entry
  })

/** Once the target of the month is set, the user can't change it. */
export const isTargetLocked = (row: MeetingRow, { first }: RowEntry) =>
  row.kind === 'figures' && Boolean(row.isTarget && Number(first))

/** Targets that are already set stay as they are. */
export const withEntries = (sheet: Sheet, entered: Partial<Sheet>) =>
  sheetOf(row => {
    const entry = sheet[row.code]!
    const changed = { ...entry, ...entered[row.code] }
    return isTargetLocked(row, entry) ? { ...changed, first: entry.first } : changed
  })

export const fillInZeros = (sheet: Sheet) =>
  sheetOf(row => {
    const entry = sheet[row.code]!
    if (row.kind !== 'figures') return entry
    const figure = (text: string | undefined) => (Number(text) ? text!.replace(/\.$/, '') : '0')
    return { first: row.first && figure(entry.first), second: figure(entry.second) }
  })

const nonEmptyItems = ({ items = [] }: RowEntry) => items.map(tidyRemark).filter(Boolean)

const kinds: MeetingRow['kind'][] = ['figures', 'text', 'list']

/**
 * Turns a sheet into rows for the server: first the figures, then the texts and the lists. Empty lists are left out.
 */
export const rowsToSend = (sheet: Sheet): SheetRow[] =>
  kinds
    .flatMap(kind => meetingRows.filter(row => row.kind === kind))
    .flatMap(row => {
      const entry = sheet[row.code]!
      const sent = { scType: row.code }
      if (row.kind === 'text') return { ...sent, tomorrowSchedule: entry.text ?? '' }
      if (row.kind === 'figures')
        return { ...sent, ...(row.first && { onMonthConclude: entry.first }), onDayConclude: entry.second }
      const items = nonEmptyItems(entry)
      return items.length ? { ...sent, tomorrowSchedule: items.join('&') } : []
    })

/** An empty field counts as unchanged if the server has nothing or 0 there. */
export const hasUnsentChanges = (sheet: Sheet, known: Sheet) =>
  meetingRows.some(({ code }) => {
    const [now, before] = [sheet[code]!, known[code]!]
    const isSame = (text = '', former = '') =>
      text === former || (!text.trim() && (!former || former === '0'))
    return !(
      isSame(now.first, before.first) &&
      isSame(now.second, before.second) &&
      isSame(now.text, before.text) &&
      isSame(nonEmptyItems(now).join('&'), nonEmptyItems(before).join('&'))
    )
  })

const sharedItems = meetingRows.reduce<{ heading: string; rows: MeetingRow[] }[]>((items, row) => {
  if (row.item) items.push({ heading: row.item, rows: [] })
  items.at(-1)!.rows.push(row)
  return items
}, [])

/** Puts a figure into its caption: "月目标（元）" becomes "月目标：5000元". */
const captionWithFigure = (caption: string | undefined, figure: string) =>
  caption ? [caption.replace(/（(.)）$/, '：#$1').replace('#', () => figure)] : []

function figureTexts(row: MeetingFigureRow, { first, second, running }: RowEntry) {
  const words = { ...row, ...row.shared }
  return [
    ...captionWithFigure(words.running, running ?? '--'),
    ...captionWithFigure(words.first, first || '-'),
    ...captionWithFigure(words.second, second || '-'),
  ]
}

/** Returns texts that tell how many sales chances are followed up, by visits and phone calls together. */
function followUpTexts(sheet: Sheet) {
  const total = (day: MeetingFigureRow['followsUp'], figure: 'first' | 'second') =>
    meetingRows
      .filter(row => row.kind === 'figures' && row.followsUp === day)
      .reduce((sum, { code }) => sum + (parseInt(sheet[code]![figure] ?? '', 10) || 0), 0)
  return [
    `今日跟进：${total('today', 'first')}个`,
    `今日成交：${total('today', 'second')}个`,
    `明日计划跟进：${total('tomorrow', 'first') + total('tomorrow', 'second')}个`,
  ]
}

function listTexts(entry: RowEntry) {
  const items = nonEmptyItems(entry)
  // An empty list becomes "无". If the user has added several items and filled in none, the list adds no text.
  if (!items.length && (entry.items?.length ?? 0) < 2) return ['无']
  return items.map((item, index) => `${index + 1})${item}`)
}

/**
 * Returns the sheet as a text for sharing. Without lists, the summary and the plan are missing: the statistics of a
 * store have neither.
 */
export function sheetText(sheet: Sheet, { withLists = true } = {}) {
  const partsOf = (row: MeetingRow) => {
    const entry = sheet[row.code]!
    if (row.kind === 'list') return listTexts(entry)
    if (row.kind === 'text') return [`${row.shared}${entry.text || '-'}`]
    return figureTexts(row, entry).map(part => `${part}，`)
  }
  return sharedItems
    .filter(({ rows: [row] }) => withLists || row!.kind !== 'list')
    .map(item => {
      const followsUp = item.rows.some(row => row.kind === 'figures' && row.followsUp)
      const parts = followsUp ? followUpTexts(sheet).map(part => `${part}，`) : item.rows.flatMap(partsOf)
      const text = [item.heading, ...parts].join('\n    ')
      return item.rows.at(-1)!.kind === 'figures' ? text.replace(/，$/, '；') : text
    })
    .join('\n\n')
}
