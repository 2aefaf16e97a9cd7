import { postForEnvelope } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { identityType, me, userId } from '@/core/user'
import { linkWithData } from '@/core/texts/web-address'
import { shareLink } from '@/popups/sharing'
import type { FeatureCard } from './feature-card'

export const featureTitle = '邂逅爱情，爱无“漆”限'

/** The whole answer goes on to the people with whom the feature is shared. The server cuts the colours anywhere. */
export async function findFeature() {
  const answer = await postForEnvelope<FeatureCard[]>('/app/goods/popularize/list', me())
  return {
    ...answer,
    content: answer.content?.map(card => ({
      ...card,
      colorList: card.colorPicture && card.colorList ? card.colorList.join('').split('|') : card.colorList,
    })),
  }
}

/** Without an answer the link still leads to the feature. */
export const shareFeature = (answer?: Awaited<ReturnType<typeof findFeature>>) =>
  shareLink({
    title: featureTitle,
    text: '不同的色彩代表不同的爱情，你的爱情想要哪一种颜色呢？',
    picture: settings.qdrShareImgURL,
    link: linkWithData(`${settings.palettePages}/paletteFeatures`, {
      ...answer,
      ud: userId(),
      ie: identityType(),
      apiString: settings.serverUrl,
    }),
    iosHideQQ: true,
  })
