import { computed, reactive } from 'vue'
import { isSameId } from '@/core/server/answers'
import { tellChange } from '@/core/server/changes'
import { failureText, orNothing, post, postForEnvelope } from '@/core/server/request'
import { forServedCustomer, type ServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { OpenOptions } from '@/platform/views'
import { canChange, couponOwner, linesOf, type CartLine, type MaterialList } from './server-list'

// The material list is the cart, kept on the server. Goods appear on many open screens at once; what is known of
// their quantities stands here, so that all of them show the same.

declare module '@/platform/store' {
  interface Stored {
    /** How many lines the material list has. */
    cartNums: string
    /** The customer whose product coupons are in it, and his phone as the user may see it. */
    cartCouponInfo: ServedCustomer & { mobile1: string }
  }
}

interface Quantity {
  /** What the server holds. */
  saved: number
  /** What the user has set and the server has not accepted yet. */
  wished?: number
  /** Changes are counted: after which of them the server said so. Infinity while another is on its way. */
  asOf: number
}

/** A line that is changed by its own id. */
export type OwnLine = Pick<CartLine, 'id' | 'section' | 'qty'>

const quantities = reactive(new Map<string, Quantity>())
let changes = 0

/** Whose list it is: the user's own, or that of the decoration company served. */
const owner = computed(() => forServedCustomer(me()))
type Owner = typeof owner.value
const nameOf = ({ userId, identityType }: Owner) => `${userId}/${identityType}`
export const listOwner = () => nameOf(owner.value)

/** Goods that were added in several lines. Each line has a quantity of its own, and the goods their sum. */
const divided = reactive(new Set<string>())

/** The lines of an audited list count apart from the goods that were added. */
function keyOf(goodsId: number | string, line?: OwnLine, ownerId = listOwner()) {
  const goods = `${ownerId} ${goodsId}`
  return line && (line.section === 'audited' || divided.has(goods)) ? `${ownerId} line ${line.id}` : goods
}

/** The quantity of goods in the material list, as the user last set it. */
export function quantityOf(goodsId: number | string, line?: OwnLine) {
  const known = quantities.get(keyOf(goodsId, line))
  return known?.wished ?? known?.saved ?? line?.qty ?? 0
}

/** The quantity of a line in the cart. */
export const lineQuantity = (line: CartLine) => (canChange(line) ? quantityOf(line.goodsId, line) : line.qty)

/** Takes note of a quantity that a reply names, unless newer things are known. */
function learn(key: string, saved: number, asOf: number) {
  const known = quantities.get(key)
  if (!known) quantities.set(key, { saved, asOf })
  else if (known.asOf <= asOf) Object.assign(known, { saved, asOf })
}

interface Listed {
  id: number | string
  materialQty?: number | string
}

/** Asks for goods and takes note of the quantities in the reply. */
export async function withQuantities<Reply extends { list?: Listed[] } | undefined>(
  question: Promise<Reply>,
) {
  const asked = changes
  const keyFor = keyOf('')
  const reply = await question
  for (const { id, materialQty } of reply?.list ?? []) learn(keyFor + id, Number(materialQty) || 0, asked)
  return reply
}

const path = '/app/materialList/list'
const couponPath = '/app/materialList/buyCoupon/list'

async function askForLines(from: string, buysCoupons = false) {
  const [ownerId, asked] = [listOwner(), changes]
  const list = (await post<MaterialList | undefined>(from, owner.value)) ?? {}
  const lines = linesOf(list, buysCoupons)
  const listed = quantitiesIn(lines, ownerId)
  // The whole list also says what is not in it.
  const known = buysCoupons ? [] : [...quantities.keys()].filter(key => key.startsWith(`${ownerId} `))
  for (const key of [...known, ...listed.keys()]) learn(key, listed.get(key) ?? 0, asked)
  if (!buysCoupons && asked >= (uncertain.get(ownerId) ?? 0)) uncertain.delete(ownerId)
  return { ownerId, list, lines }
}

/** What a list says of its lines and of the goods in them. Coupons are counted by themselves. */
function quantitiesIn(lines: CartLine[], ownerId: string) {
  const listed = new Map<string, number>()
  const add = (key: string, qty: number) => listed.set(key, (listed.get(key) ?? 0) + qty)
  const added = lines.filter(({ section }) => section === 'goods')
  for (const { goodsId, qty } of added) {
    const key = keyOf(goodsId, undefined, ownerId)
    if (listed.has(key)) divided.add(key)
    else divided.delete(key)
    add(key, qty)
  }
  for (const line of lines) {
    const key = keyOf(line.goodsId, line, ownerId)
    if (line.section !== 'coupon' && !listed.has(key)) add(key, line.qty)
  }
  return listed
}

/** What the server offers of the material list to who buys product coupons. */
export const loadCouponList = () => askForLines(couponPath, true)

/** Whether lines still stand in an account's list: others may have ordered or deleted them. */
export async function areListed(ids: (number | string)[], account: Owner, buysCoupons: boolean) {
  const list = await post<MaterialList | undefined>(buysCoupons ? couponPath : path, account)
  const lines = linesOf(list ?? {})
  return ids.every(id => lines.some(line => isSameId(line.id, id)))
}

let lastLoad = 0
let underWay: { asOf: string; answer: ReturnType<typeof askForList> } | undefined

/**
 * The material list. Each load brings the badge and the rows of goods on all screens up to date. Several screens ask at the
 * same moment: one answer serves them all, unless the list has changed since it was asked for.
 */
export function loadMaterialList() {
  const asOf = `${listOwner()} ${changes}`
  if (underWay?.asOf !== asOf) {
    const answer = askForList()
    underWay = { asOf, answer }
    const end = () => {
      if (underWay?.answer === answer) underWay = undefined
    }
    answer.then(end, end)
    // Who asks again after that has waited in vain, and may be luckier.
    setTimeout(end, 3000)
  }
  return underWay.answer
}

async function askForList() {
  const load = ++lastLoad
  const loaded = await askForLines(path)
  if (load === lastLoad && loaded.ownerId === listOwner()) {
    store.set('cartNums', String(loaded.lines.length))
    store.set('cartCouponInfo', couponOwner(loaded.list))
  }
  return loaded
}

/**
 * Lists that may hold other quantities than are known here, as after a change without an answer. Each with the count of
 * changes then: only a load asked later brings the truth.
 */
const uncertain = new Map<string, number>()

function becomesUncertain(list: Owner) {
  uncertain.set(nameOf(list), ++changes)
  void materialListChanged()
}

/**
 * Sets the quantity of goods; 0 removes them. Quick taps make one request at a time, the latest quantity last. When
 * the server refuses, the quantity falls back to what it holds, and the user reads why.
 */
export async function setQuantity(goodsId: number | string, wished: number, line?: OwnLine) {
  const key = keyOf(goodsId, line)
  const list = owner.value
  if (!quantities.has(key)) quantities.set(key, { saved: quantityOf(goodsId, line), asOf: 0 })
  const goods = quantities.get(key)!
  const running = goods.wished !== undefined
  goods.wished = wished
  if (running) return

  const goodsKey = keyOf(goodsId)
  const saved = save(goods, goodsKey, list, (quantity, before) =>
    line ? saveLine(line.id, quantity, list) : saveGoods(goodsId, before, quantity, list),
  )
  saving.add(saved)
  await saved.finally(() => saving.delete(saved))
}

/** Changes of quantities on their way to the server, each with whether it takes them. */
const saving = new Set<Promise<boolean>>()

/** Waits for all quantities that the user has set. False when the server refused one, which then shows the old number. */
export const areQuantitiesSaved = async () => (await Promise.all(saving)).every(Boolean)

async function save(
  goods: Quantity,
  goodsKey: string,
  list: Owner,
  send: (quantity: number, before: number) => Promise<unknown>,
) {
  try {
    if (uncertain.has(nameOf(list))) {
      const shown = goods.saved
      await loadMaterialList()
      // The user has counted from a number that was wrong: he looks at the true one first.
      if (goods.saved !== shown) return false
    }
    while (goods.wished !== undefined && goods.wished !== goods.saved) {
      const [before, quantity] = [goods.saved, goods.wished]
      goods.asOf = Infinity
      await send(quantity, before)
      goods.saved = quantity
      goods.asOf = ++changes
      if (divided.has(goodsKey)) becomesUncertain(list)
      else if (!before || !quantity) void materialListChanged()
    }
    return true
  } catch (failure) {
    toast(failureText(failure))
    // The list has changed elsewhere, or the answer alone was lost.
    becomesUncertain(list)
    goods.asOf = changes
    return false
  } finally {
    goods.wished = undefined
  }
}

function saveGoods(id: number | string, before: number, quantity: number, list: Owner) {
  if (quantity === 0) return post('/app/materialList/goods/delete', { ...list, goodsIdArray: id })
  if (before === 0) return post('/app/materialList/add', { ...list, params: `${id}-${quantity}` })
  const goodsList = JSON.stringify([{ id: String(id), qty: String(quantity) }])
  return post('/app/materialList/edit/batch', { ...list, goodsList })
}

// Not by the goods: the same goods may stand in another line, which the user wants to keep.
const saveLine = (id: number, quantity: number, list: Owner) =>
  quantity === 0
    ? post('/app/materialList/delete', { ...list, materialListIds: id })
    : post('/app/materialList/edit/number', { ...list, materialListId: id, qty: quantity })

async function changeLines(
  path: string,
  fields: { materialListIds?: string; [name: string]: unknown },
  list = owner.value,
) {
  const answer = await postForEnvelope(path, { ...list, ...fields }).catch(failure => {
    becomesUncertain(list)
    throw failure
  })
  void materialListChanged(fields.materialListIds)
  return answer
}

/** Adds goods to what the list holds of them already. */
export async function addGoods(goodsId: number | string, quantity: number) {
  // Another customer may be served before all is saved.
  const [list, key] = [owner.value, keyOf(goodsId)]
  await areQuantitiesSaved()
  await changeLines('/app/materialList/add', { params: `${goodsId}-${quantity}` }, list)
  // The next step in a row of these goods counts from here.
  const known = quantities.get(key)
  if (known) Object.assign(known, { saved: known.saved + quantity, asOf: changes })
}

/** Deletes lines by their own ids, from the list shown or from that of the account given. */
export const removeLines = (ids: (number | string)[], account: object = {}) =>
  changeLines('/app/materialList/delete', { ...account, materialListIds: ids.join() })

/** Adds goods by their codes. */
export const addByCode = (goods: { sku: string; qty: number | string }[]) =>
  changeLines('/app/materialList/quickOrder/add', {
    params: goods.map(({ sku, qty }) => `${sku}-${qty}`).join(),
  })

/** Adds the goods of an earlier order. */
export const orderAgain = (orderNumber: string) => changeLines('/app/materialList/again/add', { orderNumber })

/** Whether a line holds what the user has just added. */
let isAdded: ((line: CartLine) => boolean) | undefined

/** Has the next cart open at what is added from now on: older goods above it are ordered as well. */
export function openCartAtAdded() {
  const before = new Map([...quantities].map(([key, { saved, wished = saved }]) => [key, wished]))
  isAdded = line => canChange(line) && lineQuantity(line) > (before.get(keyOf(line.goodsId, line)) ?? 0)
}

/** Tells the first cart that asks which lines to open at. */
export function takeAdded() {
  const taken = isAdded
  isAdded = undefined
  return taken
}

/** The list on a page above the present one. */
export const cartPage: OpenOptions<'cart'> = {
  view: 'cart',
  id: 'cart',
  extrasobj: { page: '1' },
  reOpen: true,
}

/**
 * Tells all screens that lines were added, or that these were deleted, and loads the list for the badge and the rows of
 * goods. A changed quantity needs no word, it is known everywhere at once.
 */
export function materialListChanged(deleted?: string) {
  changes++
  tellChange('materialList', deleted)
  return orNothing(loadMaterialList)
}
