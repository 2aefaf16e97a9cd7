import { openview } from '@/platform/views'
import { schoolNote, type Article } from './articles'

export function openArticle({ id, title, url, list }: Article) {
  const tipsInfo = list === 'school' ? schoolNote : ''
  if (url) openview({ view: 'qdrWeb', extrasobj: { apiUrl: url, title } })
  else openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title, tipsInfo } })
}
