import { shallowRef, watch } from 'vue'
import { Refusal } from '@/core/request'
import { useAction, useLoad } from '@/core/work'
import { useOrderChanges } from '@/orders/changes'
import { useView } from '@/platform/use-view'
import { loadArtOrder, orderQuestion } from '../order'
import { newDraft, renew, type OrderDraft } from './draft'
import { saveEffects, saveSurcharges } from './saving'

/** The order that the screen shows, with what the user has entered over it. */
export function useOrder() {
  const view = useView<'page/artPaint/artPaintDetail'>()
  const draft = shallowRef<OrderDraft>()
  const ask = () => orderQuestion(view.extras.artLacquerNo ?? '', view.extras, draft.value?.order)
  /** As it was asked last: what opens from here asks the same. */
  const question = shallowRef(ask())

  async function load() {
    question.value = ask()
    const order = await loadArtOrder(question.value)
    if (!order) throw new Refusal({ code: 0 })
    return order
  }
  const loaded = useLoad(load, { fallback: '获取艺术漆订单详情失败,请重试!' })
  const order = { ...loaded, data: draft }

  async function reload() {
    await order.load()
    return !order.failure.value
  }

  // At once: whoever waits for the order goes on with it as it is then.
  watch(
    loaded.data,
    now => {
      if (!now) return
      if (draft.value) renew(draft.value, now)
      else draft.value = newDraft(view.extras, now)
    },
    { flush: 'sync' },
  )

  /** The days of a dispatch were moved: what the user has changed besides is saved with them, if it can be. */
  const { run: takeMoved } = useAction(async () => {
    try {
      if (draft.value?.effects) await saveEffects(draft.value)
      if (draft.value) await saveSurcharges(draft.value)
    } finally {
      await order.load()
    }
  })

  view.on('saveOrderInfo', () => takeMoved())
  view.on('artPaintDetailRefresh', order.load)
  useOrderChanges(order.load)
  return { order, question, reload }
}
