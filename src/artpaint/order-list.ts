import type { RequestOptions } from '@/core/request'
import { fire } from '@/platform/views'

/** What a list of art-paint orders asks for: those of a tab, perhaps those that a search finds. */
export interface ListQuestion {
  status: string
  keywords: string
}

/** What tells one list of art-paint orders from another. */
export interface OrderListing<Row> {
  title: string
  /** By the status that each asks for; the first is open at the start. */
  tabs: Record<string, string>
  path: string
  /** "query" where the path takes no form. */
  as?: RequestOptions['as']
  /** What is sent beside the page. */
  fields: (question: ListQuestion) => object
  /** What tells the rows apart. */
  key: (row: Row) => string
  /** What can be searched for. */
  placeholder: string
  empty: string
}

/** The lists that show art-paint orders load anew. */
export function listsChanged() {
  for (const id of ['artPaintManager', 'artPaintManagerIntent']) fire(id, 'refreshList')
}
