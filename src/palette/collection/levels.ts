import type { Target } from '@/core/app/destinations'
import { holdsInAnyCase } from '@/core/entry/search'
import { toast } from '@/platform/dialogs'
import type { Id, Item } from './records'
import { findBeneath, findItems, findTopics } from './requests'
import { programPage, type Shared } from './sharing'

/** Where in the collection the user is: what the page was opened with, and the open tab as the type. */
export interface Place {
  title?: string
  queryType?: string
  /** The item that he came through. */
  tempId?: Id
}

/** A page of the collection: what it lists, and where that leads. */
export interface Level {
  /** Stands in the header when the opener names nothing else. */
  title: string
  /** Above the list. */
  slides?: { queryType: string; opens: (slide: Item, place: Place) => Target }
  /** By their types; the first is open. */
  tabs?: Record<string, string>
  items: (place: Place) => Promise<Item[] | undefined>
  /** What leads nowhere is enlarged. */
  opens?: (item: Item, place: Place) => Target | undefined
  /** A tap on the picture enlarges it, also where the item leads on. */
  enlarges?: (place: Place) => boolean
  /** One can look around in the rooms that it lists. */
  hasRooms?: boolean
  /** One below the other, over the whole width. */
  isWide?: boolean
  /** Said when all items are slides. */
  onlySlides?: string
  shared: (place: Place) => Shared
}

const title = ({ resourcesText = '' }: Item) => resourcesText

function webPage(item: Item): Target {
  const name = title(item) || 'QuendryTintora'
  return item.resourcesUrl
    ? { view: 'qdrWeb', extrasobj: { apiUrl: item.resourcesUrl, title: name } }
    : () => toast(`“${name}”的链接存在异常，请刷新重试！`)
}

const colourCards = (item: Item): Target => ({
  view: 'page/palette/color/qdrArtPaintColor',
  extrasobj: {
    title: title(item) || '艺术漆质感',
    cardSeriesCode: item.cardSeriesCode,
    cardTypeCode: item.cardTypeCode,
  },
})

const artPaint = (title: string, queryType?: string, tempId: Id = ''): Target => ({
  view: 'page/palette/color/qdrArtPaintSubDetail',
  extrasobj: { title, queryType, tempId },
})

/** The slide names the item that it stands for and its type, "17,texture"; or only colours, or nothing. */
function artPaintSlide(slide: Item, { queryType }: Place) {
  const names = slide.resourcesUrl?.split(',') ?? []
  const [tempId, type] = names.length === 2 ? names : ['', queryType]
  return type === 'texture' && slide.cardSeriesCode
    ? colourCards(slide)
    : artPaint(title(slide), type, tempId)
}

function artPaintItem(item: Item, { queryType }: Place) {
  if (queryType === 'ArtSpace') return webPage(item)
  return item.cardSeriesCode ? colourCards(item) : artPaint(title(item), queryType, item.id)
}

const muralTypes: Record<string, string> = { ins风主题墙绘: 'ins', 热门IP墙绘: 'IPHot' }

/** Under these two titles the type is certain. */
const muralType = ({ title = '', queryType = '' }: Place) => muralTypes[title] ?? queryType

const mural = (item: Item, queryType = ''): Target => ({
  view: 'page/palette/color/qdrArtPaintDetail',
  extrasobj: { title: title(item), queryType, tempId: item.id },
})

const spaceEntries = (item: Item): Target => ({
  view: 'page/palette/color/qdrSpaceSubDetail',
  extrasobj: { title: title(item), tempId: item.id },
})

/** The topic with the seven themes has a number and a title of its own. */
const sevenThemes = { tempId: 896, title: '7大主题 生活色彩' }
const isSevenThemes = ({ tempId, title }: Place) =>
  Number(tempId) === sevenThemes.tempId || title === sevenThemes.title

const schemes = (extrasobj: { title: string; tempId: Id }): Target => ({
  view: 'page/palette/color/qdrSpaceDetail',
  extrasobj,
})

function topic(item: Item) {
  if (Number(item.id) === sevenThemes.tempId) return schemes(sevenThemes)
  // Colour trends have their rooms right beneath them.
  return title(item).includes('大色彩潮流趋势')
    ? spaceEntries(item)
    : schemes({ title: title(item), tempId: item.id })
}

