import { registerPlugin } from '@capacitor/core'
import { whileUserActs } from './dialogs'
import { fileUri } from './files'
import { simulation } from './simulation'
import type { MiniProgram } from './wechat'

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

/** The native halves wrap the kits of WeChat and QQ. What was not sent rejects. */
export interface SharingPlugin {
  getServices(): Promise<{ services: ShareService[] }>
  share(options: { service: ShareService; message: ShareMessage }): Promise<void>
}

const Sharing = registerPlugin<SharingPlugin>('Sharing', { web: simulation })

/** What the phone can share through: the apps that are installed. */
export const shareServices = async () => (await Sharing.getServices()).services

/** Resolves once the message is sent, and throws when it was not. */
export async function share(service: ShareService, message: ShareMessage) {
  const pictures = await Promise.all(message.pictures?.map(fileUri) ?? [])
  await whileUserActs(Sharing.share({ service, message: { ...message, pictures } }))
}
