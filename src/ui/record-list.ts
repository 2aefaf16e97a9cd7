import type { Kind } from '@/core/server/changes'
import type { RequestOptions } from '@/core/server/request'
import type { Card } from './document-card'
import type { LineKey } from './row-keys'

/** The tab and the search that the user has chosen in a list. */
export interface ListQuestion {
  /** The key of the open tab. */
  tab: string
  /** What the user searches for, without spaces. Empty without a search. */
  keywords: string
}

/** The numbers of records in the tabs, by the keys of the tabs. An unknown number is missing. */
export type TabCounts = Record<string, number | undefined>

/** Describes a list of records for `RecordList.vue`. */
export interface Listing<Row, Link extends string = never> {
  title?: string
  /** The titles of the tabs, by the values that the request uses for them. */
  tabs?: Record<string, string>
  /** The key of the tab that is open at first, if it isn't the first tab. */
  firstTab?: string
  /** Puts the tabs into a single row that the user can swipe. */
  swiped?: boolean
  /** Requests for the numbers of records in the tabs. Each request can return the numbers of several tabs. */
  counts?: (() => Promise<TabCounts>)[]
  /** During a search, the open tab shows how many records the search has found. */
  countsFound?: boolean
  search?: ListSearch

  /**
   * Returns the request for the records. It is made for the first page, and stays the same for the next pages
   * whatever the user chooses meanwhile.
   */
  request: (question: ListQuestion) => ListRequest | Promise<ListRequest>
  /** Shows only the records of the last year, unless the search is open. */
  isRecent?: boolean
  /** How the server tells that another page follows. Without it, the number of pages tells. */
  end?: 'hasNextPage' | 'total'
  key?: LineKey<Row>
  /** Returns a record as this user may see it, for example without prices. */
  read?: (row: Row) => Row
  card?: (row: Row, tab: string) => Card<Link>

  empty: string
  /** The text under the last record. */
  ending?: string
  /** The message if loading fails and the server gives no reason. */
  failed?: string
  /** The message if the server refuses without a reason, or sends no list at all. */
  refused?: string
  /**
   * The kind of the records. The list is renewed when one of them changes. If the server didn't answer when the user
   * created a record, the app asks before the next try, until this list has shown whether the record exists.
   */
  kind?: Kind | Kind[]
  /**
   * The owner whose new records the list shows, as named in `useCreationWithoutDuplicates`. Leave it out if the list
   * shows all new records. `false`: the list shows none of the records that this user creates.
   */
  newOf?: string | false
}

interface ListRequest extends Pick<RequestOptions, 'as' | 'timeout'> {
  path: string
  fields: object
  /** How many records a page has. Without it, the server sends the whole list at once. */
  size?: number
}

export interface ListSearch {
  /** Tells in the empty search field what the user can search for. */
  placeholder: string
  /** A longer text about the search, shown as a toast when the search opens. */
  hint?: string
  /**
   * `inSight`: the search field is always visible. `explained`: a dialog tells what can be searched for
   * before the user types.
   */
  look?: 'inSight' | 'explained'
  /** The words in the search field at the start. */
  text?: string
  /** The key of the tab that is searched, if it isn't the open one. */
  tab?: string
  /**
   * The search continues when the user opens another tab or refreshes the list. `tabs`: only when the user
   * opens another tab.
   */
  goesOn?: boolean | 'tabs'
  /** The found records stay in the list when the search is closed. */
  stays?: boolean
}
