import type { View } from '@/platform/views'
import { openview } from '@/platform/views'
import { quantityOf, setQuantity } from './material-list'

const listening = new WeakSet<View>()

/** Lets the user type a quantity on the app's own keypad. To empty it or to type 0 removes the goods: no question follows. */
export function openKeypad(view: View, goodsId: number | string) {
  if (!listening.has(view)) {
    listening.add(view)
    view.on('handleGoodsQtyWithCart', (typed: { goodsId: number | string; goodsQty: string }) =>
      setQuantity(typed.goodsId, Number(typed.goodsQty)),
    )
  }
  const extrasobj = {
    keyboardType: 'GoodsQty',
    GoodsQty: String(quantityOf(goodsId)),
    goodsId,
    isUseDecimal: false,
  }
  openview({ view: '/qdrCustomKeyBoardView', extrasobj }, view.id)
}
