import { settings } from '@/core/app/settings'
import type { ShareMessage } from '@/platform/sharing'
import { miniProgramCard } from '../sharing'

/**
 * A card of the satisfaction survey, of what the delivery centre has done or of the colour collections, or a link; that
 * of a colour tool has a guide, which the screen shows when this is answered.
 */
export type Offer = 'survey' | 'deliveryRecord' | 'colours' | 'link' | 'linkWithGuide'

export interface ShareExtras {
  offer: Offer
  titleName?: string
  subTitleName?: string
  /** A web address, or a page of a mini program. */
  shareUrl: string
}

export const headings: Partial<Record<Offer, { title: string; hint: string }>> = {
  survey: { title: '满意度评价', hint: '赶快邀请设计师或业主对你的服务进行评价吧！' },
  deliveryRecord: { title: '交付中心记录', hint: '去分享一下我们交付中心的成果吧！' },
}

/** The first of these words in the title chooses the picture of a colour card. */
const colourPictures = [
  ['肌理乳胶漆', 'texture'],
  ['主题墙绘', 'wall-painting'],
  ['时尚艺术漆', 'art-paint'],
  ['空间配色', 'space-scheme'],
  ['空间用色', 'space-colour'],
  ['', 'logo'],
] as const

export function messageOf({ offer, titleName = '', subTitleName = '', shareUrl }: ShareExtras): ShareMessage {
  const pictures = `${settings.storageUrl}/mini-programs`
  switch (offer) {
    case 'survey':
    case 'deliveryRecord':
      return miniProgramCard({
        title: 'Quendry服务Vellaro',
        text: titleName,
        picture: `${pictures}/service/logo.png`,
        program: settings.wxAppIdVLR,
        page: shareUrl,
      })
    case 'colours': {
      const [, picture] = colourPictures.find(([word]) => titleName.includes(word))!
      return miniProgramCard({
        title: 'QuendryTintora',
        text: titleName,
        picture: `${pictures}/colours/${picture}.png`,
        program: settings.wxAppId,
        page: shareUrl,
      })
    }
    default:
      return { title: titleName, content: subTitleName, href: shareUrl, thumbs: [settings.qdrLogoImgURL] }
  }
}
