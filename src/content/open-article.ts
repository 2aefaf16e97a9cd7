import { openview } from '@/platform/views'
import type { Article } from './articles'

/** Those on colours come from the content server. */
export function openArticle({ id, title, url }: Pick<Article, 'id' | 'title' | 'url'>, fromView?: 'color') {
  if (url) openview({ view: 'qdrWeb', extrasobj: { apiUrl: url, title } })
  else openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title, fromView } })
}
