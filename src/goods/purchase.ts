import { quantityOf, setQuantity, withQuantities } from '@/cart/material-list'
import { post } from '@/core/request'
import { updateParams } from '@/core/staff'
import { me } from '@/core/user'

/**
 * Adds goods to what the material list holds of them. False when the server refused: the user has read why.
 * Goods can be opened without a list that knows their quantity, so it is asked first.
 */
export async function addToMaterialList(goodsId: number | string, quantity: number) {
  const fields = updateParams({ ...me(), goodsId })
  const listed = post<{ qty: number | string | null } | null>('/app/materialList/goods/qty', fields)
  await withQuantities(listed.then(held => ({ list: [{ id: goodsId, materialQty: held?.qty }] })))
  const total = quantityOf(goodsId) + quantity
  await setQuantity(goodsId, total)
  return quantityOf(goodsId) === total
}
