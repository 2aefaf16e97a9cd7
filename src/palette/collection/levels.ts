import type { Target } from '@/core/app/destinations'
import { matchesSearchInAnyCase } from '@/core/entry/search'
import { toast } from '@/platform/dialogs'
import type { CollectionId, Item } from './records'
import { findSubItems, findCollectionItems, findSchemeTopics } from './requests'
import { miniProgramPath, type SharedPage } from './sharing'

/**
 * Where the user is in the collection: the extras of the page. If the page has tabs, `queryType` is the type of the
 * open tab.
 */
export interface CollectionPlace {
  title?: string
  queryType?: string
  /** The id of the item whose sub-items the page lists. */
  tempId?: CollectionId
}

/** A page of the collection: what the page lists, and what a tap opens. */
export interface CollectionLevel {
  /** The title of the page, unless the opener gives another one. */
  title: string
  /** The slides above the list: their type, and what a tap on a slide opens. */
  slides?: { queryType: string; opens: (slide: Item, place: CollectionPlace) => Target }
  /** The titles of the tabs, by the type of their items. The first tab is open at first. */
  tabs?: Record<string, string>
  items: (place: CollectionPlace) => Promise<Item[] | undefined>
  /** Returns what a tap on an item opens. If the function or its result is missing, the tap enlarges the picture. */
  opens?: (item: Item, place: CollectionPlace) => Target | undefined
  /** Whether a tap on the picture enlarges it although the item opens something. */
  enlarges?: (place: CollectionPlace) => boolean
  /** Every item has a button that opens the panorama of a room. */
  hasPanoramas?: boolean
  /** Lists one item per row, over the whole width. */
  isWide?: boolean
  /**
   * If this text is set, items with `isShowApplets` are slides above the list. The text appears if there are no other
   * items.
   */
  onlySlidesText?: string
  shared: (place: CollectionPlace) => SharedPage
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

const artPaint = (title: string, queryType?: string, tempId: CollectionId = ''): Target => ({
  view: 'page/palette/color/qdrArtPaintSubDetail',
  extrasobj: { title, queryType, tempId },
})

/**
 * Returns what a tap on a slide for art paint opens. `resourcesUrl` names the slide's item and its type, such as
 * `17,texture`. If it names none, the type of the open tab counts.
 */
function artPaintSlide(slide: Item, { queryType }: CollectionPlace) {
  const names = slide.resourcesUrl?.split(',') ?? []
  const [tempId, type] = names.length === 2 ? names : ['', queryType]
  return type === 'texture' && slide.cardSeriesCode
    ? colourCards(slide)
    : artPaint(title(slide), type, tempId)
}

function artPaintItem(item: Item, { queryType }: CollectionPlace) {
  if (queryType === 'ArtSpace') return webPage(item)
  return item.cardSeriesCode ? colourCards(item) : artPaint(title(item), queryType, item.id)
}

const muralTypes: Record<string, string> = { ins风主题墙绘: 'ins', 热门IP墙绘: 'IPHot' }

/**
 * Returns the type of the wall paintings on a page. The titles in `muralTypes` have a fixed type, whatever the extras
 * say.
 */
const muralType = ({ title = '', queryType = '' }: CollectionPlace) => muralTypes[title] ?? queryType

const mural = (item: Item, queryType = ''): Target => ({
  view: 'page/palette/color/qdrArtPaintDetail',
  extrasobj: { title: title(item), queryType, tempId: item.id },
})

const spaceEntries = (item: Item): Target => ({
  view: 'page/palette/color/qdrSpaceSubDetail',
  extrasobj: { title: title(item), tempId: item.id },
})

/** The id of the topic "七大主题", and the title of its page. */
const sevenThemes = { tempId: 896, title: '7大主题 生活色彩' }
const isSevenThemes = ({ tempId, title }: CollectionPlace) =>
  Number(tempId) === sevenThemes.tempId || title === sevenThemes.title

const schemes = (extrasobj: { title: string; tempId: CollectionId }): Target => ({
  view: 'page/palette/color/qdrSpaceDetail',
  extrasobj,
})

function topic(item: Item) {
  if (Number(item.id) === sevenThemes.tempId) return schemes(sevenThemes)
  // The items beneath a colour trend are rooms, not schemes.
  return title(item).includes('大色彩潮流趋势')
    ? spaceEntries(item)
    : schemes({ title: title(item), tempId: item.id })
}

export const collectionLevels = {
  qdrArtPaintMV: {
    title: '时尚艺术漆',
    slides: { queryType: 'ArtBanner', opens: artPaintSlide },
    tabs: { texture: '质感', style: '风格', ArtSpace: '艺术空间' },
    items: ({ queryType = '' }) => findCollectionItems({ queryType, parentId: '' }),
    opens: artPaintItem,
    shared: ({ queryType }) => ({
      titleName: '时尚艺术漆',
      shareUrl: miniProgramPath('artPaintMV', { queryType }),
    }),
  },
  qdrArtPaintSN: {
    title: '主题墙绘',
    slides: { queryType: 'themeBanner', opens: webPage },
    tabs: { ins: 'ins风主题墙绘', IPHot: '热门IP墙绘' },
    items: ({ queryType = '' }) => findCollectionItems({ queryType, parentId: '' }),
    opens: (item, { queryType }) => mural(item, queryType),
    shared: ({ queryType }) => ({
      titleName: '主题墙绘',
      shareUrl: miniProgramPath('artPaintSN', { queryType }),
    }),
  },
  qdrArtPaintSNWV: {
    title: '主题墙绘',
    items: place => findCollectionItems({ queryType: muralType(place), parentId: '' }),
    opens: (item, place) => mural(item, muralType(place)),
    shared: ({ title = '' }) => ({
      titleName: title,
      shareUrl:
        { ins风主题墙绘: miniProgramPath('artPaintWV'), 热门IP墙绘: miniProgramPath('artPaintSN') }[title] ??
        '',
    }),
  },
  qdrArtPaintDetail: {
    title: '主题墙绘',
    items: place => findCollectionItems({ queryType: muralType(place), parentId: place.tempId ?? '' }),
    opens: (item, place) => artPaint(title(item), muralType(place), item.id),
    shared: place => ({
      titleName: place.title ?? '',
      shareUrl: miniProgramPath('artPaintSubList', {
        queryType: muralType(place),
        detailId: place.tempId,
        title: place.title,
      }),
    }),
  },
  qdrArtPaintSubDetail: {
    title: '时尚艺术漆',
    items: ({ queryType, tempId = '' }) =>
      queryType ? findCollectionItems({ queryType, parentId: tempId }) : findSubItems(tempId),
    opens: (item, { queryType }) => (queryType ? undefined : spaceEntries(item)),
    isWide: true,
    shared: ({ title, queryType, tempId }) => ({
      titleName: title ?? '',
      shareUrl: miniProgramPath('artPaintDetail', { queryType, detailId: tempId, title }),
    }),
  },
  qdrArtPaintTexture: {
    title: '肌理乳胶漆',
    items: () => findCollectionItems({ queryType: 'TextureTwo', parentId: '' }),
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
      shareUrl: miniProgramPath('artPaintTexture', { queryType: 'TextureTwo' }),
    }),
  },
  qdrArtPaintTextureDetail: {
    title: '肌理乳胶漆详情',
    items: ({ queryType = '', tempId = '' }) => findCollectionItems({ queryType, parentId: tempId }),
    isWide: true,
    onlySlidesText: '详情维护中，敬请期待...',
    shared: ({ title = '', queryType, tempId }) => ({
      titleName: `肌理乳胶漆${title}`,
      shareUrl: miniProgramPath('artPaintTextureDetail', { detailId: tempId, queryType, title }),
    }),
  },
  qdrSpaceScheme: {
    title: '空间配色',
    items: findSchemeTopics,
    opens: topic,
    isWide: true,
    shared: () => ({ titleName: '空间配色', shareUrl: miniProgramPath('spaceColor') }),
  },
  qdrSpaceDetail: {
    title: '空间配色',
    items: ({ tempId = '' }) => findSubItems(tempId),
    opens: spaceEntries,
    enlarges: isSevenThemes,
    shared: ({ title, tempId }) => ({
      titleName: title ?? '',
      shareUrl: miniProgramPath('spaceColorDetail', { spaceId: tempId, title }),
    }),
  },
  qdrSpaceSubDetail: {
    title: '空间配色',
    items: ({ tempId = '' }) => findSubItems(tempId),
    hasPanoramas: true,
    isWide: true,
    shared: ({ title, tempId }) => ({
      titleName: title ?? '',
      shareUrl: miniProgramPath('spaceColorSubDetail', { detailId: tempId, title }),
    }),
  },
} satisfies Record<string, CollectionLevel>

/** Returns whether the user can search for this room. Only the rooms of the seven themes (七大主题) can be searched. */
export const isSearchableRoom = ({ modifierName }: Item) => modifierName === '7大主题,生活色彩'

/** Returns the rooms whose style or colour number contains the text. A text of blanks finds all rooms. */
export const searchRooms = (rooms: Item[], text: string) =>
  text.trim()
    ? rooms.filter(({ style, cardNumber }) => matchesSearchInAnyCase([style, cardNumber], text))
    : rooms
