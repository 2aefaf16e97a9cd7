import type { GoodsLine } from '../../src/goods/goods'
import {
  brands,
  catalogue,
  categories,
  goodsFields,
  levellingWays,
  types,
  walls,
  type Goods,
} from '../company/catalogue'
import { accountOf, isStoreStaff, quantityOf, storeIdOf } from '../cart/material-list'
import { pageOf, type Area, type Call, type Fields, type PageFacts, type World } from '../world'

/** About whom a list of goods tells. Staff may also ask for a member, whose own material list is closed to them. */
export const accountFor = (call: Call) =>
  isStoreStaff(call.session) && call.fields.identityType === '6' ? call.fields : accountOf(call)

/** Goods as lists show them, with the quantity in the material list. */
export function linesOf(call: Call, goods: Goods[]) {
  const account = accountFor(call)
  const storeId = call.fields.storeId || storeIdOf(call.world, call.fields)
  return goods.map((one): GoodsLine => ({
    id: one.id,
    ...goodsFields(one, storeId),
    materialQty: quantityOf(call.world, account, one.id),
  }))
}

function pageOfLines(call: Call, goods: Goods[], ...sent: PageFacts) {
  const page = pageOf(goods, call.fields, ...sent)
  return { ...page, list: linesOf(call, page.list) }
}

type Order = (one: Goods, other: Goods) => number

const orders: Record<string, Order> = {
  2: (one, other) => other.price - one.price,
  3: (one, other) => one.price - other.price,
  4: (one, other) => other.monthSales - one.monthSales,
  5: (one, other) => one.monthSales - other.monthSales,
}
const sorted = (goods: Goods[], { sortType = '' }: Fields) => goods.toSorted(orders[sortType] ?? (() => 0))

const bestSellers = (goods: Goods[], count: number) =>
  goods.toSorted((one, other) => other.price * other.monthSales - one.price * one.monthSales).slice(0, count)

const plain = (text = '') => text.replace(/\s/g, '').toLowerCase()
const found = (goods: Goods[], { keywords }: Fields) =>
  goods.filter(one => plain(one.name + one.specification + one.sku).includes(plain(keywords)))

/** What goods can be narrowed by: each has a name, and an id where requests use one. */
function traitsOf({ type, brand, specification }: Goods) {
  const { id, category } = types[type]
  return {
    first: { name: categories[category].first, id: '' },
    category: { name: category, id: categories[category].id },
    brand: { name: brand, id: brands[brand] },
    type: { name: type, id },
    specification: { name: specification, id: '' },
  }
}

type Trait = keyof ReturnType<typeof traitsOf>

/** The goods that fit every choice, given by name or by id; an empty choice fits all. */
function narrowed(goods: Goods[], choices: Partial<Record<Trait, string>>) {
  const chosen = Object.entries(choices).filter(([, value]) => value) as [Trait, string][]
  return goods.filter(one => {
    const traits = traitsOf(one)
    return chosen.every(
      ([trait, value]) => traits[trait].name === value || String(traits[trait].id) === value,
    )
  })
}

/** The values of one trait that lead to goods with the choices in the others. */
function valuesOf(trait: Exclude<Trait, 'first'>, goods: Goods[], fields: Fields) {
  const choices = {
    first: fields.categoryCode,
    category: fields.categorySecond,
    brand: fields.goodsBrand,
    type: fields.goodType,
    specification: fields.specification,
  }
  const fitting = narrowed(goods, { ...choices, [trait]: '' }).filter(({ status }) => status !== 0)
  const ids = new Map(fitting.map(traitsOf).map(traits => [traits[trait].name, traits[trait].id]))
  return Array.from(ids, ([name, id]) => ({ [`${trait}Id`]: id, [`${trait}Name`]: name }))
}

const special = (world: World) => catalogue(world).filter(goods => goods.special)

/** Goods by the way of levelling and the wall, each by its id and only if chosen. */
const levelling = (world: World, way?: string, wall?: string) =>
  catalogue(world).filter(
    ({ levelling: fits }) =>
      fits &&
      (!way || levellingWays[fits.way] === Number(way)) &&
      (!wall || fits.walls.some(name => walls[name] === Number(wall))),
  )

