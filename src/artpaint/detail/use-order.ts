import { shallowRef, watch } from 'vue'
import { reportStateToList } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { stopAskingAboutDuplicatesOnceSeen } from '@/core/server/create'
import { useRecordChangeCheck } from '@/core/server/shared-record'
import { useUnsavedWarning } from '@/core/entry/unsaved'
import { useAction, useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { artOrderStatusText } from '../lines'
import { loadArtOrder, orderRequestFields } from '../order'
import {
  newArtOrderDraft,
  renewDraft,
  addChosenEffects,
  type ChosenForOrder,
  type ArtOrderDraft,
} from './draft'
import { hasUnsavedChanges, saveEffects, saveSurcharges } from './saving'

/** Loads the order of this screen, and keeps what the user changes in it. */
export function useEditableArtOrder() {
  const view = useView<'page/artPaint/artPaintDetail'>()
  const number = view.extras.artLacquerNo ?? ''
  const draft = shallowRef<ArtOrderDraft>()
  const questionNow = () => orderRequestFields(number, view.extras, draft.value?.order)
  /** The fields that loaded the order last. Screens that open from here load it in the same way. */
  const question = shallowRef(questionNow())

  async function load() {
    question.value = questionNow()
    const order = await loadArtOrder(question.value)
    if (!order) throw new Refusal({ code: 0 })
    return order
  }
  const loaded = useLoad(load, {
    follows: 'artOrder',
    only: number,
    isSecondary: true,
    fallback: '获取艺术漆订单详情失败,请重试!',
  })
  const order = { ...loaded, data: draft }
  useUnsavedWarning(() => Boolean(draft.value && hasUnsavedChanges(draft.value)))
  // After a payment request without an answer, the app asks before the next payment. When the user has seen the
  // payments on this screen, it doesn't ask.
  stopAskingAboutDuplicatesOnceSeen(
    'order',
    () => !loaded.loading.value && !loaded.failure.value,
    () => `art ${number}`,
  )

  /** Updates the draft even if the order is the same: lines that were saved meanwhile have got their ids. */
  async function loadForDraft() {
    const hasCome = await order.load()
    if (hasCome && draft.value && loaded.data.value) renewDraft(draft.value, loaded.data.value)
    return hasCome
  }

  const mustBeUnchanged = useRecordChangeCheck(
    { load: loadForDraft },
    { seen: () => draft.value?.order.status, text: '订单状态已变更，请核对后再操作！' },
  )

  // Runs at once (`sync`): actions that wait for the order continue with its newest state.
  watch(
    loaded.data,
    now => {
      if (!now) return
      if (draft.value) renewDraft(draft.value, now)
      else draft.value = newArtOrderDraft(view.extras, now, mustBeUnchanged)
    },
    { flush: 'sync' },
  )

  /** Saves the user's other changes after the days of a visit were changed. */
  const { run: saveOtherChanges } = useAction(
    async () => {
      if (draft.value?.effects) await saveEffects(draft.value)
      if (draft.value) await saveSurcharges(draft.value)
    },
    { changes: ['artOrder', number] },
  )

  // Effects that a request for sample boards has changed are saved as soon as the order is loaded. The user's
  // other changes are not saved with them.
  const proofedEffects = shallowRef<ChosenForOrder>()
  const { run: saveProofedEffects } = useAction(
    async (chosen: ChosenForOrder) => {
      addChosenEffects(draft.value!, chosen)
      await saveEffects(draft.value!)
      toast('修改成功！')
    },
    { changes: ['artOrder', number] },
  )
  watch([draft, proofedEffects], ([isThere, chosen]) => {
    if (!isThere || !chosen) return
    proofedEffects.value = undefined
    void saveProofedEffects(chosen)
  })

  view.on('saveOrderInfo', () => saveOtherChanges())
  view.on('proofedEffects', chosen => (proofedEffects.value = chosen))
  reportStateToList(number, () => artOrderStatusText(loaded.data.value?.status))
  return { order, question }
}
