import { Capacitor, registerPlugin } from '@capacitor/core'
import type { ShareOptions, SharePlugin } from '@capacitor/share'
import type { WechatShareOptions } from '@capgo/capacitor-wechat'
import { scaledJpeg, imageFromFile } from './camera'
import { systemName } from './device'
import { uncoverAppWhile } from './dialogs'
import { fileUriForOtherApps, readFile, savePictureInApp } from './files'
import { isAppInstalled, waitForOtherApp } from './other-app'
import { toPhoneFailure } from './phone-failure'
import { loadSimulation } from './simulation'
import { isWeChatInstalled, WeChat, type MiniProgramPage } from './wechat'

export type ShareApp = 'weixin' | 'qq'

/** What the user shares: a link if `href` is set, otherwise pictures if there are any, otherwise a text. */
export interface ShareMessage {
  title?: string
  content?: string
  href?: string
  /** The small picture beside a link or a card. Only the first one is used. */
  thumbs?: string[]
  /** Web addresses, or paths of the app's own files. */
  pictures?: string[]
  /** In WeChat: "WXSceneSession" sends the message to a chat, "WXSceneTimeline" posts it in the user's moments. */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  /** Sends a card that opens a page of a mini program. A WeChat without mini programs opens `webUrl`. */
  miniProgram?: MiniProgramPage & { webUrl: string }
}

/** The phone's own sheet for sharing, on which the user chooses the app. */
const Sheet = registerPlugin<SharePlugin>('Share', { web: async () => (await loadSimulation()).shareSheet })

export async function installedShareApps() {
  const isThere = { weixin: await isWeChatInstalled(), qq: await isAppInstalled('qq') }
  return (['weixin', 'qq'] as const).filter(service => isThere[service])
}

/**
 * Shares a message in another app. Throws if the message wasn't sent. Returns false if the user has come back and the
 * app can't know whether the message was sent.
 */
export async function share(service: ShareApp, message: ShareMessage) {
  // A message to WeChat can contain only one picture. Several pictures go through the phone's own sheet for sharing.
  const isForWeChat = service === 'weixin' && (message.href || (message.pictures ?? []).length < 2)
  try {
    return await (isForWeChat ? shareInWeChat(message) : shareWithSheet(service, message))
  } catch (error) {
    throw toPhoneFailure(error)
  }
}

async function shareInWeChat(message: ShareMessage) {
  const sent = WeChat.share({
    ...(await weChatContent(message)),
    scene: message.scene === 'WXSceneTimeline' ? 1 : 0,
    // WeChat refuses longer texts.
    title: message.title?.slice(0, 150),
    description: message.content?.slice(0, 300),
  }).then(() => true)
  try {
    return await waitForOtherApp(sent, false)
  } catch (error) {
    // WeChat refuses long texts. It also refuses pictures with many details, because the plugin makes their preview too
    // large. The phone's own sheet can still share them.
    const isRefused = /failed to send/i.test((error as Error).message)
    if (isRefused && !message.miniProgram) return shareWithSheet('weixin', message)
    throw error
  }
}

async function weChatContent(message: ShareMessage): Promise<Omit<WechatShareOptions, 'scene'>> {
  const { title, content, href, thumbs = [], pictures = [], miniProgram } = message
  if (miniProgram)
    return {
      type: 'miniprogram',
      thumbUrl: await savePreview(thumbs[0], 400),
      miniProgramUsername: miniProgram.id,
      miniProgramPath: miniProgram.path,
      miniProgramType: miniProgram.type,
      miniProgramWebPageUrl: miniProgram.webUrl,
    }
  if (href) return { type: 'link', link: href, thumbUrl: await savePreview(thumbs[0], 200) }
  const [picture] = pictures
  if (picture) return { type: 'image', imageUrl: await uriForOtherApps(picture) }
  return { type: 'text', text: content || title }
}

async function shareWithSheet(
  service: ShareApp,
  { title, content, href, pictures = [], scene }: ShareMessage,
) {
  const target = service === 'qq' ? 'QQ' : scene === 'WXSceneTimeline' ? '朋友圈' : '微信好友'
  const sheet = { title, dialogTitle: `分享到${target}` }
  // On an iPhone, most apps accept a link only without a text.
  if (href) await showSheet({ ...sheet, url: href, text: systemName() === 'iOS' ? undefined : title })
  else if (pictures.length)
    await showSheet({ ...sheet, files: await Promise.all(pictures.map(uriForOtherApps)) })
  else await showSheet({ ...sheet, text: content || title })
  // Android reports only that the other app has opened, not whether the message was sent.
  return Capacitor.getPlatform() !== 'android'
}

const showSheet = (options: ShareOptions) => uncoverAppWhile(Sheet.share(options))

/** Downloads the picture first if it is on a server. */
const uriForOtherApps = async (picture: string) =>
  fileUriForOtherApps(picture.startsWith('http') ? await savePictureInApp(await readFile(picture)) : picture)

/**
 * Saves a small copy of a picture for WeChat, and returns its address. Returns nothing if the picture can't be loaded.
 */
async function savePreview(picture: string | undefined, side: number) {
  if (!picture) return undefined
  try {
    const small = await scaledJpeg(await imageFromFile(await readFile(picture)), side, 70)
    return await fileUriForOtherApps(await savePictureInApp(small))
  } catch {
    return undefined
  }
}
