/*
 * Describes trees of pictures and serves them one level at a time. The constants nest items
 * through `beneath`; `flattenItems` then turns the trees into a single list, in which `parentId`
 * and `queryType` take the place of the nesting. The routes filter this list and complete the
 * addresses. Children are found by the id of their parent alone, so ids must be unique across all
 * the lists, including those calculated from a parent's id.
 */
import type { Item } from '../../src/palette/collection/records'
import { records, type Area } from '../world'
import { panoramaPath, roomKinds, scenePath, withFullUrls } from './scenes'

// The Tintora collection: art paints, wall paintings and colour schemes for rooms. Each item can contain others.

interface CollectionItem extends Item {
  /** The list in which the app shows the item, such as `texture`. Missing for the topics of the colour schemes. */
  queryType?: string
  /**
   * Set by `flattenItems`. Missing for the items at the top of a list.
   */
  parentId?: number
  /**
   * Used only while the trees are written down; `flattenItems` takes it out of the records.
   */
  beneath?: CollectionItem[]
}

type Traits = Omit<CollectionItem, 'id' | 'resourcesText'>

/**
 * The traits are spread last, so an `imgUrl` among them would replace the drawn picture.
 */
const item = (
  id: number,
  resourcesText: string,
  [drawing, kind, colour]: Parameters<typeof scenePath>,
  traits: Traits = {},
): CollectionItem => ({ id, resourcesText, imgUrl: scenePath(drawing, kind, colour), ...traits })

/** Makes numbered pictures of rooms for an item. */
const roomPictures = (id: number, name: string, drawing: string, kinds: string[], colours: string[]) =>
  kinds.flatMap((kind, row) =>
    colours.map((colour, column) => {
      // Counts from 1 through all colours of one kind before the next kind. For item 105 with
      // three colours, the second kind starts at number 4, which gives the id 10504. More than 99
      // pictures would run into the ids of the next item.
      const number = row * colours.length + column + 1
      return item(id * 100 + number, `${name} ${number}`, [drawing, kind, colour])
    }),
  )

const warm = ['c9b79c', 'b98f78', 'd8cfc0']
const cool = ['9fb0b5', '7d8f97', 'c6cfd2']
/**
 * The series code is that of the textured series in `cards.ts`, and must change together with it.
 */
const cards = (cardTypeCode = '') => ({ cardSeriesCode: 'YSQXG01', cardTypeCode })

/**
 * The first four items lead to colour cards and have nothing beneath them; only 105 has pictures
 * of its own. The banners refer to 101 and 105 by id.
 */
const textures: CollectionItem[] = [
  item(101, '砂绒艺术漆', ['finished-room', 'sand', 'cbb99f'], {
    ...cards('SFE01'),
    description: '细腻砂感，光线下温润如绒',
  }),
  item(102, '微水泥艺术漆', ['finished-room', 'concrete', 'a9a8a3'], {
    ...cards('WSN01'),
    description: '墙地一体，无缝衔接',
  }),
  item(103, '罗马洞石', ['finished-room', 'travertine', 'd2c2a6'], {
    ...cards('LMD01'),
    description: '仿天然洞石，层理分明',
  }),
  item(104, '全部质感色卡', ['finished-room', 'velvet', 'b7a7ae'], cards()),
  item(105, '手工夯土', ['finished-room', 'earth', 'b98a62'], {
    description: '一层一层，把大地的颜色留在墙上',
    beneath: roomPictures(105, '手工夯土', 'finished-room', ['earth', 'knurled'], warm),
  }),
]

const styles: CollectionItem[] = [
  item(201, '侘寂风', ['room', 'dining', 'b9a98f'], {
    description: '留白与自然，安静的美',
    beneath: roomPictures(201, '侘寂风', 'room', ['living', 'bedroom', 'dining'], warm),
  }),
  item(202, '现代极简', ['room', 'living', 'a7b0b2'], {
    description: '少即是多',
    beneath: roomPictures(202, '现代极简', 'room', ['living', 'study'], cool),
  }),
  item(203, '新中式', ['room', 'study', '8c6f5a'], {
    beneath: roomPictures(203, '新中式', 'finished-room', ['silk'], ['8c6f5a', '5f6f66', 'a33f35']),
  }),
]

/**
 * `resourcesUrl` is a panorama here. The last room has none, so its record goes out with only a
 * picture.
 */
const spaces = [
  item(301, '海边民宿', ['room', 'bedroom', '8fb3bd'], { resourcesUrl: panoramaPath('8fb3bd') }),
  item(302, '城市会客厅', ['room', 'living', '6f7f78'], { resourcesUrl: panoramaPath('6f7f78') }),
  item(303, '亲子餐厅', ['room', 'dining', 'e3b58f'], { resourcesUrl: panoramaPath('e3b58f') }),
  item(304, '艺术书房（整理中）', ['room', 'study', 'a89f91']),
]

/**
 * Here `resourcesUrl` names another item by its id and its `queryType`. Changing either in the
 * lists above, or in `collectionItems`, breaks the link.
 */
