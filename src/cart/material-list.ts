import { reactive } from 'vue'
import { failureText, post } from '@/core/request'
import { updateParams } from '@/core/staff'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { fire } from '@/platform/views'

// The material list is the cart, kept on the server. Goods appear on many open screens at once; what is known of
// their quantities stands here, so that all of them show the same.

interface Quantity {
  /** What the server holds. */
  saved: number
  /** What the user has set and the server has not accepted yet. */
  wished?: number
  /** When the server last accepted a change. */
  changed: number
}

const quantities = reactive(new Map<string, Quantity>())
let moment = 0

/** Whose list it is: the user's own, or that of the decoration company served. */
const owner = () => updateParams(me())
const keyOf = (goodsId: number | string) => `${owner().userId} ${goodsId}`

/** The quantity of goods in the material list, as the user last set it. */
export function quantityOf(goodsId: number | string) {
  const known = quantities.get(keyOf(goodsId))
  return known?.wished ?? known?.saved ?? 0
}

interface Listed {
  id: number | string
  materialQty?: number | string | null
}

/** Asks for goods and takes note of the quantities in the reply, unless they were changed since the question. */
export async function withQuantities<Reply extends { list?: Listed[] } | undefined>(
  question: Promise<Reply>,
) {
  const asked = moment
  const keyFor = keyOf('')
  const reply = await question
  for (const { id, materialQty } of reply?.list ?? []) {
    const known = quantities.get(keyFor + id)
    if (known && (known.wished !== undefined || known.changed > asked)) continue
    quantities.set(keyFor + id, { saved: Number(materialQty) || 0, changed: 0 })
  }
  return reply
}

/**
 * Sets the quantity of goods; 0 removes them. Quick taps make one request at a time, the latest quantity last. When
 * the server refuses, the quantity falls back to what it holds, and the user reads why.
 */
export async function setQuantity(goodsId: number | string, wished: number) {
  const key = keyOf(goodsId)
  const fields = owner()
  if (!quantities.has(key)) quantities.set(key, { saved: 0, changed: 0 })
  const goods = quantities.get(key)!
  const running = goods.wished !== undefined
  goods.wished = wished
  if (running) return

  try {
    while (goods.wished !== undefined && goods.wished !== goods.saved) {
      const quantity = goods.wished
      await save(goodsId, goods.saved, quantity, fields)
      goods.saved = quantity
      goods.changed = ++moment
      materialListChanged()
    }
  } catch (failure) {
    toast(failureText(failure))
  } finally {
    goods.wished = undefined
  }
}

function save(id: number | string, before: number, quantity: number, fields: object) {
  if (quantity === 0) return post('/app/materialList/goods/delete', { ...fields, goodsIdArray: id })
  if (before === 0) return post('/app/materialList/add', { ...fields, params: `${id}-${quantity}` })
  const goodsList = JSON.stringify([{ id: String(id), qty: String(quantity) }])
  return post('/app/materialList/edit/batch', { ...fields, goodsList })
}

/** The material list counts its lines again, and with them the badge. */
export const materialListChanged = () => ['cart.html', 'cart'].forEach(id => fire(id, 'refresh'))