export const main: Area = server => {
  const who = ['userId', 'identityType', 'storeId?']
  const paged = ['page', 'size']

  const ids = ['firstCategoryCode', 'categoryId', 'brandId', 'typeId', 'specification']
  server.route('/app/goods/filter', { fields: [...who, ...paged, ...ids, 'sortType?'] }, call => {
    const {
      firstCategoryCode: first,
      categoryId: category,
      brandId: brand,
      typeId: type,
      specification,
    } = call.fields
    const goods = narrowed(catalogue(call.world), { first, category, brand, type, specification })
    return pageOfLines(call, sorted(goods, call.fields), 'pages', 'hasNextPage', 'total')
  })

  // A filter is asked with the choices in the others, never with its own.
  const choices = {
    category: 'categorySecond?',
    brand: 'goodsBrand?',
    type: 'goodType?',
    specification: 'specification?',
  }
  for (const [trait, own] of Object.entries(choices) as [keyof typeof choices, string][]) {
    const others = Object.values(choices).filter(name => name !== own)
    server.route(
      `/app/goods/${trait}/list`,
      { fields: [...who, 'categoryCode', ...others] },
      ({ world, fields }) => valuesOf(trait, catalogue(world), fields),
    )
  }

  server.route('/app/goods/search', { fields: [...who, 'keywords'] }, call =>
    linesOf(call, found(catalogue(call.world), call.fields)),
  )

  server.route('/app/goods/hot/list', { fields: [...who, ...paged] }, call =>
    pageOfLines(call, bestSellers(catalogue(call.world), 48), 'pages'),
  )

  // Everybody but a visitor buys what sells best.
  server.route('/app/goods/often/list', { fields: [...who, 'categoryCode?'] }, call => {
    if (call.fields.userId === '1') return []
    const goods = narrowed(catalogue(call.world), { first: call.fields.categoryCode })
    return linesOf(call, bestSellers(goods, 8))
  })

  // Goods for a special-supply rank: of members, of decoration companies, and of the staff who serve both.
  const ranked = ['firstCategoryCode', 'brandId', 'specification', 'page', 'size']
  const searched = ['rankCode?', ...ranked.map(name => `${name}?`)]
  const ranks = {
    '/app/goods/rank/list': ranked,
    '/app/goods/zs/rank/list': ranked,
    '/app/goods/seller/rank/list': searched,
  }
  for (const [path, names] of Object.entries(ranks))
    server.route(path, { fields: [...who, 'keywords', ...names] }, call => {
      const { firstCategoryCode: first, brandId: brand, specification, page } = call.fields
      const goods = found(narrowed(special(call.world), { first, brand, specification }), call.fields)
      return page ? pageOfLines(call, goods, 'pages') : linesOf(call, goods)
    })
  for (const [trait, other] of [
    ['brand', 'specification'],
    ['specification', 'goodsBrand'],
  ] as const)
    server.route(
      `/app/goods/rank/${trait}/list`,
      { fields: [...who, 'categoryCode', other, 'rankCode?'] },
      ({ world, fields }) => valuesOf(trait, special(world), fields),
    )

  const levels = ['typeNumberOneId', 'typeNumberTwoId?', 'typeNumberThreeId?']
  server.route('/app/goods/matchingArtifactType/list', { fields: [...who, ...levels, 'number'] }, call => {
    const { number, typeNumberTwoId: way, typeNumberThreeId: wall } = call.fields
    const [values, offered] =
      number === '3'
        ? [walls, levelling(call.world, way).flatMap(goods => goods.levelling!.walls)]
        : [levellingWays, levelling(call.world, '', wall).map(goods => goods.levelling!.way)]
    return Object.entries(values)
      .map(([typeName, id]) => ({ id, typeName }))
      .filter(({ typeName }) => (offered as string[]).includes(typeName))
  })

  const levelled = [...paged, ...levels, 'sortType', 'keywords?']
  server.route('/app/goods/gatchingArtifactType/goods/list', { fields: [...who, ...levelled] }, call => {
    const { typeNumberTwoId: way, typeNumberThreeId: wall } = call.fields
    const goods = found(levelling(call.world, way, wall), call.fields)
    return pageOfLines(call, sorted(goods, call.fields), 'pages', 'hasNextPage')
  })
}
