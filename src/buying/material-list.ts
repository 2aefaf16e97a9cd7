import { computed, reactive } from 'vue'
import { isSameId } from '@/core/server/answers'
import { tellChange } from '@/core/server/changes'
import { failureText, orNothing, post, postForEnvelope } from '@/core/server/request'
import { withIdsOfServedFirm, type ServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { OpenOptions } from '@/platform/views'
import {
  canChangeQuantity,
  couponOwner,
  materialListLines,
  type MaterialListLine,
  type MaterialList,
} from './server-list'

// The material list is the shopping cart, which the server stores. Many open screens show the same goods, so their
// quantities are stored here for all screens.

declare module '@/platform/store' {
  interface Stored {
    /** The number of lines in the material list. */
    cartNums: string
    /**
     * The customer whose product coupons are in the material list. `mobile1` is the phone number as the user may see
     * it.
     */
    cartCouponInfo: ServedCustomer & { mobile1: string }
  }
}

interface Quantity {
  /** The quantity that the server has stored. */
  saved: number
  /** The quantity that the user has set, until the server has accepted or refused it. */
  wished?: number
  /**
   * Keeps outdated answers from replacing `saved`: an answer only counts if it was requested at this `changeCount` or
   * later. `Infinity` while a change is being sent, because no answer counts then.
   */
  asOf: number
}

/** A line of the material list. Its quantity is changed by the id of the line, not by the id of its goods. */
export type LineReference = Pick<MaterialListLine, 'id' | 'section' | 'qty'>

const quantities = reactive(new Map<string, Quantity>())
/** The number of changes to material lists so far. It shows whether an answer is older than a change. */
let changeCount = 0

/** The account whose material list is shown: the user, or the decoration company that the user serves. */
const owner = computed(() => withIdsOfServedFirm(me()))
type Owner = typeof owner.value
const ownerKey = ({ userId, identityType }: Owner) => `${userId}/${identityType}`
export const listOwnerKey = () => ownerKey(owner.value)

/**
 * Goods that stand in several lines of the material list. Each line has its own quantity, and the goods have the sum.
 */
const goodsInSeveralLines = reactive(new Set<string>())

/**
 * Returns the key in `quantities`. A line has its own key if it comes from an audited list, or if its goods are in
 * several lines. Otherwise, the key is that of the goods.
 */
function quantityKey(goodsId: number | string, line?: LineReference, ownerId = listOwnerKey()) {
  const goods = `${ownerId} ${goodsId}`
  return line && (line.section === 'audited' || goodsInSeveralLines.has(goods))
    ? `${ownerId} line ${line.id}`
    : goods
}

/** Returns the quantity of goods in the material list, as the user last set it. */
export function cartQuantity(goodsId: number | string, line?: LineReference) {
  const known = quantities.get(quantityKey(goodsId, line))
  return known?.wished ?? known?.saved ?? line?.qty ?? 0
}

export const cartLineQuantity = (line: MaterialListLine) =>
  canChangeQuantity(line) ? cartQuantity(line.goodsId, line) : line.qty

/** Stores a quantity that the server has sent, unless a newer one is known. */
function rememberQuantity(key: string, saved: number, asOf: number) {
  const known = quantities.get(key)
  if (!known) quantities.set(key, { saved, asOf })
  else if (known.asOf <= asOf) Object.assign(known, { saved, asOf })
}

interface GoodsWithQuantity {
  id: number | string
  materialQty?: number | string
}

/** Waits for a list of goods, and stores their material-list quantities for all screens. */
export async function rememberCartQuantities<Reply extends { list?: GoodsWithQuantity[] } | undefined>(
  question: Promise<Reply>,
) {
  const asked = changeCount
  const keyFor = quantityKey('')
  const reply = await question
  for (const { id, materialQty } of reply?.list ?? [])
    rememberQuantity(keyFor + id, Number(materialQty) || 0, asked)
  return reply
}

const path = '/app/materialList/list'
const couponPath = '/app/materialList/buyCoupon/list'

async function loadLines(from: string, buysCoupons = false) {
  const [ownerId, asked] = [listOwnerKey(), changeCount]
  const list = (await post<MaterialList | undefined>(from, owner.value)) ?? {}
  const lines = materialListLines(list, buysCoupons)
  const listed = sumQuantities(lines, ownerId)
  // Goods that are missing in the answer were removed from the material list: their quantity becomes 0. The coupon cart
  // can't show this, because it isn't the whole list.
  const known = buysCoupons ? [] : [...quantities.keys()].filter(key => key.startsWith(`${ownerId} `))
  for (const key of [...known, ...listed.keys()]) rememberQuantity(key, listed.get(key) ?? 0, asked)
  if (!buysCoupons && asked >= (uncertainSince.get(ownerId) ?? 0)) uncertainSince.delete(ownerId)
  return { ownerId, list, lines }
}

/**
 * Returns the quantities of the goods in these lines, without product coupons. The keys are those of `quantities`. Also
 * updates `goodsInSeveralLines`.
 */
function sumQuantities(lines: MaterialListLine[], ownerId: string) {
  const listed = new Map<string, number>()
  const add = (key: string, qty: number) => listed.set(key, (listed.get(key) ?? 0) + qty)
  const added = lines.filter(({ section }) => section === 'goods')
  for (const { goodsId, qty } of added) {
    const key = quantityKey(goodsId, undefined, ownerId)
    if (listed.has(key)) goodsInSeveralLines.add(key)
    else goodsInSeveralLines.delete(key)
    add(key, qty)
  }
  for (const line of lines) {
    const key = quantityKey(line.goodsId, line, ownerId)
    if (line.section !== 'coupon' && !listed.has(key)) add(key, line.qty)
  }
  return listed
}

/** Loads the coupon cart: the material list for a user who buys product coupons. */
export const loadCouponCart = () => loadLines(couponPath, true)

/**
 * Returns whether all these lines are still in an account's material list. Somebody may have ordered or deleted them.
 */
export async function areLinesStillInCart(ids: (number | string)[], account: Owner, buysCoupons: boolean) {
  const list = await post<MaterialList | undefined>(buysCoupons ? couponPath : path, account)
  const lines = materialListLines(list ?? {})
  return ids.every(id => lines.some(line => isSameId(line.id, id)))
}

let lastLoad = 0
let currentLoad: { asOf: string; answer: ReturnType<typeof loadCart> } | undefined

/**
 * Loads the material list, and updates the cart badge and the quantities on all screens. Screens that ask at the same
 * moment share one request, unless the list has changed since.
 */
export function loadMaterialList() {
  const asOf = `${listOwnerKey()} ${changeCount}`
  if (currentLoad?.asOf !== asOf) {
    const answer = loadCart()
    currentLoad = { asOf, answer }
    const end = () => {
      if (currentLoad?.answer === answer) currentLoad = undefined
    }
    answer.then(end, end)
    // After three seconds without an answer, a new call sends a new request.
    setTimeout(end, 3000)
  }
  return currentLoad.answer
}

async function loadCart() {
  const load = ++lastLoad
  const loaded = await loadLines(path)
  if (load === lastLoad && loaded.ownerId === listOwnerKey()) {
    store.set('cartNums', String(loaded.lines.length))
    store.set('cartCouponInfo', couponOwner(loaded.list))
  }
  return loaded
}

/**
 * Accounts whose known quantities may be wrong, for example after a change without an answer. The value is a
 * `changeCount`: only a material list that was requested at this count or later is reliable.
 */
const uncertainSince = new Map<string, number>()

function markUncertain(list: Owner) {
  uncertainSince.set(ownerKey(list), ++changeCount)
  void tellMaterialListChange()
}

/**
 * Sets the quantity of goods in the material list; 0 removes them. After quick taps, the last quantity wins. If the
 * server refuses, the user sees the reason and the old quantity.
 */
export async function setQuantity(goodsId: number | string, wished: number, line?: LineReference) {
  const key = quantityKey(goodsId, line)
  const list = owner.value
  if (!quantities.has(key)) quantities.set(key, { saved: cartQuantity(goodsId, line), asOf: 0 })
  const goods = quantities.get(key)!
  const running = goods.wished !== undefined
  goods.wished = wished
  if (running) return

  const goodsKey = quantityKey(goodsId)
  const saved = save(goods, goodsKey, list, (quantity, before) =>
    line ? saveLine(line.id, quantity, list) : saveGoods(goodsId, before, quantity, list),
  )
  runningSaves.add(saved)
  await saved.finally(() => runningSaves.delete(saved))
}

/** Each promise says whether the server accepted the change. */
const runningSaves = new Set<Promise<boolean>>()

/**
 * Waits until all changed quantities are saved. Returns false if the server refused one: its old quantity is then shown
 * again.
 */
export const areQuantitiesSaved = async () => (await Promise.all(runningSaves)).every(Boolean)

async function save(
  goods: Quantity,
  goodsKey: string,
  list: Owner,
  send: (quantity: number, before: number) => Promise<unknown>,
) {
  try {
    if (uncertainSince.has(ownerKey(list))) {
      const shown = goods.saved
      await loadMaterialList()
      // The user started from a wrong quantity. Show the right one first, and save nothing.
      if (goods.saved !== shown) return false
    }
    while (goods.wished !== undefined && goods.wished !== goods.saved) {
      const [before, quantity] = [goods.saved, goods.wished]
      goods.asOf = Infinity
      await send(quantity, before)
      goods.saved = quantity
      goods.asOf = ++changeCount
      if (goodsInSeveralLines.has(goodsKey)) markUncertain(list)
      else if (!before || !quantity) void tellMaterialListChange()
    }
    return true
  } catch (failure) {
    toast(failureText(failure))
    // The server may have saved the quantity although no answer came, or somebody else may have changed the list. So
    // load the list again.
    markUncertain(list)
    goods.asOf = changeCount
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

// Use the id of the line, not of the goods: another line with the same goods must stay.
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
    markUncertain(list)
    throw failure
  })
  void tellMaterialListChange(fields.materialListIds)
  return answer
}

