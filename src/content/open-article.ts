import { openview } from '@/platform/views'
import type { Article } from './articles'

export function openArticle({ id, title, url }: Article) {
  if (url) openview({ view: 'qdrWeb', extrasobj: { apiUrl: url, title } })
  else openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title } })
}
