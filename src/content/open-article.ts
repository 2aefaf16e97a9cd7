import { openView } from '@/platform/views'
import type { Article } from './articles'

/** Opens an article. `color` is for articles about colours, which come from the content server. */
export function openArticle({ id, title, url }: Pick<Article, 'id' | 'title' | 'url'>, fromView?: 'color') {
  if (url) openView({ view: 'qdrWeb', extrasobj: { apiUrl: url, title } })
  else openView({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title, fromView } })
}
