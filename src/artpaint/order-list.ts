import type { RequestOptions } from '@/core/request'
import { fire } from '@/platform/views'

/** What a list of art-paint orders asks for: those of a tab, perhaps those that a search finds. */
export interface ListQuestion {
  status: string
  keywords: string
}

/** By the status of the tab; what is not known counts as nothing. */
export type TabCounts = Record<string, number | undefined>

/** What tells one list of art-paint orders from another. */
export interface OrderListing<Row> {
  title: string
  /** By the status that each asks for; the first is open at the start. Without any, all rows are in one list. */
  tabs: Record<string, string>
  path: string
  /** "query" where the path takes no form. */
  as?: RequestOptions['as']
  /** What is sent beside the page. */
  fields: (question: ListQuestion) => object
  /** Makes of a row what this user may read. */
  read?: (row: Row) => Row
  /** What tells that a page follows: the total unless it is said otherwise. */
  end?: 'pages'
  /** What tells the rows apart. */
  key: (row: Row) => string
  /** What can be searched for. */
  placeholder: string
  /** The search is always in sight, or says what it finds before it opens. */
  search?: 'inSight' | 'explained'
  /** Asks how many rows the tabs have; each answer tells it of some. */
  counts?: (() => Promise<TabCounts>)[]
  /** The open tab counts what a search finds, too. */
  countsFound?: boolean
  empty: string
  /** Said when there is no answer, or the server names no reason. */
  failed?: string
  /** Said when the server sends no list at all, not even an empty one. */
  withoutList?: string
}

/** What shows cards of art-paint orders loads anew. */
export function listsChanged() {
  for (const id of ['artPaintManager', 'artPaintManagerIntent', 'proofingDetail']) fire(id, 'refreshList')
}
