import { reactive, ref } from 'vue'
import { mobilePattern, withoutSpaces } from '@/core/texts/format'
import { useCreation } from '@/core/server/create'
import { useUnsavedForm } from '@/core/entry/unsaved'
import { alert, toast } from '@/platform/dialogs'
import { deleteLocalFileOrDirectory } from '@/platform/files'
import { emptyDraft, sendPhotoOrder } from './photo-orders'

/** A photo order that the user puts together. `showOrders` leads to his list once it is there, or may be. */
export function useNewPhotoOrder(showOrders: () => unknown, { joinsName = false } = {}) {
  const draft = reactive(emptyDraft())
  const { fill, saved } = useUnsavedForm(draft)
  /** Submitted, and not known to have arrived: what the user has put together stays for another try. */
  const isOpen = ref(false)
  const orders = useCreation('photoOrder', {
    question: '上次提交的订单可能已经成功，确认再次提交吗？',
    yes: '再次提交',
    no: '查看订单',
    show: showOrders,
  })

  /** For another order: its customer stays. */
  function renew() {
    isOpen.value = false
    orders.beginAnother()
    Object.assign(draft, { ...emptyDraft(), name: draft.name, phone: draft.phone })
    saved()
  }

  async function submit() {
    const name = joinsName ? withoutSpaces(draft.name) : draft.name
    if (!draft.pictures.length) return toast('请选择至少一张图片')
    if (!name) return toast('请填写联系人姓名')
    if (!mobilePattern.test(draft.phone)) return toast('请填写正确的手机号码!')
    isOpen.value = true
    await orders.create(() => sendPhotoOrder({ ...draft, name }))
    draft.pictures.forEach(picture => void deleteLocalFileOrDirectory(picture))
    renew()
    void alert('您的订单已提交，客服会尽快跟您联系！')
    showOrders()
  }

  return { draft, isOpen, fill, renew, submit }
}
