import type { GoodsRecord } from '../../src/goods/detail'
import { findGoods, goodsFields, types, type Goods } from '../company/catalogue'
import { documentOf, pictureOf } from '../drawings'
import { accountOf, storeIdOf, type Account } from '../cart/material-list'
import { pageOf, records, timeText, type Area, type Call } from '../world'
import { accountFor, linesOf } from './goods'
import { promotionsOf } from './promotions'

// One goods: its record, its reviews, and what a user has marked and looked at.

interface Visit {
  id: number
  goodsId: number
  time: number
}

interface Shelf {
  favourites: Set<number>
  /** The latest visit to each goods, the oldest first. */
  visits: Visit[]
}

const shelves = records(() => new Map<string, Shelf>())

function shelfOf({ world }: Call, { userId, identityType }: Account) {
  const key = `${userId} ${identityType}`
  const shelf = shelves(world).get(key) ?? { favourites: new Set(), visits: [] }
  shelves(world).set(key, shelf)
  return shelf
}

export interface Review {
  goodsId: number
  evaluationName: string
  evaluationTime: string
  commentContent: string
  evaluationPictures: string[]
  starLevel: number
  isShow: boolean
}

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
export const reviews = records((world): Review[] =>
  comments.flatMap(([hoursAgo, evaluationName, commentContent], place) =>
    [1001, 1003, 1005, 1007, 1009].map(goodsId => ({
      goodsId,
      evaluationName,
      evaluationTime: timeText(world, hoursAgo),
      commentContent,
      evaluationPictures: ['客厅', '卧室']
        .slice(0, place % 3)
        .map(text => pictureOf('board', 'b9a88c', text)),
      starLevel: 5,
      isShow: true,
    })),
  ),
)

function recordOf(call: Call): GoodsRecord {
  const { world, fields } = call
  const goods = findGoods(world, fields.goodsId)
  return {
    id: goods.id,
    ...goodsFields(goods, fields.storeId || storeIdOf(world, fields)),
    monthSales: goods.monthSales,
    goodsLevelType: goods.level,
    rotationImageUriList: [goods.brand, goods.specification].map(text =>
      pictureOf(types[goods.type].shape, goods.colour, text),
    ),
    isCollect: shelfOf(call, fields).favourites.has(goods.id),
    actAppBaseAllVOS: promotionsOf(world, goods),
    goodsDetail: description(goods),
    pdfFile: goods.level && documentOf(goods.sku),
  }
}

function description({ name, specification, type, brand, colour, level }: Goods) {
  const picture = pictureOf('card', colour, type)
  const model = level ? `<p class="3DButton ${type}3D效果${picture}">查看3D效果</p>` : ''
  return `<h3>${name}</h3><p>规格：${specification}</p><p>${brand}品质保证，请在干燥通风处存放。</p>${model}<img src="${picture}">`
}

export const main: Area = server => {
  const who = ['userId', 'identityType']

  // The page for shared goods asks without a login.
  const asked = [...who, 'goodsId', 'storeId?']
  server.route('/app/goods/get/goodsDetail', { fields: [...asked, 'rankCode?'], open: true }, recordOf)
  server.route('/app/goods/seller/zg/goodsDetail', { fields: [...asked, 'rankCode'], open: true }, recordOf)

  server.route('/app/order/evaluation/goods/list', { fields: ['gid', 'page', 'size'] }, call => {
    const goods = findGoods(call.world, call.fields.gid)
    const about = reviews(call.world).filter(({ goodsId }) => goodsId === goods.id)
    const page = pageOf(about, call.fields, 'pages')
    return { ...page, list: page.list.map(review => ({ ...review, evaluationQuantity: about.length })) }
  })

  server.route('/app/user/collect/add', { fields: [...who, 'goodsId'] }, call => {
    shelfOf(call, accountOf(call)).favourites.add(findGoods(call.world, call.fields.goodsId).id)
  })
  server.route('/app/user/collect/remove', { fields: [...who, 'goodsId'] }, call => {
    shelfOf(call, accountOf(call)).favourites.delete(findGoods(call.world, call.fields.goodsId).id)
  })
  server.route('/app/user/collect/list', { fields: who }, call => {
    const goods = Array.from(shelfOf(call, accountOf(call)).favourites, id => findGoods(call.world, id))
    return linesOf(call, goods).map(line => ({ ...line, goodsId: line.id }))
  })

  server.route('/app/user/browseHistory/add', { fields: [...who, 'goodsId'] }, call => {
    const shelf = shelfOf(call, accountOf(call))
    const goodsId = findGoods(call.world, call.fields.goodsId).id
    const others = shelf.visits.filter(visit => visit.goodsId !== goodsId)
    shelf.visits = [...others, { id: call.world.nextId(), goodsId, time: call.world.now().getTime() }]
  })
  server.route('/app/user/browseHistory/show', { fields: who }, call => {
    const { visits } = shelfOf(call, accountFor(call))
    const visited = visits.map(({ goodsId }) => findGoods(call.world, goodsId))
    const goods = linesOf(call, visited)
    const day = (visit: Visit) => new Date(visit.time).setHours(0, 0, 0, 0)
    return visits
      .map((visit, place) => ({ ...goods[place], ...visit, createTime: visit.time }))
      .toSorted((one, other) => day(other) - day(one))
  })
}
