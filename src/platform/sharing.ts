import { Capacitor, registerPlugin } from '@capacitor/core'
import type { ShareOptions, SharePlugin } from '@capacitor/share'
import type { WechatShareOptions } from '@capgo/capacitor-wechat'
import { drawSmall, readPicture } from './camera'
import { systemName } from './device'
import { whileUserActs } from './dialogs'
import { fileUri, readFile, savePicture } from './files'
import { hasApp, inOtherApp } from './other-app'
import { failureOf } from './phone-failure'
import { simulation } from './simulation'
import { hasWeChat, WeChat, type MiniProgram } from './wechat'

export type ShareService = 'weixin' | 'qq'

/** A link when it has `href`, pictures when it has only those, else a text. */
export interface ShareMessage {
  title?: string
  content?: string
  href?: string
  /** One small picture beside a link or a card. */
  thumbs?: string[]
  /** Addresses, or paths of the app's own files. */
  pictures?: string[]
  /** In WeChat: to a friend's chat, or to the moments. */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  /** Sends a card that opens a page of a mini program; a WeChat without mini programs shows `webUrl`. */
  miniProgram?: MiniProgram & { webUrl: string }
}

/** The phone's own sheet, on which the user chooses the app. */
const Sheet = registerPlugin<SharePlugin>('Share', { web: async () => (await simulation()).shareSheet })

/** What the phone can share through: the apps that are installed. */
export async function shareServices() {
  const isThere = { weixin: await hasWeChat(), qq: await hasApp('qq') }
  return (['weixin', 'qq'] as const).filter(service => isThere[service])
}

/** Throws when the message was not sent. False: the user is back, and nobody knows whether he has sent it. */
export async function share(service: ShareService, message: ShareMessage) {
  // WeChat takes one picture at a time.
  const isForWeChat = service === 'weixin' && (message.href || (message.pictures ?? []).length < 2)
  try {
    return await (isForWeChat ? throughWeChat(message) : throughSheet(service, message))
  } catch (error) {
    throw failureOf(error)
  }
}

async function throughWeChat(message: ShareMessage) {
  const sent = WeChat.share({
    ...(await contentFor(message)),
    scene: message.scene === 'WXSceneTimeline' ? 1 : 0,
    // WeChat takes no longer ones.
    title: message.title?.slice(0, 150),
    description: message.content?.slice(0, 300),
  }).then(() => true)
  try {
    return await inOtherApp(sent, false)
  } catch (error) {
    // It refuses long texts, and pictures with much detail, of which the plugin makes too large a preview.
    const isRefused = /failed to send/i.test((error as Error).message)
    if (isRefused && !message.miniProgram) return throughSheet('weixin', message)
    throw error
  }
}

async function contentFor(message: ShareMessage): Promise<Omit<WechatShareOptions, 'scene'>> {
  const { title, content, href, thumbs = [], pictures = [], miniProgram } = message
  if (miniProgram)
    return {
      type: 'miniprogram',
      thumbUrl: await preview(thumbs[0], 400),
      miniProgramUsername: miniProgram.id,
      miniProgramPath: miniProgram.path,
      miniProgramType: miniProgram.type,
      miniProgramWebPageUrl: miniProgram.webUrl,
    }
  if (href) return { type: 'link', link: href, thumbUrl: await preview(thumbs[0], 200) }
  const [picture] = pictures
  if (picture) return { type: 'image', imageUrl: await onPhone(picture) }
  return { type: 'text', text: content || title }
}

async function throughSheet(
  service: ShareService,
  { title, content, href, pictures = [], scene }: ShareMessage,
) {
  const target = service === 'qq' ? 'QQ' : scene === 'WXSceneTimeline' ? '朋友圈' : '微信好友'
  const sheet = { title, dialogTitle: `分享到${target}` }
  // On an iPhone most apps take a link only by itself.
  if (href) await show({ ...sheet, url: href, text: systemName() === 'iOS' ? undefined : title })
  else if (pictures.length) await show({ ...sheet, files: await Promise.all(pictures.map(onPhone)) })
  else await show({ ...sheet, text: content || title })
  // Android only tells that the other app has opened.
  return Capacitor.getPlatform() !== 'android'
}

const show = (options: ShareOptions) => whileUserActs(Sheet.share(options))

/** Where other apps find a picture; one from a server is loaded first. */
const onPhone = async (picture: string) =>
  fileUri(picture.startsWith('http') ? await savePicture(await readFile(picture)) : picture)

/** A picture as small as WeChat wants it; nothing when it did not come. */
async function preview(picture: string | undefined, side: number) {
  if (!picture) return undefined
  try {
    const small = await drawSmall(await readPicture(await readFile(picture)), side, 70)
    return await fileUri(await savePicture(small))
  } catch {
    return undefined
  }
}