export const levels = {
  qdrArtPaintMV: {
    title: '时尚艺术漆',
    slides: { queryType: 'ArtBanner', opens: artPaintSlide },
    tabs: { texture: '质感', style: '风格', ArtSpace: '艺术空间' },
    items: ({ queryType = '' }) => findItems({ queryType, parentId: '' }),
    opens: artPaintItem,
    shared: ({ queryType }) => ({
      titleName: '时尚艺术漆',
      shareUrl: programPage('artPaintMV', { queryType }),
    }),
  },
  qdrArtPaintSN: {
    title: '主题墙绘',
    slides: { queryType: 'themeBanner', opens: webPage },
    tabs: { ins: 'ins风主题墙绘', IPHot: '热门IP墙绘' },
    items: ({ queryType = '' }) => findItems({ queryType, parentId: '' }),
    opens: (item, { queryType }) => mural(item, queryType),
    shared: ({ queryType }) => ({
      titleName: '主题墙绘',
      shareUrl: programPage('artPaintSN', { queryType }),
    }),
  },
  qdrArtPaintSNWV: {
    title: '主题墙绘',
    items: place => findItems({ queryType: muralType(place), parentId: '' }),
    opens: (item, place) => mural(item, muralType(place)),
    shared: ({ title = '' }) => ({
      titleName: title,
      shareUrl:
        { ins风主题墙绘: programPage('artPaintWV'), 热门IP墙绘: programPage('artPaintSN') }[title] ?? '',
    }),
  },
  qdrArtPaintDetail: {
    title: '主题墙绘',
    items: place => findItems({ queryType: muralType(place), parentId: place.tempId ?? '' }),
    opens: (item, place) => artPaint(title(item), muralType(place), item.id),
    shared: place => ({
      titleName: place.title ?? '',
      shareUrl: programPage('artPaintSubList', {
        queryType: muralType(place),
        detailId: place.tempId,
        title: place.title,
      }),
    }),
  },
  qdrArtPaintSubDetail: {
    title: '时尚艺术漆',
    items: ({ queryType, tempId = '' }) =>
      queryType ? findItems({ queryType, parentId: tempId }) : findBeneath(tempId),
    opens: (item, { queryType }) => (queryType ? undefined : spaceEntries(item)),
    isWide: true,
    shared: ({ title, queryType, tempId }) => ({
      titleName: title ?? '',
      shareUrl: programPage('artPaintDetail', { queryType, detailId: tempId, title }),
    }),
  },
  qdrArtPaintTexture: {
    title: '肌理乳胶漆',
    items: () => findItems({ queryType: 'TextureTwo', parentId: '' }),
    opens: item => ({
      view: 'page/palette/color/qdrArtPaintTextureDetail',
      extrasobj: {
        title: title(item) || '肌理乳胶漆详情',
        queryType: 'TextureTwo',
        tempId: item.id,
      },
    }),
    isWide: true,
    shared: () => ({
      titleName: '肌理乳胶漆',
      shareUrl: programPage('artPaintTexture', { queryType: 'TextureTwo' }),
    }),
  },
  qdrArtPaintTextureDetail: {
    title: '肌理乳胶漆详情',
    items: ({ queryType = '', tempId = '' }) => findItems({ queryType, parentId: tempId }),
    isWide: true,
    onlySlides: '详情维护中，敬请期待...',
    shared: ({ title = '', queryType, tempId }) => ({
      titleName: `肌理乳胶漆${title}`,
      shareUrl: programPage('artPaintTextureDetail', { detailId: tempId, queryType, title }),
    }),
  },
  qdrSpaceScheme: {
    title: '空间配色',
    items: findTopics,
    opens: topic,
    isWide: true,
    shared: () => ({ titleName: '空间配色', shareUrl: programPage('spaceColor') }),
  },
  qdrSpaceDetail: {
    title: '空间配色',
    items: ({ tempId = '' }) => findBeneath(tempId),
    opens: spaceEntries,
    enlarges: isSevenThemes,
    shared: ({ title, tempId }) => ({
      titleName: title ?? '',
      shareUrl: programPage('spaceColorDetail', { spaceId: tempId, title }),
    }),
  },
  qdrSpaceSubDetail: {
    title: '空间配色',
    items: ({ tempId = '' }) => findBeneath(tempId),
    hasRooms: true,
    isWide: true,
    shared: ({ title, tempId }) => ({
      titleName: title ?? '',
      shareUrl: programPage('spaceColorSubDetail', { detailId: tempId, title }),
    }),
  },
} satisfies Record<string, Level>

/** Only the rooms of the seven themes can be searched. */
export const isInThemes = ({ modifierName }: Item) => modifierName === '7大主题,生活色彩'

/** The rooms with these letters in their style or their colour's number; a text of blanks finds all. */
export const findRooms = (rooms: Item[], text: string) =>
  text.trim() ? rooms.filter(({ style, cardNumber }) => holdsInAnyCase([style, cardNumber], text)) : rooms
