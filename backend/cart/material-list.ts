import type { ListedLine, MaterialList as SentList } from '../../src/buying/server-list'
import { findGoods, findSku, goodsFields, type Goods } from '../company/catalogue'
import { companyOfManager } from '../company/decoration-companies'
import { personOf } from '../company/people'
import { byId, records, refuse, type Area, type Call, type World } from '../world'
import { firstLists, mixedList } from './mixed-lists'

// The material list is the cart. Every account has one.

/** Goods that were added, product coupons turned into goods, and a worker's list that the project manager approved. */
type Section = 'goods' | 'coupon' | 'audited'

export interface Line extends Pick<ListedLine, 'couponId' | 'materialListType' | 'cusId'> {
  id: number
  goodsId: number
  qty: number
  section: Section
}

export interface MaterialList {
  lines: Line[]
  couponOwner?: Omit<NonNullable<SentList['couponListRes']>, 'couponsList'>
  audit?: Omit<NonNullable<SentList['auditListRes']>, 'goodsList'>
  deliveryId?: number
  remark?: string
}

/** Who somebody is, as fields and sessions name him. */
export interface Account {
  userId?: number | string
  identityType?: number | string
}

const materialLists = records(() => {
  const lists = { of: new Map<string, MaterialList>(), lastLine: 0 }
  // Tests begin with empty lists.
  if (import.meta.env.MODE !== 'test') lists.of = firstLists(() => ++lists.lastLine)
  return lists
})

export function materialListOf(world: World, account: Account): MaterialList {
  const lists = materialLists(world).of
  const key = `${account.userId} ${account.identityType}`
  if (!lists.has(key)) lists.set(key, { lines: [] })
  return lists.get(key)!
}

/** What was taken out of a product coupon, whoever's list it stands in. */
export const linesOfCoupon = (world: World, id: number) =>
  [...materialLists(world).of.values()].flatMap(({ lines }) => lines.filter(line => line.couponId === id))

/** Puts lines of every kind into an account's list. */
export const fillMaterialList = (world: World, account: Account, owner?: MaterialList['couponOwner']) =>
  Object.assign(
    materialListOf(world, account),
    mixedList(() => nextLine(world), owner),
  )

const nextLine = (world: World) => ++materialLists(world).lastLine

/** The line of goods that were added themselves, not through a coupon or an audit. */
const goodsLine = (world: World, account: Account, goodsId: number) =>
  materialListOf(world, account).lines.find(line => line.section === 'goods' && line.goodsId === goodsId)

export const quantityOf = (world: World, account: Account, goodsId: number) =>
  goodsLine(world, account, goodsId)?.qty ?? 0

/** Adds a line to an account's list. Goods that are there already, by themselves or from the same coupon, become more. */
export function addLine(world: World, account: Account, added: Omit<Line, 'id' | 'section'> & Partial<Line>) {
  const line: Line = { section: 'goods', id: nextLine(world), ...added }
  const { lines } = materialListOf(world, account)
  const kindOf = ({ section, goodsId, couponId }: Line) => [section, goodsId, couponId].join()
  const same = lines.find(one => kindOf(one) === kindOf(line))
  if (same) same.qty += line.qty
  else lines.push(line)
}

export function removeLines(world: World, account: Account, isRemoved: (line: Line) => boolean) {
  const list = materialListOf(world, account)
  const left = list.lines.filter(line => !isRemoved(line))
  if (left.length === list.lines.length) refuse('下料清单中没有该商品')
  list.lines = left
}

/** What is ordered, or sent to somebody else, leaves the list. */
export function takeOut(
  world: World,
  account: Account,
  goods: { id: number | string; qty: number | string }[],
) {
  const list = materialListOf(world, account)
  const taken = goods.map(({ id, qty }) => `${id} ${qty}`)
  list.lines = list.lines.filter(({ goodsId, qty }) => !taken.includes(`${goodsId} ${qty}`))
}

export const isStoreStaff = ({ identityType }: { identityType: number }) => [0, 4, 5].includes(identityType)

/** The account that a request names: the user's own, or that of a decoration company's manager whom staff serve. */
export function accountOf({ session, fields }: Pick<Call, 'session' | 'fields'>): Account {
  const { userId = '', identityType = '' } = fields
  const isOwn = userId === String(session.userId) && identityType === String(session.identityType)
  const isServed = isStoreStaff(session) && identityType === '2'
  return isOwn || isServed ? { userId, identityType } : refuse('无权操作他人的下料清单')
}

/** The store whose prices an account pays. */
export const storeIdOf = (world: World, { userId = '', identityType = '' }: Account) =>
  personOf(world, { userId, identityType })?.user.storeId ?? companyOfManager(world, userId)?.storeId

export function quantity(text: unknown) {
  const qty = Number(text)
  return Number.isInteger(qty) && qty > 0 && qty <= 99999 ? qty : refuse('商品数量错误')
}

function orderable({ session }: Call, goods: Goods) {
  if (goods.status === 0) refuse('商品已失效')
  if (goods.status === 2 && !isStoreStaff(session)) refuse('商品已下市')
  return goods
}

function listReply(call: Call): SentList {
  const { world } = call
  const account = accountOf(call)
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
    const { id: goodsId } = orderable(call, findGoods(call.world, id))
    addLine(call.world, accountOf(call), { goodsId, qty: quantity(qty) })
  })

  server.route('/app/materialList/quickOrder/add', { fields: [...own, 'params'] }, call => {
    const account = accountOf(call)
    const lines = call.fields.params!.split(',').map(pair => {
      const [sku, qty] = pair.split('-')
      return { goodsId: orderable(call, findSku(call.world, sku)).id, qty: quantity(qty) }
    })
    for (const line of lines) addLine(call.world, account, line)
  })

  server.route('/app/materialList/edit/batch', { fields: [...own, 'goodsList'] }, call => {
    const account = accountOf(call)
    for (const { id, qty } of JSON.parse(call.fields.goodsList!) as { id: string; qty: string }[]) {
      const { id: goodsId } = orderable(call, findGoods(call.world, id))
      const line = goodsLine(call.world, account, goodsId)
      if (line) line.qty = quantity(qty)
      else addLine(call.world, account, { goodsId, qty: quantity(qty) })
    }
  })

  server.route('/app/materialList/edit/number', { fields: [...own, 'materialListId', 'qty'] }, call => {
    const { materialListId, qty } = call.fields
    const { lines } = materialListOf(call.world, accountOf(call))
    const line = byId(lines, materialListId, '下料清单中没有该商品')
    if (line.section === 'coupon') refuse('产品券商品不能修改数量')
    line.qty = quantity(qty)
  })

  server.route('/app/materialList/goods/delete', { fields: [...own, 'goodsIdArray'] }, call => {
    const goods = findGoods(call.world, call.fields.goodsIdArray)
    removeLines(call.world, accountOf(call), line => line.goodsId === goods.id && line.section !== 'coupon')
  })

  server.route('/app/materialList/delete', { fields: [...own, 'materialListIds'] }, call => {
    const ids = call.fields.materialListIds!.split(',').map(Number)
    removeLines(call.world, accountOf(call), ({ id }) => ids.includes(id))
  })
}
