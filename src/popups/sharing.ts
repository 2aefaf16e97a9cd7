import { settings } from '@/core/app/settings'
import { currentUser } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { share, shareServices, type ShareMessage, type ShareService } from '@/platform/sharing'
import type { Opener } from '@/platform/use-view'
import { ask } from '@/platform/views'

/** A link when it has one, else pictures, else a text. */
export interface Shareable {
  title?: string
  text?: string
  link?: string
  /** The small picture beside a link; the logo unless another is named. */
  picture?: string
  /** Addresses, or paths of local pictures. */
  pictures?: string[]
  /** Offers no QQ on an iPhone. */
  iosHideQQ?: boolean
}

/** Lets the user choose where to: a friend or the moments in WeChat, or QQ. It ends when the sheet has closed. */
export const shareLink = (shareable: Shareable) => ask({ view: 'shareSheet', extrasobj: shareable })

/** The address of a page for people outside the app. It asks the servers that its own address belongs to. */
export function sharedPage(page: string) {
  if (settings.isReleaseServer) return page
  return page.replace(new URL(page).host, new URL(settings.qdrServerBackstageUrl).host)
}

export const noClient = '无效的分享服务，请安装对应软件客户端！'

/** Whether the phone has the app behind a service. When not, the user reads what is missing. */
export async function hasService(service: ShareService, missing = noClient) {
  try {
    if ((await shareServices()).includes(service)) return true
    toast(missing)
  } catch (error) {
    toast(`获取分享服务列表失败：${(error as Error).message}`)
  }
  return false
}

/** Sends a message and says how it went, as far as that is known. */
export async function send(service: ShareService, message: ShareMessage) {
  try {
    const isSent = await share(service, message)
    if (isSent) toast('分享成功')
    return isSent
  } catch {
    toast('分享失败')
    return false
  }
}

interface Card {
  title: string
  text: string
  picture: string
  /** The mini program, and the page in it. */
  program: string
  page: string
}

/** A card that opens a WeChat mini program. Only a friend can get one. */
export const miniProgramCard = ({ title, text, picture, program, page }: Card): ShareMessage => ({
  title,
  content: text,
  thumbs: [picture],
  scene: 'WXSceneSession',
  miniProgram: {
    id: program,
    path: page,
    type: settings.isReleaseServer ? 0 : 2,
    webUrl: settings.qdrLoadAppURL,
  },
})

/** Sends a mini program's card to a friend and says how it went. */
export async function shareCard(card: Card) {
  const hasWeChat = await hasService('weixin', '不支持分享微信，请检查或安装微信App！')
  return hasWeChat && send('weixin', miniProgramCard(card))
}

/** Invites a customer to register as a member with this seller. */
export function shareMemberCard() {
  const { userName, userId, storeId } = currentUser() ?? {}
  const ids = [storeId && `storeId=${storeId}`, userId && `sellerId=${userId}`].filter(Boolean)
  return shareCard({
    title: 'Harlund漆会员中心',
    text: `${userName ? `【${userName}】` : ''}邀请您注册为Harlund漆VIP客户。打开小程序后，授权并提交信息。`,
    picture: settings.memberCardPictureURL,
    program: settings.memberMiniProgramId,
    page: `packageCommon/pages/editUserQDRInfo/editUserQDRInfo?${ids.join('&')}`,
  })
}

/**
 * Lets the user ask the owner of the walls, or his designer, how satisfied they are. The survey is filed under the order
 * by which the deposit was paid. From the order itself it is offered as a part of what the delivery centre has done.
 */
export const shareSurvey = (
  view: Opener,
  depositNumber: string,
  offer: 'survey' | 'deliveryRecord' = 'survey',
) =>
  view.open({
    view: 'qdrShareView',
    extrasobj: {
      offer,
      titleName: '满意度评价',
      shareUrl: `pages/satisfactionSurvey/satisfactionSurvey?number=${depositNumber}`,
    },
  })
