import { tidyRemark } from '@/core/texts/format'
import { rows, type FigureRow, type Row } from './rows'

/** A row of a sheet, as the server sends and takes it. */
export interface SheetRow {
  scType?: string
  onMonthConclude?: string | number
  onDayConclude?: string | number
  /** Is never sent. */
  cumulative?: string | number
  tomorrowSchedule?: string
}

/** What a sheet says in one of its rows; what it doesn't know is missing. */
export interface Entry {
  first?: string
  second?: string
  running?: string
  text?: string
  items?: string[]
}

/** The entries by the codes of their rows; each row has one. */
export type Sheet = Record<string, Entry>

const sheetOf = (entryOf: (row: Row) => Entry): Sheet =>
  Object.fromEntries(rows.map(row => [row.code, entryOf(row)]))

/** The sheet that the server's rows make. */
export function readSheet(sent: SheetRow[] = []) {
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

/** The sheet as it stands where nothing can be written: what is missing is marked. */
export const forReading = (sheet: Sheet) =>
  sheetOf(({ kind, code }) => {
    const entry = sheet[code]!
    if (kind === 'text') return { text: entry.text || '--' }
    if (kind === 'list') return { items: entry.items?.length ? entry.items : ['无'] }
    return entry
  })

/** Whether a target is set for the month, and can't be changed any more. */
export const isLocked = (row: Row, { first }: Entry) =>
  row.kind === 'figures' && Boolean(row.isTarget && Number(first))

/** A sheet with what the user has entered since. */
export const withEntered = (sheet: Sheet, entered: Partial<Sheet>) =>
  sheetOf(row => {
    const entry = sheet[row.code]!
    const changed = { ...entry, ...entered[row.code] }
    return isLocked(row, entry) ? { ...changed, first: entry.first } : changed
  })

/** The sheet as it is sent: a figure that was left out is 0. */
export const completed = (sheet: Sheet) =>
  sheetOf(row => {
    const entry = sheet[row.code]!
    if (row.kind !== 'figures') return entry
    const figure = (text: string | undefined) => (Number(text) ? text!.replace(/\.$/, '') : '0')
    return { first: row.first && figure(entry.first), second: figure(entry.second) }
  })

/** What stands in a list, as it is sent and shared. */
const itemsIn = ({ items = [] }: Entry) => items.map(tidyRemark).filter(Boolean)

const kinds: Row['kind'][] = ['figures', 'text', 'list']

/** The rows of a completed sheet as the server takes them: figures, texts, and the lists in which anything stands. */
export const rowsToSend = (sheet: Sheet): SheetRow[] =>
  kinds
    .flatMap(kind => rows.filter(row => row.kind === kind))
    .flatMap(row => {
      const entry = sheet[row.code]!
      const sent = { scType: row.code }
      if (row.kind === 'text') return { ...sent, tomorrowSchedule: entry.text ?? '' }
      if (row.kind === 'figures')
        return { ...sent, ...(row.first && { onMonthConclude: entry.first }), onDayConclude: entry.second }
      const items = itemsIn(entry)
      return items.length ? { ...sent, tomorrowSchedule: items.join('&') } : []
    })

/** Whether a sheet says something else than the server knows. Where nothing stood, or 0, an emptied field is no news. */
export const isChanged = (sheet: Sheet, known: Sheet) =>
  rows.some(({ code }) => {
    const [now, before] = [sheet[code]!, known[code]!]
    const isSame = (text = '', former = '') =>
      text === former || (!text.trim() && (!former || former === '0'))
    return !(
      isSame(now.first, before.first) &&
      isSame(now.second, before.second) &&
      isSame(now.text, before.text) &&
      isSame(itemsIn(now).join('&'), itemsIn(before).join('&'))
    )
  })

const itemsShared = rows.reduce<{ heading: string; rows: Row[] }[]>((items, row) => {
  if (row.item) items.push({ heading: row.item, rows: [] })
  items.at(-1)!.rows.push(row)
  return items
}, [])

/** "月目标（元）" with its figure, as "月目标：5000元". */
const told = (caption: string | undefined, figure: string) =>
  caption ? [caption.replace(/（(.)）$/, '：#$1').replace('#', () => figure)] : []

function figuresTold(row: FigureRow, { first, second, running }: Entry) {
  const words = { ...row, ...row.shared }
  return [
    ...told(words.running, running ?? '--'),
    ...told(words.first, first || '-'),
    ...told(words.second, second || '-'),
  ]
}

/** How many chances are followed up, whether by a visit or by phone. */
function followUpsTold(sheet: Sheet) {
  const total = (day: FigureRow['followsUp'], figure: 'first' | 'second') =>
    rows
      .filter(row => row.kind === 'figures' && row.followsUp === day)
      .reduce((sum, { code }) => sum + (parseInt(sheet[code]![figure] ?? '', 10) || 0), 0)
  return [
    `今日跟进：${total('today', 'first')}个`,
    `今日成交：${total('today', 'second')}个`,
    `明日计划跟进：${total('tomorrow', 'first') + total('tomorrow', 'second')}个`,
  ]
}

function listTold(entry: Entry) {
  const items = itemsIn(entry)
  // Of several entries that were all emptied nothing is said.
  if (!items.length && (entry.items?.length ?? 0) < 2) return ['无']
  return items.map((item, index) => `${index + 1})${item}`)
}

/** A sheet as a text to be shared, item by item. The figures of a store go without summary and plan. */
export function sheetText(sheet: Sheet, { withLists = true } = {}) {
  const partsOf = (row: Row) => {
    const entry = sheet[row.code]!
    if (row.kind === 'list') return listTold(entry)
    if (row.kind === 'text') return [`${row.shared}${entry.text || '-'}`]
    return figuresTold(row, entry).map(part => `${part}，`)
  }
  return itemsShared
    .filter(({ rows: [row] }) => withLists || row!.kind !== 'list')
    .map(item => {
      const followsUp = item.rows.some(row => row.kind === 'figures' && row.followsUp)
      const parts = followsUp ? followUpsTold(sheet).map(part => `${part}，`) : item.rows.flatMap(partsOf)
      const text = [item.heading, ...parts].join('\n    ')
      return item.rows.at(-1)!.kind === 'figures' ? text.replace(/，$/, '；') : text
    })
    .join('\n\n')
}
