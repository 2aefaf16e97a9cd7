import { shallowRef, watch } from 'vue'
import { tellList } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { useSeen } from '@/core/server/create'
import { useAsSeen } from '@/core/server/shared-record'
import { useUnsaved } from '@/core/entry/unsaved'
import { useAction, useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { artOrderStatusText } from '../lines'
import { loadArtOrder, orderQuestion } from '../order'
import { newDraft, renew, takeChosen, type ChosenForOrder, type OrderDraft } from './draft'
import { isUnsaved, saveEffects, saveSurcharges } from './saving'

/** The order that the screen shows, with what the user has entered over it. */
export function useOrder() {
  const view = useView<'page/artPaint/artPaintDetail'>()
  const number = view.extras.artLacquerNo ?? ''
  const draft = shallowRef<OrderDraft>()
  const ask = () => orderQuestion(number, view.extras, draft.value?.order)
  /** As it was asked last: what opens from here asks the same. */
  const question = shallowRef(ask())

  async function load() {
    question.value = ask()
    const order = await loadArtOrder(question.value)
    if (!order) throw new Refusal({ code: 0 })
    return order
  }
  const loaded = useLoad(load, {
    follows: 'artOrder',
    only: number,
    isAside: true,
    fallback: '获取艺术漆订单详情失败,请重试!',
  })
  const order = { ...loaded, data: draft }
  useUnsaved(() => Boolean(draft.value && isUnsaved(draft.value)))
  // It shows its payments: one that got no answer, too.
  useSeen(
    'order',
    () => !loaded.loading.value && !loaded.failure.value,
    () => `art ${number}`,
  )

  /** Renews the draft also when the order is as it was: lines that were saved meanwhile have ids by now. */
  async function loadForDraft() {
    const hasCome = await order.load()
    if (hasCome && draft.value && loaded.data.value) renew(draft.value, loaded.data.value)
    return hasCome
  }

  const mustBeAsSeen = useAsSeen(
    { load: loadForDraft },
    { seen: () => draft.value?.order.status, text: '订单状态已变更，请核对后再操作！' },
  )

  // At once: whoever waits for the order goes on with it as it is then.
  watch(
    loaded.data,
    now => {
      if (!now) return
      if (draft.value) renew(draft.value, now)
      else draft.value = newDraft(view.extras, now, mustBeAsSeen)
    },
    { flush: 'sync' },
  )

  /** The days of a dispatch were moved: what the user has changed besides is saved with them, if it can be. */
  const { run: takeMoved } = useAction(
    async () => {
      if (draft.value?.effects) await saveEffects(draft.value)
      if (draft.value) await saveSurcharges(draft.value)
    },
    { changes: ['artOrder', number] },
  )

  // What a request for sample boards has changed is saved as soon as the order is there, and nothing else with it.
  const proofed = shallowRef<ChosenForOrder>()
  const { run: saveProofed } = useAction(
    async (chosen: ChosenForOrder) => {
      takeChosen(draft.value!, chosen)
      await saveEffects(draft.value!)
      toast('修改成功！')
    },
    { changes: ['artOrder', number] },
  )
  watch([draft, proofed], ([isThere, chosen]) => {
    if (!isThere || !chosen) return
    proofed.value = undefined
    void saveProofed(chosen)
  })

  view.on('saveOrderInfo', () => takeMoved())
  view.on('proofedEffects', chosen => (proofed.value = chosen))
  tellList(number, () => artOrderStatusText(loaded.data.value?.status))
  return { order, question }
}
