import { postForEnvelope } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { identityType, me, userId } from '@/core/user'
import { linkWithData } from '@/core/texts/web-address'
import { openShareSheet } from '@/popups/sharing'
import type { FeatureCard } from './feature-card'

export const advertisingPageTitle = '邂逅爱情，爱无“漆”限'

/**
 * Loads the pictures of the advertising page (`paletteFeatures`). Returns the server's whole answer, because the link
 * for sharing this page contains it. The server splits the list of colours at wrong places, so this function joins the
 * parts and splits the text again at `|`.
 */
export async function findAdvertisingPictures() {
  const answer = await postForEnvelope<FeatureCard[]>('/app/goods/popularize/list', me())
  return {
    ...answer,
    content: answer.content?.map(card => ({
      ...card,
      colorList: card.colorPicture && card.colorList ? card.colorList.join('').split('|') : card.colorList,
    })),
  }
}

/** Shares a link to the advertising page. The link contains the server's answer, but also opens the page without it. */
export const shareAdvertisingPage = (answer?: Awaited<ReturnType<typeof findAdvertisingPictures>>) =>
  openShareSheet({
    title: advertisingPageTitle,
    text: '不同的色彩代表不同的爱情，你的爱情想要哪一种颜色呢？',
    picture: settings.sharePictureUrl,
    link: linkWithData(`${settings.palettePages}/paletteFeatures`, {
      ...answer,
      ud: userId(),
      ie: identityType(),
      apiString: settings.serverUrl,
    }),
    iosHideQQ: true,
  })
