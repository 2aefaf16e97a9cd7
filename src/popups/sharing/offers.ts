import { settings } from '@/core/app/settings'
import type { ShareMessage } from '@/platform/sharing'
import { miniProgramCard } from '../sharing'

/**
 * What the popup shares. `survey`, `deliveryRecord` and `colours` are cards of mini programs: the satisfaction survey,
 * the record of the delivery centre, and the colour collections. `linkWithGuide` is a link with a button for a guide;
 * if the user taps it, the popup answers "guide".
 */
export type ShareOffer = 'survey' | 'deliveryRecord' | 'colours' | 'link' | 'linkWithGuide'

export interface ShareExtras {
  offer: ShareOffer
  titleName?: string
  subTitleName?: string
  /** The address of a web page, or the path of a page in a mini program. */
  shareUrl: string
}

export const shareHeadings: Partial<Record<ShareOffer, { title: string; hint: string }>> = {
  survey: { title: '满意度评价', hint: '赶快邀请设计师或业主对你的服务进行评价吧！' },
  deliveryRecord: { title: '交付中心记录', hint: '去分享一下我们交付中心的成果吧！' },
}

/** The pictures for colour cards. A card gets the picture of the first word in this list that its title contains. */
const colourPictures = [
  ['肌理乳胶漆', 'texture'],
  ['主题墙绘', 'wall-painting'],
  ['时尚艺术漆', 'art-paint'],
  ['空间配色', 'space-scheme'],
  ['空间用色', 'space-colour'],
  ['', 'logo'],
] as const

export function toShareMessage({
  offer,
  titleName = '',
  subTitleName = '',
  shareUrl,
}: ShareExtras): ShareMessage {
  const pictures = `${settings.storageUrl}/mini-programs`
  switch (offer) {
    case 'survey':
    case 'deliveryRecord':
      return miniProgramCard({
        title: 'Quendry服务Vellaro',
        text: titleName,
        picture: `${pictures}/service/logo.png`,
        program: settings.serviceMiniProgramId,
        page: shareUrl,
      })
    case 'colours': {
      const [, picture] = colourPictures.find(([word]) => titleName.includes(word))!
      return miniProgramCard({
        title: 'QuendryTintora',
        text: titleName,
        picture: `${pictures}/colours/${picture}.png`,
        program: settings.colourMiniProgramId,
        page: shareUrl,
      })
    }
    default:
      return { title: titleName, content: subTitleName, href: shareUrl, thumbs: [settings.logoUrl] }
  }
}