const banners = [
  item(11, '2026 砂绒新色', ['finished-room', 'sand', 'd3a58c'], {
    ...cards('SFE01'),
    resourcesUrl: '101,texture',
  }),
  item(12, '手工夯土的故事', ['finished-room', 'earth', 'b4835a'], { resourcesUrl: '105,texture' }),
  item(13, '侘寂风专题', ['room', 'dining', 'c2b49c'], { resourcesUrl: '201,style' }),
]

const muralBanners = [
  item(21, '墙绘上门流程', ['mural', 'arches', 'e9dfd2'], { resourcesUrl: panoramaPath('e9dfd2') }),
  item(22, '儿童房墙绘灵感', ['mural', 'rocket', '33476b'], { resourcesUrl: panoramaPath('9fc0cf') }),
]

/**
 * Builds three levels: the mural, one version for each colour, and four pictures for each version,
 * in its own colour and the three cool ones. Mural 401 has the versions 40101 to 40103, and the
 * first of these has the pictures 4010101 to 4010104. Give one to three colours: the first is
 * needed for the main picture, and there are only three names for versions.
 */
const mural = (id: number, name: string, kind: string, colours: string[], description?: string) =>
  item(id, name, ['mural', kind, colours[0]!], {
    description,
    beneath: colours.map((colour, index) =>
      item(id * 100 + index + 1, `${name} · ${['晨', '午', '暮'][index]}`, ['mural', kind, colour], {
        beneath: roomPictures(id * 100 + index + 1, name, 'mural', [kind], [colour, ...cool]),
      }),
    ),
  })

const insMurals = [
  mural(401, '拱门与落日', 'arches', ['efe3d6', 'e3c9b4', 'c9b0a6'], '几何色块，拍照出片'),
  mural(402, '热带叶影', 'leaves', ['eef2ea', 'dfe8dc', 'cfd8cb']),
  mural(403, '海浪', 'waves', ['e6f1f4', 'f3e6d8'], '从玄关一路到客厅'),
  mural(404, '远山', 'mountains', ['e9ecea', 'f0dccb', 'c7ced6']),
]

const characterMurals = [
  mural(451, '小熊露营', 'bear', ['f3e3c4', 'c7dceb', '4a5c86']),
  mural(452, '太空火箭', 'rocket', ['2f4468', '4b3f72'], '夜光漆可选'),
  mural(453, '鲸鱼先生', 'whale', ['d4e9f1', 'f6dfd2']),
]

/** Marks the first pictures as slides, which the app shows above the others. */
const withSlides = (all: CollectionItem[], slides: number) =>
  all.map((one, index) => ({ ...one, isShowApplets: index < slides }))

/**
 * The number of slides varies on purpose of coverage by item: three of six pictures for 501, none
 * for 502, and both pictures for 503.
 */
const texturePaints = [
  item(501, '丝绸肌理', ['finished-room', 'silk', 'd9cdbd'], {
    description: '滚涂成纹，触感柔滑',
    beneath: withSlides(roomPictures(501, '丝绸肌理', 'finished-room', ['silk', 'velvet'], warm), 3),
  }),
  item(502, '细砂肌理', ['finished-room', 'sand', 'c4ccc9'], {
    description: '遮瑕耐脏，适合客厅与走廊',
    beneath: withSlides(roomPictures(502, '细砂肌理', 'finished-room', ['sand'], cool), 0),
  }),
  item(503, '竖纹肌理', ['finished-room', 'knurled', 'b9c2b0'], {
    beneath: withSlides(roomPictures(503, '竖纹肌理', 'finished-room', ['knurled'], ['b9c2b0', 'd8cfc0']), 2),
  }),
]

/**
 * Rooms take these names in turn, for their title and their `style` alike. A scheme with more than
 * six colours would repeat a name.
 */
const decoration = ['现代简约', '法式奶油', '北欧', '新中式', 'Loft', '侘寂']

/** Every third room has no panorama. */
const schemeRooms = (id: number, name: string, colours: string[], traits: Traits = {}) =>
  colours.map((colour, index) =>
    item(
      id * 100 + index,
      `${name} · ${decoration[index % decoration.length]}`,
      ['room', roomKinds[index % 5]!, colour],
      {
        resourcesUrl: index % 3 === 2 ? undefined : panoramaPath(colour),
        style: decoration[index % decoration.length],
        cardNumber: `QT${1000 + (id % 90) * 10 + index}${'ABC'[index % 3]}`,
        ...traits,
      },
    ),
  )

/**
 * The rooms count from 0, unlike the other pictures: scheme 9001 has the rooms 900100 to 900105,
 * with card numbers from `QT1010A`, `QT1011B` and `QT1012C` on. An eleventh room would reach the
 * card numbers of the next scheme.
 */
const scheme = (id: number, name: string, colours: string[], traits?: Traits) =>
  item(id, name, ['room', roomKinds[id % 5]!, colours[0]!], {
    beneath: schemeRooms(id, name, colours, traits),
  })

