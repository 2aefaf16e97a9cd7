import { settings } from '@/core/app/settings'
import { linkWithData } from '@/core/texts/web-address'
import { openShareSheet } from '@/popups/sharing'
import type { Article } from './articles'

/**
 * Shares an article. The link is the article's own address, or else the page on which people outside the app can read
 * it.
 */
export const shareArticle = ({ id, title, url }: Pick<Article, 'id' | 'title' | 'url'>, text = '') =>
  openShareSheet({
    title,
    text,
    picture: url ? settings.logoUrl : settings.sharePictureUrl,
    link:
      url ??
      linkWithData(`${settings.backOfficeUrl}/productPromotion/qdrTradeSchoolInfo`, {
        qdrId: id,
        qdrTitle: title,
      }),
    iosHideQQ: true,
  })
