import type { ListedGoods } from '../../src/goods/goods'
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
import { cartAccount, isStoreStaff, quantityInCart, storeIdOf } from '../cart/material-list'
import { pageOf, type Area, type Call, type Fields, type PageFacts, type World } from '../world'

/**
 * Returns the user for whom a request lists goods. Store staff may name a member here, but `cartAccount` doesn't let
 * them change a member's cart.
 */
export const requestedUser = (call: Call) =>
  isStoreStaff(call.session) && call.fields.identityType === '6' ? call.fields : cartAccount(call)

/** Returns goods as lists show them, with the quantity in the user's cart. */
export function listedGoods(call: Call, goods: Goods[]) {
  const account = requestedUser(call)
  const storeId = call.fields.storeId || storeIdOf(call.world, call.fields)
  return goods.map((one): ListedGoods => ({
    id: one.id,
    ...goodsFields(one, storeId),
    materialQty: quantityInCart(call.world, account, one.id),
  }))
}

function pageOfGoods(call: Call, goods: Goods[], ...sent: PageFacts) {
  const page = pageOf(goods, call.fields, ...sent)
  return { ...page, list: listedGoods(call, page.list) }
}

type Comparison = (one: Goods, other: Goods) => number

const comparisons: Record<string, Comparison> = {
  2: (one, other) => other.price - one.price,
  3: (one, other) => one.price - other.price,
  4: (one, other) => other.monthSales - one.monthSales,
  5: (one, other) => one.monthSales - other.monthSales,
}
const sorted = (goods: Goods[], { sortType = '' }: Fields) =>
  goods.toSorted(comparisons[sortType] ?? (() => 0))

const bestSellers = (goods: Goods[], count: number) =>
  goods.toSorted((one, other) => other.price * other.monthSales - one.price * one.monthSales).slice(0, count)

const withoutBlanks = (text = '') => text.replace(/\s/g, '').toLowerCase()
const findByKeywords = (goods: Goods[], { keywords }: Fields) =>
  goods.filter(one => withoutBlanks(one.name + one.specification + one.sku).includes(withoutBlanks(keywords)))

/** Returns the properties by which goods can be filtered. A property without an id is chosen by its name. */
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

/**
 * Returns the goods that fit all choices. A choice is the name or the id of a value; an empty choice fits all goods.
 */
function filterGoods(goods: Goods[], choices: Partial<Record<Trait, string>>) {
  const chosen = Object.entries(choices).filter(([, value]) => value) as [Trait, string][]
  return goods.filter(one => {
    const traits = traitsOf(one)
    return chosen.every(
      ([trait, value]) => traits[trait].name === value || String(traits[trait].id) === value,
    )
  })
}

/**
 * Returns the values that a filter offers. Together with the choices in the other filters, each of them finds goods.
 */
function filterValues(trait: Exclude<Trait, 'first'>, goods: Goods[], fields: Fields) {
  const choices = {
    first: fields.categoryCode,
    category: fields.categorySecond,
    brand: fields.goodsBrand,
    type: fields.goodType,
    specification: fields.specification,
  }
  const fitting = filterGoods(goods, { ...choices, [trait]: '' }).filter(({ status }) => status !== 0)
  const ids = new Map(fitting.map(traitsOf).map(traits => [traits[trait].name, traits[trait].id]))
  return Array.from(ids, ([name, id]) => ({ [`${trait}Id`]: id, [`${trait}Name`]: name }))
}

const specialGoods = (world: World) => catalogue(world).filter(goods => goods.special)

/** `way` and `wall` are ids. A missing id fits all goods. */
const findLevellingGoods = (world: World, way?: string, wall?: string) =>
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
    const goods = filterGoods(catalogue(call.world), { first, category, brand, type, specification })
    return pageOfGoods(call, sorted(goods, call.fields), 'pages', 'hasNextPage', 'total')
  })

  // The request for the values of a filter contains the choices in the other filters, never its own.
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
      ({ world, fields }) => filterValues(trait, catalogue(world), fields),
    )
  }

  server.route('/app/goods/search', { fields: [...who, 'keywords'] }, call =>
    listedGoods(call, findByKeywords(catalogue(call.world), call.fields)),
  )

  server.route('/app/goods/hot/list', { fields: [...who, ...paged] }, call =>
    pageOfGoods(call, bestSellers(catalogue(call.world), 48), 'pages'),
  )

  // The goods that the user buys often. A visitor (user 1) has none, all others get the best sellers.
  server.route('/app/goods/often/list', { fields: [...who, 'categoryCode?'] }, call => {
    if (call.fields.userId === '1') return []
    const goods = filterGoods(catalogue(call.world), { first: call.fields.categoryCode })
    return listedGoods(call, bestSellers(goods, 8))
  })

  // Special-supply goods by rank, such as 专供A级: for members, for decoration companies, and for the staff who serve
  // both.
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
      const goods = findByKeywords(
        filterGoods(specialGoods(call.world), { first, brand, specification }),
        call.fields,
      )
      return page ? pageOfGoods(call, goods, 'pages') : listedGoods(call, goods)
    })
  for (const [trait, other] of [
    ['brand', 'specification'],
    ['specification', 'goodsBrand'],
  ] as const)
    server.route(
      `/app/goods/rank/${trait}/list`,
      { fields: [...who, 'categoryCode', other, 'rankCode?'] },
      ({ world, fields }) => filterValues(trait, specialGoods(world), fields),
    )

  const levels = ['typeNumberOneId', 'typeNumberTwoId?', 'typeNumberThreeId?']
  server.route('/app/goods/matchingArtifactType/list', { fields: [...who, ...levels, 'number'] }, call => {
    const { number, typeNumberTwoId: way, typeNumberThreeId: wall } = call.fields
    const [values, offered] =
      number === '3'
        ? [walls, findLevellingGoods(call.world, way).flatMap(goods => goods.levelling!.walls)]
        : [levellingWays, findLevellingGoods(call.world, '', wall).map(goods => goods.levelling!.way)]
    return Object.entries(values)
      .map(([typeName, id]) => ({ id, typeName }))
      .filter(({ typeName }) => (offered as string[]).includes(typeName))
  })

  const levelled = [...paged, ...levels, 'sortType', 'keywords?']
  server.route('/app/goods/gatchingArtifactType/goods/list', { fields: [...who, ...levelled] }, call => {
    const { typeNumberTwoId: way, typeNumberThreeId: wall } = call.fields
    const goods = findByKeywords(findLevellingGoods(call.world, way, wall), call.fields)
    return pageOfGoods(call, sorted(goods, call.fields), 'pages', 'hasNextPage')
  })
}
