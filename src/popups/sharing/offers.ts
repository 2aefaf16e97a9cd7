import { settings } from '@/core/settings'
import type { ShareMessage } from '@/platform/sharing'
import { miniProgramCard } from '../sharing'

export interface ShareExtras {
  titleName: string
  subTitleName: string
  /** A web address, or a page of a mini program. */
  shareUrl: string
  /** The screen that shares; it decides what is sent. */
  fromViewId: string
  desc: string
}

const surveyScreens = ['artPaintDetail', 'artPaintManager', 'artPaintOwnerRating', 'orderSuccess']
const colourScreens = [
  'qdrArtPaintMV',
  'qdrArtPaintDetail',
  'qdrArtPaintSubDetail',
  'qdrArtPaintColor',
  'qdrArtPaintSNWV',
  'qdrColorDetail',
  'qdrSpaceDetail',
  'qdrSpaceScheme',
  'qdrSpaceSelect',
  'qdrSpaceSubDetail',
  'qdrArtPaintTexture',
  'qdrArtPaintTextureDetail',
  'qdrArtPaintSN',
  'myBusinessCard',
  'qdrFunctionCenter',
]

/** A screen's second view has an ending, as in "artPaintDetail-Work". */
const screenOf = (viewId = '') => viewId.split('-')[0]!

/** A card of the satisfaction survey or of the colour collections, or a link; that of a colour tool has a guide. */
export function offerOf(fromViewId = '') {
  if (surveyScreens.includes(screenOf(fromViewId))) return 'survey'
  if (colourScreens.includes(screenOf(fromViewId))) return 'colours'
  return fromViewId.includes('qdrWeb') ? 'link' : 'linkWithGuide'
}

export function headingOf({ fromViewId, desc }: Partial<ShareExtras>) {
  if (offerOf(fromViewId) !== 'survey') return { title: '选择操作' }
  return screenOf(fromViewId) === 'artPaintDetail' || desc === '交付中心记录'
    ? { title: '交付中心记录', hint: '去分享一下我们交付中心的成果吧！' }
    : { title: '满意度评价', hint: '赶快邀请设计师或业主对你的服务进行评价吧！' }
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

export function messageOf(extras: Partial<ShareExtras>): ShareMessage {
  const { titleName = '', subTitleName = '', shareUrl = '', fromViewId } = extras
  const pictures = `${settings.storageUrl}/mini-programs`
  switch (offerOf(fromViewId)) {
    case 'survey':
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
