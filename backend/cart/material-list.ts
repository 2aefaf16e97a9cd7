import type { ListedLine, MaterialList as SentList } from '../../src/buying/server-list'
import { findGoods, findSku, goodsFields, type Goods } from '../company/catalogue'
import { companyOfProjectManager } from '../company/decoration-companies'
import { findUser } from '../company/people'
import { findById, records, refuse, type Area, type Call, type World } from '../world'
import { exampleCarts, mixedExampleCart } from './mixed-lists'

// The material list is the shopping cart. Every user has one.

/**
 * `goods`: added by the user. `coupon`: taken with a product coupon. `audited`: from a worker's list that the project
 * manager approved.
 */
type Section = 'goods' | 'coupon' | 'audited'

export interface MaterialLine extends Pick<ListedLine, 'couponId' | 'materialListType' | 'cusId'> {
  id: number
  goodsId: number
  qty: number
  section: Section
}

export interface StoredMaterialList {
  lines: MaterialLine[]
  couponOwner?: Omit<NonNullable<SentList['couponListRes']>, 'couponsList'>
  audit?: Omit<NonNullable<SentList['auditListRes']>, 'goodsList'>
  deliveryId?: number
  remark?: string
}

/** Identifies a user, as request fields and sessions do. */
export interface UserKey {
  userId?: number | string
  identityType?: number | string
}

const materialLists = records(() => {
  const lists = { of: new Map<string, StoredMaterialList>(), lastLine: 0 }
  // In tests, all shopping carts begin empty.
  if (import.meta.env.MODE !== 'test') lists.of = exampleCarts(() => ++lists.lastLine)
  return lists
})

export function materialListOf(world: World, account: UserKey): StoredMaterialList {
  const lists = materialLists(world).of
  const key = `${account.userId} ${account.identityType}`
  if (!lists.has(key)) lists.set(key, { lines: [] })
  return lists.get(key)!
}

/** Returns the lines that were taken with a product coupon, from the lists of all users. */
export const cartLinesOfCoupon = (world: World, id: number) =>
  [...materialLists(world).of.values()].flatMap(({ lines }) => lines.filter(line => line.couponId === id))

/** Fills a user's list with example lines of every kind. */
export const fillMaterialList = (world: World, account: UserKey, owner?: StoredMaterialList['couponOwner']) =>
  Object.assign(
    materialListOf(world, account),
    mixedExampleCart(() => nextLineId(world), owner),
  )

const nextLineId = (world: World) => ++materialLists(world).lastLine

/** Finds the line of goods that the user added directly, not with a coupon or from a worker's list. */
const findGoodsLine = (world: World, account: UserKey, goodsId: number) =>
  materialListOf(world, account).lines.find(line => line.section === 'goods' && line.goodsId === goodsId)

export const quantityInCart = (world: World, account: UserKey, goodsId: number) =>
  findGoodsLine(world, account, goodsId)?.qty ?? 0

/** Adds goods to a user's cart. If the cart has the same goods from the same source, their quantity grows instead. */
export function addCartLine(
  world: World,
  account: UserKey,
  added: Omit<MaterialLine, 'id' | 'section'> & Partial<MaterialLine>,
) {
  const line: MaterialLine = { section: 'goods', id: nextLineId(world), ...added }
  const { lines } = materialListOf(world, account)
  const kindOf = ({ section, goodsId, couponId }: MaterialLine) => [section, goodsId, couponId].join()
  const same = lines.find(one => kindOf(one) === kindOf(line))
  if (same) same.qty += line.qty
  else lines.push(line)
}

export function removeCartLines(world: World, account: UserKey, isRemoved: (line: MaterialLine) => boolean) {
  const list = materialListOf(world, account)
  const left = list.lines.filter(line => !isRemoved(line))
  if (left.length === list.lines.length) refuse('下料清单中没有该商品')
  list.lines = left
}

/** Removes goods that were ordered or sent to another person, if their quantity is still the same. */
export function removeOrderedGoods(
  world: World,
  account: UserKey,
  goods: { id: number | string; qty: number | string }[],
) {
  const list = materialListOf(world, account)
  const taken = goods.map(({ id, qty }) => `${id} ${qty}`)
  list.lines = list.lines.filter(({ goodsId, qty }) => !taken.includes(`${goodsId} ${qty}`))
}

export const isStoreStaff = ({ identityType }: { identityType: number }) => [0, 4, 5].includes(identityType)