/** Adds this quantity to what the material list already has. */
export async function addGoods(goodsId: number | string, quantity: number) {
  // Remember this list: the user may switch to another customer while the quantities are being saved.
  const [list, key] = [owner.value, quantityKey(goodsId)]
  await areQuantitiesSaved()
  await changeLines('/app/materialList/add', { params: `${goodsId}-${quantity}` }, list)
  // Update the known quantity, so that the next tap on plus or minus starts from it.
  const known = quantities.get(key)
  if (known) Object.assign(known, { saved: known.saved + quantity, asOf: changeCount })
}

/** Deletes lines from the material list that is shown, or from the list of `account`. */
export const removeLines = (ids: (number | string)[], account: object = {}) =>
  changeLines('/app/materialList/delete', { ...account, materialListIds: ids.join() })

export const addGoodsByCode = (goods: { sku: string; qty: number | string }[]) =>
  changeLines('/app/materialList/quickOrder/add', {
    params: goods.map(({ sku, qty }) => `${sku}-${qty}`).join(),
  })

export const addGoodsOfOrder = (orderNumber: string) =>
  changeLines('/app/materialList/again/add', { orderNumber })

/** Returns whether the user has just added the goods of this line. */
let isAddedLine: ((line: MaterialListLine) => boolean) | undefined

/**
 * Makes the next cart scroll to the goods that are added from now on. The user should see that older goods above them
 * would be ordered, too.
 */
export function scrollNextCartToAddedGoods() {
  const before = new Map([...quantities].map(([key, { saved, wished = saved }]) => [key, wished]))
  isAddedLine = line =>
    canChangeQuantity(line) && cartLineQuantity(line) > (before.get(quantityKey(line.goodsId, line)) ?? 0)
}

/**
 * Returns the check for the lines to which the cart must scroll: whether the user has just added a line. Only the first
 * call returns it, so that only one cart scrolls.
 */
export function takeAddedLineCheck() {
  const taken = isAddedLine
  isAddedLine = undefined
  return taken
}

/** Opens the material list as a page, not as a tab. */
export const cartPageOptions: OpenOptions<'cart'> = {
  view: 'cart',
  id: 'cart',
  extrasobj: { page: '1' },
  reOpen: true,
}

/**
 * Tells all screens that lines were added or deleted, and loads the material list again. `deleted` has the ids of
 * deleted lines. Not needed for a changed quantity: all screens already show it.
 */
export function tellMaterialListChange(deleted?: string) {
  changeCount++
  tellChange('materialList', deleted)
  return orNothing(loadMaterialList)
}
