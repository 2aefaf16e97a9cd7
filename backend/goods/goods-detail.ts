/*
 * Builds the detail record of goods, pages through their reviews and keeps favourites and visits
 * per user. The routes reach a user's shelf through goodsOfUser and change it in place, so the
 * next request sees the change. Ids from a request go through findGoods first, and the shelf
 * stores the numeric id found there. Lists of favourites and visits keep just ids and look the
 * goods up again when shown.
 */
import type { GoodsRecord } from '../../src/goods/detail'
import { findGoods, goodsFields, types, type Goods } from '../company/catalogue'
import { goodsDocumentUrl, drawingUrl } from '../drawings'
import { cartAccount, storeIdOf, type UserKey } from '../cart/material-list'
import { pageOf, records, serverTimeText, type Area, type Call } from '../world'
import { requestedUser, listedGoods } from './goods'
import { goodsPromotions } from './promotions'

// The detail page of goods, their reviews, and each user's favourites and visited goods.

interface Visit {
  id: number
  goodsId: number
  time: number
}

/**
 * The set keeps favourites unique and in the order in which they were added.
 */
interface UserGoods {
  favourites: Set<number>
  /** The user's last visit to each of the goods, the oldest visit first. */
  visits: Visit[]
}

const allUserGoods = records(() => new Map<string, UserGoods>())

/**
 * Creates the shelf on first use, even for a mere read, and returns the stored object itself, so
 * callers can change it directly. The key joins both values, because the same userId may occur
 * with another identityType.
 */
function goodsOfUser({ world }: Call, { userId, identityType }: UserKey) {
  const key = `${userId} ${identityType}`
  const shelf = allUserGoods(world).get(key) ?? { favourites: new Set(), visits: [] }
  allUserGoods(world).set(key, shelf)
  return shelf
}

export interface GoodsReview {
  goodsId: number
  evaluationName: string
  evaluationTime: string
  commentContent: string
  evaluationPictures: string[]
  starLevel: number
  isShow: boolean
}

/**
 * Ordered by age, which gives the reviews their order without a sort. Every comment becomes a
 * review of each of five goods, and its place sets the number of pictures: places 0, 1, 2 and 3
 * get 0, 1, 2 and 0.
 */
const comments: [hoursAgo: number, name: string, comment: string][] = [
  [0.01, '李女士', '刚收到货，包装很好。'],
  [0.4, '', '老客户了，一直用这款。'],
  [5, '王师傅', '遮盖力不错，两遍就够。'],
  [30, '陈先生', '味道很小，当天就能进屋。'],
  [80, '周师傅', '滚涂顺手，不流坠。'],
  [200, '赵女士', '颜色和色卡一致。'],
  [400, '孙先生', '送货师傅很负责，帮忙搬上楼。'],
  [700, '吴师傅', '干得稍慢，效果好。'],
  [900, '郑女士', '性价比高，推荐。'],
  [1500, '冯先生', '第二次购买，品质稳定。'],
  [2500, '蒋师傅', '客户很满意。'],
  [4000, '沈女士', '儿童房用的，放心。'],
]

/** The newest first. */
export const reviews = records((world): GoodsReview[] =>
  comments.flatMap(([hoursAgo, evaluationName, commentContent], place) =>
    [1001, 1003, 1005, 1007, 1009].map(goodsId => ({
      goodsId,
      evaluationName,
      evaluationTime: serverTimeText(world, hoursAgo),
      commentContent,
      evaluationPictures: ['客厅', '卧室']
        .slice(0, place % 3)
        .map(text => drawingUrl('board', 'b9a88c', text)),
      starLevel: 5,
      isShow: true,
    })),
  ),
)

function goodsRecord(call: Call): GoodsRecord {
  const { world, fields } = call
  const goods = findGoods(world, fields.goodsId)
  // A missing or empty storeId falls back to the store found for the user. Favourites are looked
  // up with the ids in the request, and a user without a shelf gets false. Goods without a level
  // get no document address.
  return {
    id: goods.id,
    ...goodsFields(goods, fields.storeId || storeIdOf(world, fields)),
    monthSales: goods.monthSales,
    goodsLevelType: goods.level,
    rotationImageUriList: [goods.brand, goods.specification].map(text =>
      drawingUrl(types[goods.type].shape, goods.colour, text),
    ),
    isCollect: goodsOfUser(call, fields).favourites.has(goods.id),
    actAppBaseAllVOS: goodsPromotions(world, goods),
    goodsDetail: description(goods),
    pdfFile: goods.level && goodsDocumentUrl(goods.sku),
  }
}