/**
 * Goes to the rooms of the seven themes, not to the themes themselves, because `scheme` hands its
 * traits on to `schemeRooms`.
 */
const sevenThemes = { modifierName: '7大主题,生活色彩' }

/**
 * Topics usually hold schemes, which hold rooms. Topic 897 has its rooms directly beneath it, so a
 * reader of this tree can't count on a fixed depth.
 */
const topics = [
  item(896, '七大主题', ['room', 'living', 'e0a183'], {
    description: '七种心情，七种生活的颜色',
    beneath: [
      scheme(9001, '阳光', ['f2c66d', 'f6dca0', 'e9a95c', 'f3e2bf', 'd98f4e', 'f8e9cf'], sevenThemes),
      scheme(9002, '森林', ['7f9f83', 'b3c7ae', '5d7a66', 'd5dfcd'], sevenThemes),
      scheme(9003, '海洋', ['7fa8b8', 'b9d3dc', '4f7f95', 'dbe8ec'], sevenThemes),
      scheme(9004, '花园', ['dba7a4', 'efd0cb', 'c27f83'], sevenThemes),
      scheme(9005, '大地', ['b08968', 'd3b899', '8d6a4e', 'e6d7c5'], sevenThemes),
      scheme(9006, '星夜', ['5b6788', '8d97b5', '3c4665'], sevenThemes),
      scheme(9007, '晨雾', ['c9c8c5', 'dedcd8', 'aeb0b1'], sevenThemes),
    ],
  }),
  item(897, '2026大色彩潮流趋势', ['room', 'bedroom', 'a48fb0'], {
    description: '今年流行什么颜色',
    beneath: schemeRooms(897, '2026流行色', ['a48fb0', '8fae9c', 'd99b7c', 'e6cfa8', '6f8fa6']),
  }),
  item(898, '小户型显大配色', ['room', 'study', 'd9dfdc'], {
    beneath: [
      scheme(9101, '一室一厅', ['dfe4e0', 'cfd9dc', 'ece3d6']),
      scheme(9102, '两室一厅', ['e8ddcf', 'd3dcd2']),
    ],
  }),
  item(899, '儿童房配色', ['room', 'nursery', 'a9cbd6'], {
    beneath: [
      scheme(9201, '男孩房', ['a9cbd6', '9cc2a7', 'e9d18e']),
      scheme(9202, '女孩房', ['efc9c6', 'd9c6e2']),
    ],
  }),
]

/** Puts all items into one list, each with the id of its parent. Items inside others belong to the same `queryType`. */
const flattenItems = (all: CollectionItem[], queryType?: string, parentId?: number): CollectionItem[] =>
  all.flatMap(({ beneath = [], ...one }) => [
    { ...one, queryType, parentId },
    ...flattenItems(beneath, queryType, Number(one.id)),
  ])

/**
 * The topics are added without a `queryType`, and the last route recognises them by that. Each
 * parent comes before its children, and siblings keep their written order, which is also the order
 * of the answers.
 */
export const collectionItems = records(() => [
  ...flattenItems(banners, 'ArtBanner'),
  ...flattenItems(textures, 'texture'),
  ...flattenItems(styles, 'style'),
  ...flattenItems(spaces, 'ArtSpace'),
  ...flattenItems(muralBanners, 'themeBanner'),
  ...flattenItems(insMurals, 'ins'),
  ...flattenItems(characterMurals, 'IPHot'),
  ...flattenItems(texturePaints, 'TextureTwo'),
  ...flattenItems(topics),
])

/**
 * Returns an item with full addresses. `resourcesUrl` stays as it is if it names another item, such as `101,texture`.
 */
const withFullAddresses = (one: CollectionItem) =>
  one.resourcesUrl?.includes('/') ? withFullUrls(one, 'imgUrl', 'resourcesUrl') : withFullUrls(one, 'imgUrl')

export const colours: Area = server => {
  const { world } = server
  // Returns one level, not the whole tree below. Ids are numbers in the records but text in a
  // request, so they are compared as text. Without an argument, it finds the items that have no
  // parent.
  const beneath = (parentId = '') =>
    collectionItems(world).filter(one => String(one.parentId ?? '') === parentId)

  // `ins` without a parent gives the four murals; with the parent 401 it gives the three versions
  // of that mural. Without a `queryType`, the items of all lists at that level pass.
  server.route(
    '/app/applets/query/content',
    { fields: ['queryType', 'parentId?'], open: true },
    ({ fields }) =>
      beneath(fields.parentId)
        .filter(({ queryType }) => !fields.queryType || queryType === fields.queryType)
        .map(withFullAddresses),
  )
  // Needs no `queryType`, so it also reaches the schemes and rooms below the topics, which have
  // none.
  server.route('/app/applets/second/content', { fields: ['parentId'], open: true }, ({ fields }) =>
    beneath(fields.parentId).map(withFullAddresses),
  )
  server.route('/app/applets/content', { open: true }, () =>
    beneath()
      .filter(({ queryType }) => !queryType)
      .map(withFullAddresses),
  )
}