/**
 * Returns the user whose list a request uses: the caller, or a decoration company's project manager whom store staff
 * serve.
 */
export function cartAccount({ session, fields }: Pick<Call, 'session' | 'fields'>): UserKey {
  const { userId = '', identityType = '' } = fields
  const isOwn = userId === String(session.userId) && identityType === String(session.identityType)
  const isServed = isStoreStaff(session) && identityType === '2'
  return isOwn || isServed ? { userId, identityType } : refuse('无权操作他人的下料清单')
}

/** Returns the id of the user's store. The user pays the prices of this store. */
export const storeIdOf = (world: World, { userId = '', identityType = '' }: UserKey) =>
  findUser(world, { userId, identityType })?.user.storeId ?? companyOfProjectManager(world, userId)?.storeId

export function parseQuantity(text: unknown) {
  const qty = Number(text)
  return Number.isInteger(qty) && qty > 0 && qty <= 99999 ? qty : refuse('商品数量错误')
}

function mustBeOrderable({ session }: Call, goods: Goods) {
  if (goods.status === 0) refuse('商品已失效')
  if (goods.status === 2 && !isStoreStaff(session)) refuse('商品已下市')
  return goods
}

function listReply(call: Call): SentList {
  const { world } = call
  const account = cartAccount(call)
  const storeId = storeIdOf(world, account)
  const { lines, couponOwner, audit, deliveryId = -1, remark = '' } = materialListOf(world, account)
  const section = (name: Section) =>
    lines
      .filter(line => line.section === name)
      .map((line): ListedLine => {
        const goods = findGoods(world, line.goodsId)
        return { ...goodsFields(goods, storeId), ...line, isDelist: goods.status !== 0 && !goods.soldOut }
      })
  const audited = section('audited')
  return {
    couponListRes: { ...couponOwner, couponsList: section('coupon') },
    auditListRes: { ...(audited.length ? audit : undefined), goodsList: audited },
    materialListRes: section('goods'),
    deliveryId,
    remark,
  }
}

export const main: Area = server => {
  const own = ['userId', 'identityType']

  server.route('/app/materialList/list', { fields: own }, listReply)
  server.route('/app/materialList/buyCoupon/list', { fields: own }, listReply)

  server.route('/app/materialList/add', { fields: [...own, 'params'] }, call => {
    const [id, qty] = call.fields.params!.split('-')
    const { id: goodsId } = mustBeOrderable(call, findGoods(call.world, id))
    addCartLine(call.world, cartAccount(call), { goodsId, qty: parseQuantity(qty) })
  })

  server.route('/app/materialList/quickOrder/add', { fields: [...own, 'params'] }, call => {
    const account = cartAccount(call)
    const lines = call.fields.params!.split(',').map(pair => {
      const [sku, qty] = pair.split('-')
      return { goodsId: mustBeOrderable(call, findSku(call.world, sku)).id, qty: parseQuantity(qty) }
    })
    for (const line of lines) addCartLine(call.world, account, line)
  })

  server.route('/app/materialList/edit/batch', { fields: [...own, 'goodsList'] }, call => {
    const account = cartAccount(call)
    for (const { id, qty } of JSON.parse(call.fields.goodsList!) as { id: string; qty: string }[]) {
      const { id: goodsId } = mustBeOrderable(call, findGoods(call.world, id))
      const line = findGoodsLine(call.world, account, goodsId)
      if (line) line.qty = parseQuantity(qty)
      else addCartLine(call.world, account, { goodsId, qty: parseQuantity(qty) })
    }
  })

  server.route('/app/materialList/edit/number', { fields: [...own, 'materialListId', 'qty'] }, call => {
    const { materialListId, qty } = call.fields
    const { lines } = materialListOf(call.world, cartAccount(call))
    const line = findById(lines, materialListId, '下料清单中没有该商品')
    if (line.section === 'coupon') refuse('产品券商品不能修改数量')
    line.qty = parseQuantity(qty)
  })

  server.route('/app/materialList/goods/delete', { fields: [...own, 'goodsIdArray'] }, call => {
    const goods = findGoods(call.world, call.fields.goodsIdArray)
    removeCartLines(
      call.world,
      cartAccount(call),
      line => line.goodsId === goods.id && line.section !== 'coupon',
    )
  })

  server.route('/app/materialList/delete', { fields: [...own, 'materialListIds'] }, call => {
    const ids = call.fields.materialListIds!.split(',').map(Number)
    removeCartLines(call.world, cartAccount(call), ({ id }) => ids.includes(id))
  })
}
