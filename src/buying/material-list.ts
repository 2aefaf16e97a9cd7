import { computed, reactive } from 'vue'
import { failureText, post } from '@/core/request'
import { updateParams } from '@/core/staff'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { fire, visibleViews } from '@/platform/views'
import { canChange, couponOwner, linesOf, type CartLine, type MaterialList } from './lines'

// The material list is the cart, kept on the server. Goods appear on many open screens at once; what is known of
// their quantities stands here, so that all of them show the same.

interface Quantity {
  /** What the server holds. */
  saved: number
  /** What the user has set and the server has not accepted yet. */
  wished?: number
  /** Changes are counted: after which of them the server said so. */
  asOf: number
}

/** A line that is changed by its own id. Those of an audited list count apart from the goods that were added. */
export type OwnLine = Pick<CartLine, 'id' | 'section'>

const quantities = reactive(new Map<string, Quantity>())
let changes = 0

/** Whose list it is: the user's own, or that of the decoration company served. */
const owner = computed(() => updateParams(me()))
export const listOwner = () => String(owner.value.userId)
const keyOf = (goodsId: number | string, line?: OwnLine, ownerId = listOwner()) =>
  `${ownerId} ${line?.section === 'audited' ? `line ${line.id}` : goodsId}`

/** The quantity of goods in the material list, as the user last set it. */
export function quantityOf(goodsId: number | string, line?: OwnLine) {
  const known = quantities.get(keyOf(goodsId, line))
  return known?.wished ?? known?.saved ?? 0
}

/** The quantity of a line in the cart. */
export const lineQuantity = (line: CartLine) => (canChange(line) ? quantityOf(line.goodsId, line) : line.qty)

/** Takes note of a quantity that a reply names, unless newer things are known. */
function learn(key: string, saved: number, asOf: number) {
  const known = quantities.get(key)
  if (!known || (known.wished === undefined && known.asOf <= asOf)) quantities.set(key, { saved, asOf })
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

async function askForLines(path: string, buysCoupons = false) {
  const [ownerId, asked] = [listOwner(), changes]
  const list = (await post<MaterialList | undefined>(path, owner.value)) ?? {}
  const lines = linesOf(list, buysCoupons)
  const listed = new Map(
    lines
      .filter(({ section }) => section !== 'coupon')
      .map(line => [keyOf(line.goodsId, line, ownerId), line.qty]),
  )
  // The whole list also says what is not in it.
  const known = buysCoupons ? [] : [...quantities.keys()].filter(key => key.startsWith(`${ownerId} `))
  for (const key of [...known, ...listed.keys()]) learn(key, listed.get(key) ?? 0, asked)
  return { ownerId, list, lines }
}

/** What the server offers of the material list to who buys product coupons. */
export const loadCouponList = () => askForLines('/app/materialList/buyCoupon/list', true)

let lastLoad = 0

/** The material list. Each load brings the badge and the rows of goods on all screens up to date. */
export async function loadMaterialList() {
  const load = ++lastLoad
  const loaded = await askForLines('/app/materialList/list')
  if (load === lastLoad && loaded.ownerId === listOwner()) {
    store.set('cartNums', String(loaded.lines.length))
    const customer = couponOwner(loaded.list)
    if (customer) store.setJson('cartCouponInfo', customer)
    else store.remove('cartCouponInfo')
  }
  return loaded
}

/**
 * Sets the quantity of goods; 0 removes them. Quick taps make one request at a time, the latest quantity last. When
 * the server refuses, the quantity falls back to what it holds, and the user reads why.
 */
export async function setQuantity(goodsId: number | string, wished: number, line?: OwnLine) {
  const key = keyOf(goodsId, line)
  const fields = owner.value
  if (!quantities.has(key)) quantities.set(key, { saved: 0, asOf: 0 })
  const goods = quantities.get(key)!
  const running = goods.wished !== undefined
  goods.wished = wished
  if (running) return

  const saved = save(goods, (quantity, before) =>
    line ? saveLine(line.id, quantity, fields) : saveGoods(goodsId, before, quantity, fields),
  )
  saving.add(saved)
  await saved.finally(() => saving.delete(saved))
}

/** Changes of quantities on their way to the server, each with whether it takes them. */
const saving = new Set<Promise<boolean>>()

/** Waits for all quantities that the user has set. False when the server refused one, which then shows the old number. */
export const areQuantitiesSaved = async () => (await Promise.all(saving)).every(Boolean)

async function save(goods: Quantity, send: (quantity: number, before: number) => Promise<unknown>) {
  try {
    while (goods.wished !== undefined && goods.wished !== goods.saved) {
      const [before, quantity] = [goods.saved, goods.wished]
      await send(quantity, before)
      goods.saved = quantity
      goods.asOf = ++changes
      if (!before || !quantity) materialListChanged()
    }
    return true
  } catch (failure) {
    toast(failureText(failure))
    // The list has changed elsewhere, or the answer alone was lost.
    materialListChanged()
    return false
  } finally {
    goods.wished = undefined
  }
}

function saveGoods(id: number | string, before: number, quantity: number, fields: object) {
  if (quantity === 0) return post('/app/materialList/goods/delete', { ...fields, goodsIdArray: id })
  if (before === 0) return post('/app/materialList/add', { ...fields, params: `${id}-${quantity}` })
  const goodsList = JSON.stringify([{ id: String(id), qty: String(quantity) }])
  return post('/app/materialList/edit/batch', { ...fields, goodsList })
}

// Not by the goods: the same goods may stand in another line, which the user wants to keep.
const saveLine = (id: number, quantity: number, fields: object) =>
  quantity === 0
    ? post('/app/materialList/delete', { ...fields, materialListIds: id })
    : post('/app/materialList/edit/number', { ...fields, materialListId: id, qty: quantity })

async function changeLines(path: string, fields: object) {
  await post(path, { ...owner.value, ...fields })
  changes++
  materialListChanged()
}

/** Adds goods to what the list holds of them already. */
export async function addGoods(goodsId: number | string, quantity: number) {
  await areQuantitiesSaved()
  await changeLines('/app/materialList/add', { params: `${goodsId}-${quantity}` })
  // The next step in a row of these goods counts from here.
  const known = quantities.get(keyOf(goodsId))
  if (known) Object.assign(known, { saved: known.saved + quantity, asOf: changes })
}

/** Deletes lines by their own ids. */
export const removeLines = (ids: (number | string)[]) =>
  changeLines('/app/materialList/delete', { materialListIds: ids.join() })

/** Adds goods by their codes. */
export const addByCode = (goods: { sku: string; qty: number | string }[]) =>
  changeLines('/app/materialList/quickOrder/add', {
    params: goods.map(({ sku, qty }) => `${sku}-${qty}`).join(),
  })

/** Adds the goods of an earlier order. */
export const orderAgain = (orderNumber: string) => changeLines('/app/materialList/again/add', { orderNumber })

const carts = ['cart.html', 'cart']
export const isOnScreen = (id: string) => [...visibleViews.value].some(view => view.id === id)

/**
 * For whoever has added or removed lines: open carts load again, and with them the badge and the rows of goods on all
 * screens. A changed quantity needs no word, it is known everywhere at once.
 */
export function materialListChanged() {
  for (const id of [...carts, 'couponCart']) fire(id, 'refreshCarData')
  // Covered carts wait, and somebody must count the lines.
  return carts.some(isOnScreen) ? undefined : loadMaterialList().catch(() => {})
}
