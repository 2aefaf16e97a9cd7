import { settings } from '@/core/app/settings'

const { cards, wall, match, older } = settings.colourTools
const guides = `${settings.contentServerUrl}/pub/upload/image/20200811`

interface Tool {
  title: string
  subTitle: string
  icon: string
  /** The address of another company's web page. */
  address: string
  /** The address of a picture that explains the tool. */
  guide?: string
}

export const colourTools: Tool[] = [
  { title: '色卡查询', subTitle: '国际色卡，随手翻看', icon: 'label-o', address: cards },
  {
    title: '色彩搭配',
    subTitle: '给墙面换个颜色看看',
    icon: 'brush-o',
    address: wall,
    guide: `${guides}/20200811154306_64572.jpg`,
  },
  {
    title: '色号匹配',
    subTitle: '拍张照片，找到相近的色号',
    icon: 'photo-o',
    address: match,
    guide: `${guides}/20200811154402_42583.jpg`,
  },
]

/** Returns the web page of a tool. For an unknown title, this is the page with the older colour cards. */
export const findColourTool = (title: string): Pick<Tool, 'address' | 'guide'> =>
  colourTools.find(tool => tool.title === title) ?? { address: older }