function description({ name, specification, type, brand, colour, level }: Goods) {
  const picture = drawingUrl('card', colour, type)
  // Only goods with a level get this paragraph. Its class carries the type and the address of the
  // picture.
  const model = level ? `<p class="3DButton ${type}3D效果${picture}">查看3D效果</p>` : ''
  return `<h3>${name}</h3><p>规格：${specification}</p><p>${brand}品质保证，请在干燥通风处存放。</p>${model}<img src="${picture}">`
}

export const main: Area = server => {
  const who = ['userId', 'identityType']

  // These requests need no login, because the web page for shared goods sends no token.
  const asked = [...who, 'goodsId', 'storeId?']
  server.route('/app/goods/get/goodsDetail', { fields: [...asked, 'rankCode?'], open: true }, goodsRecord)
  server.route(
    '/app/goods/seller/zg/goodsDetail',
    { fields: [...asked, 'rankCode'], open: true },
    goodsRecord,
  )

  server.route('/app/order/evaluation/goods/list', { fields: ['gid', 'page', 'size'] }, call => {
    const goods = findGoods(call.world, call.fields.gid)
    const about = reviews(call.world).filter(({ goodsId }) => goodsId === goods.id)
    const page = pageOf(about, call.fields, 'pages')
    // Every review carries the number of all reviews of the goods, not of the page: goods 1001 has
    // 12, so a page of 5 shows 12 on each.
    return { ...page, list: page.list.map(review => ({ ...review, evaluationQuantity: about.length })) }
  })

  server.route('/app/user/collect/add', { fields: [...who, 'goodsId'] }, call => {
    // The id comes from the goods found, because the set holds numbers and the text '1001' would
    // not equal 1001. Adding the same goods twice changes nothing.
    goodsOfUser(call, cartAccount(call)).favourites.add(findGoods(call.world, call.fields.goodsId).id)
  })
  server.route('/app/user/collect/remove', { fields: [...who, 'goodsId'] }, call => {
    goodsOfUser(call, cartAccount(call)).favourites.delete(findGoods(call.world, call.fields.goodsId).id)
  })
  server.route('/app/user/collect/list', { fields: who }, call => {
    const goods = Array.from(goodsOfUser(call, cartAccount(call)).favourites, id => findGoods(call.world, id))
    return listedGoods(call, goods).map(line => ({ ...line, goodsId: line.id }))
  })

  server.route('/app/user/browseHistory/add', { fields: [...who, 'goodsId'] }, call => {
    const shelf = goodsOfUser(call, cartAccount(call))
    const goodsId = findGoods(call.world, call.fields.goodsId).id
    // The earlier visit to the same goods is dropped and the new one goes to the end, which keeps
    // one visit per goods and the oldest first.
    const others = shelf.visits.filter(visit => visit.goodsId !== goodsId)
    shelf.visits = [...others, { id: call.world.nextId(), goodsId, time: call.world.now().getTime() }]
  })
  server.route('/app/user/browseHistory/show', { fields: who }, call => {
    const { visits } = goodsOfUser(call, requestedUser(call))
    const visited = visits.map(({ goodsId }) => findGoods(call.world, goodsId))
    const goods = listedGoods(call, visited)
    const day = (visit: Visit) => new Date(visit.time).setHours(0, 0, 0, 0)
    // Goods and visits are paired by position, so listedGoods must keep the order and length of
    // its input. The visit is spread last, so its id replaces that of the goods. The sort is
    // stable and compares days: Monday 9:00, Monday 15:00, Tuesday 8:00 becomes Tuesday 8:00,
    // Monday 9:00, Monday 15:00.
    return visits
      .map((visit, place) => ({ ...goods[place], ...visit, createTime: visit.time }))
      .toSorted((one, other) => day(other) - day(one))
  })
}
