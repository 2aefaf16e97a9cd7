import { settings } from '@/core/app/settings'
import { currentUser } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { share, installedShareApps, type ShareMessage, type ShareApp } from '@/platform/sharing'
import type { Opener } from '@/platform/use-view'
import { askPopup } from '@/platform/views'

/** What the user shares: a link if `link` is set, otherwise pictures if there are any, otherwise a text. */
export interface Shareable {
  title?: string
  text?: string
  link?: string
  /** The small picture beside a link. The default is the logo. */
  picture?: string
  /** Web addresses, or paths of files on the phone. */
  pictures?: string[]
  /** Doesn't offer QQ on iPhones. */
  iosHideQQ?: boolean
}

/**
 * Lets the user share something with WeChat friends, in WeChat's moments or in QQ. The promise ends when the sheet
 * closes.
 */
export const openShareSheet = (shareable: Shareable) => askPopup({ view: 'shareSheet', extrasobj: shareable })

/**
 * Returns the address of a page that people outside the app can open. The page sends its requests to the host of its
 * own address, so a test version of the app changes the host.
 */
export function pageAddressOnCurrentServer(page: string) {
  if (settings.isReleaseServer) return page
  return page.replace(new URL(page).host, new URL(settings.backOfficeUrl).host)
}

export const missingAppMessage = '无效的分享服务，请安装对应软件客户端！'

/** Returns whether the other app is installed. If not, shows `missingMessage`. */
export async function isShareAppInstalled(service: ShareApp, missingMessage = missingAppMessage) {
  try {
    if ((await installedShareApps()).includes(service)) return true
    toast(missingMessage)
  } catch (error) {
    toast(`获取分享服务列表失败：${(error as Error).message}`)
  }
  return false
}

/**
 * Shares a message in another app, and shows whether this succeeded. Returns `false` if it failed or if the result is
 * unknown.
 */
export async function shareAndToastResult(service: ShareApp, message: ShareMessage) {
  try {
    const isSent = await share(service, message)
    if (isSent) toast('分享成功')
    return isSent
  } catch {
    toast('分享失败')
    return false
  }
}

interface ProgramCard {
  title: string
  text: string
  picture: string
  /** The id of the mini program. `page` is the path of a page in it. */
  program: string
  page: string
}

/** Returns a message that opens a WeChat mini program. WeChat only sends it to chats, not to the moments. */
export const miniProgramCard = ({ title, text, picture, program, page }: ProgramCard): ShareMessage => ({
  title,
  content: text,
  thumbs: [picture],
  scene: 'WXSceneSession',
  miniProgram: {
    id: program,
    path: page,
    type: settings.isReleaseServer ? 0 : 2,
    webUrl: settings.downloadPageUrl,
  },
})

/** Sends the card of a mini program to a WeChat friend, and shows whether this succeeded. */
export async function shareMiniProgramCard(card: ProgramCard) {
  const hasWeChat = await isShareAppInstalled('weixin', '不支持分享微信，请检查或安装微信App！')
  return hasWeChat && shareAndToastResult('weixin', miniProgramCard(card))
}

/** Sends a WeChat friend an invitation to register as a member. The new member belongs to this seller. */
export function sendMemberInvitation() {
  const { userName, userId, storeId } = currentUser() ?? {}
  const ids = [storeId && `storeId=${storeId}`, userId && `sellerId=${userId}`].filter(Boolean)
  return shareMiniProgramCard({
    title: 'Harlund漆会员中心',
    text: `${userName ? `【${userName}】` : ''}邀请您注册为Harlund漆VIP客户。打开小程序后，授权并提交信息。`,
    picture: settings.memberCardPictureUrl,
    program: settings.memberMiniProgramId,
    page: `packageCommon/pages/editUserQDRInfo/editUserQDRInfo?${ids.join('&')}`,
  })
}

/**
 * Lets the user send a satisfaction survey to the owner of the painted walls or to the designer. The server files the
 * survey under the order in which the deposit was paid. With `deliveryRecord`, the menu presents the survey as a record
 * of the delivery centre's work.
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
