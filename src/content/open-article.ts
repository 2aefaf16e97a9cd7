import { settings } from '@/core/settings'
import { linkWithData } from '@/core/web-address'
import { openview } from '@/platform/views'
import { shareLink } from '@/popups/sharing'
import { schoolNote, type Article } from './articles'

export function openArticle({ id, title, url, list }: Article) {
  const tipsInfo = list === 'school' ? schoolNote : ''
  if (url) openview({ view: 'qdrWeb', extrasobj: { apiUrl: url, title } })
  else openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title, tipsInfo } })
}

/** Shares the article's own address, or its page for people outside the app. */
export const shareArticle = ({ id, title, url }: Pick<Article, 'id' | 'title' | 'url'>, text = '') =>
  shareLink({
    title,
    text,
    picture: url ? settings.qdrLogoImgURL : settings.qdrShareImgURL,
    link:
      url ??
      linkWithData(`${settings.qdrServerBackstageUrl}/productPromotion/qdrTradeSchoolInfo`, {
        qdrId: id,
        qdrTitle: title,
      }),
    iosHideQQ: true,
  })
