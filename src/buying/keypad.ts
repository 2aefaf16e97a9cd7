import { openview, type View } from '@/platform/views'

/** What a view does with the quantity typed; only one keypad can be open. */
const waiting = new WeakMap<View, (typed: number) => unknown>()

/** Lets the user type a quantity on the app's own keypad. Emptied, it answers 0. */
export function openKeypad(
  view: View,
  goodsId: number | string,
  quantity: number,
  done: (typed: number) => unknown,
) {
  if (!waiting.has(view))
    view.on('handleGoodsQtyWithCart', ({ goodsQty }: { goodsQty: string }) =>
      waiting.get(view)?.(Number(goodsQty)),
    )
  waiting.set(view, done)
  const extrasobj = { keyboardType: 'GoodsQty', GoodsQty: String(quantity), goodsId, isUseDecimal: false }
  openview({ view: 'qdrCustomKeyBoardView', extrasobj }, view.id)
}
