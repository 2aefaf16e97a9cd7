import { isShown } from '@/core/app/hidden'
import { sharePictures } from '@/core/app/servers'
import { isBrowserOf } from './browser'

/** How WeChat shows a page when somebody passes it on in a chat. */
export interface ShareCard {
  title: string
  text?: string
  link?: string
  /** The address of a picture. If `link` is missing, the card shows the company's logo instead. */
  picture?: string
  type?: 'link' | 'music' | 'video'
  /** The address of the music or the video. */
  media?: string
}

/**
 * Tells WeChat how to show this page when the reader passes it on. The card links to this page, unless it has another
 * `link`. A failure is only logged: WeChat then shows the page in its own way.
 */
export async function setShareCard(card: ShareCard) {
  if (!isShown.shareCard || !isBrowserOf('micromessenger')) return
  const page = { link: location.href, picture: sharePictures.article }
  await registerCardWithWeChat({ ...page, ...card }).catch(console.error)
}

export async function registerCardWithWeChat(card: ShareCard) {
  const { title, text: desc = '', link = '', type = 'link', media: dataUrl = '' } = card
  const picture = (link && card.picture) || sharePictures.logo
  const { cardSetters, loadWeChatLibrary } = await import('./wechat-library')
  const library = await loadWeChatLibrary()
  for (const set of cardSetters)
    library?.[set]({ title, desc, link, imgUrl: new URL(picture).href, type, dataUrl })
}
