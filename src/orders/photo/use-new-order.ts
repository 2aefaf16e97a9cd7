import { reactive, ref } from 'vue'
import { mobilePattern, withoutSpaces } from '@/core/texts/format'
import { useCreationWithoutDuplicates } from '@/core/server/create'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { alert, toast } from '@/platform/dialogs'
import { tryToDeleteFiles } from '@/platform/files'
import { emptyPhotoOrder, sendPhotoOrder } from './photo-orders'

/**
 * Holds the entries for a new photo order, and sends them. `showOrders` opens the list in which the new order should
 * be. `removesNameSpaces` removes the spaces from the customer's name.
 */
export function useNewPhotoOrder(showOrders: () => unknown, { removesNameSpaces = false } = {}) {
  const draft = reactive(emptyPhotoOrder())
  const { fill, saved } = useUnsavedForm(draft)
  /** Whether an order was submitted, but not confirmed: it may not have arrived. The entries stay for another try. */
  const isUnconfirmed = ref(false)
  const orders = useCreationWithoutDuplicates('photoOrder', {
    question: '上次提交的订单可能已经成功，确认再次提交吗？',
    yes: '再次提交',
    no: '查看订单',
    show: showOrders,
  })

  /** Empties the form for another order, but keeps the customer's name and phone number. */
  function renew() {
    isUnconfirmed.value = false
    orders.beginAnother()
    Object.assign(draft, { ...emptyPhotoOrder(), name: draft.name, phone: draft.phone })
    saved()
  }

  async function submit() {
    const name = removesNameSpaces ? withoutSpaces(draft.name) : draft.name
    if (!draft.pictures.length) return toast('请选择至少一张图片')
    if (!name) return toast('请填写联系人姓名')
    if (!mobilePattern.test(draft.phone)) return toast('请填写正确的手机号码!')
    isUnconfirmed.value = true
    await orders.create(() => sendPhotoOrder({ ...draft, name }))
    draft.pictures.forEach(picture => void tryToDeleteFiles(picture))
    renew()
    void alert('您的订单已提交，客服会尽快跟您联系！')
    showOrders()
  }

  return { draft, isUnconfirmed, fill, renew, submit }
}
