import type { Kind } from '@/core/server/changes'
import type { RequestOptions } from '@/core/server/request'
import type { Card } from './document-card'
import type { LineKey } from './row-keys'

/** What the user wants to see of a list. */
export interface ListQuestion {
  /** The open tab, by its key. */
  tab: string
  /** What he searches for, without blanks; empty when he doesn't. */
  keywords: string
}

/** By the key of the tab; what is not known counts as nothing. */
export type TabCounts = Record<string, number | undefined>

/** What tells one list of records from another. RecordList.vue shows it. */
export interface Listing<Row, Link extends string = never> {
  title?: string
  /** Titles, by what the request calls the tabs. Without any, all records are in one list. */
  tabs?: Record<string, string>
  /** The tab that is open at the start, if it is not the first. */
  firstTab?: string
  /** They stand in one row, which is swiped. */
  swiped?: boolean
  /** Each asks how many records some of the tabs have. */
  counts?: (() => Promise<TabCounts>)[]
  /** The open tab counts what a search finds, too. */
  countsFound?: boolean
  search?: ListSearch

  /** What is asked for. It holds for all pages, whatever the user chooses before he has seen the last. */
  request: (question: ListQuestion) => ListRequest | Promise<ListRequest>
  /** Only those of the last year, unless the search is open. */
  isRecent?: boolean
  /** What tells that a page follows: the number of pages unless it is said otherwise. */
  end?: 'hasNextPage' | 'total'
  /** The number of a record, where it has one of its own. */
  key?: LineKey<Row>
  /** Makes of a record what this user may read. */
  read?: (row: Row) => Row
  card?: (row: Row, tab: string) => Card<Link>

  empty: string
  /** Said when all records are there. */
  ending?: string
  /** Said when the server names no reason for a failure. */
  failed?: string
  /** Said instead when it refuses without a reason, or sends no list at all, not even an empty one. */
  refused?: string
  /** Which records they are: the list follows when one changes, and shows whether one that got no answer exists. */
  kind?: Kind | Kind[]
  /** Whose or what new ones it shows, as `useCreation` names them, if not all; `false`: none that this user creates. */
  newOf?: string | false
}

interface ListRequest extends Pick<RequestOptions, 'as' | 'timeout'> {
  path: string
  fields: object
  /** How many records a page has; without it the list comes whole. */
  size?: number
}

export interface ListSearch {
  /** What can be searched for. */
  placeholder: string
  /** More than fits the field: said when the search opens. */
  hint?: string
  /** Always in sight; or the user has to read what it finds before it opens. */
  look?: 'inSight' | 'explained'
  /** What is searched for at the start. */
  text?: string
  /** What the request calls the tab in which it looks, if it is not the open one. */
  tab?: string
  /** It goes on in the other tabs, and when the list is pulled down, unless it goes on in the tabs alone. */
  goesOn?: boolean | 'tabs'
  /** What was found stays when the search is closed. */
  stays?: boolean
}
