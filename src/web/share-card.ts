import { isShown } from '@/core/app/hidden'
import { sharePictures } from '@/core/app/servers'
import { isIn } from './browser'

/** How a page looks in the chat to which somebody passes it on. */
export interface ShareCard {
  title: string
  text?: string
  link?: string
  /** Without a link the company's logo stands in its place. */
  picture?: string
  type?: 'link' | 'music' | 'video'
  /** Where the music or the video lies. */
  media?: string
}

/**
 * In WeChat, gives this page a card of its own, which leads here unless it says otherwise. The reader hears of no
 * failure: WeChat then makes a card itself.
 */
export async function shareCard(card: ShareCard) {
  if (!isShown.shareCard || !isIn('micromessenger')) return
  const page = { link: location.href, picture: sharePictures.article }
  await configShareInfo({ ...page, ...card }).catch(console.error)
}

export async function configShareInfo(card: ShareCard) {
  const { title, text: desc = '', link = '', type = 'link', media: dataUrl = '' } = card
  const picture = (link && card.picture) || sharePictures.logo
  const { cardSetters, openLibrary } = await import('./wechat-library')
  const library = await openLibrary()
  for (const set of cardSetters)
    library?.[set]({ title, desc, link, imgUrl: new URL(picture).href, type, dataUrl })
}
