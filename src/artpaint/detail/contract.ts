import { uploadVouchers } from '@/checkout/vouchers'
import { saidIfRefused } from '@/core/server/refusals'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { contractPictures, depositNumber, type OrderDraft } from './draft'

// The pictures of an order's contract. They are filed with those that prove payments.

export const mostPictures = 4

const isChanged = ({ contract, order }: OrderDraft) =>
  contract && contract.join() !== contractPictures(order).join()

/** Saves the pictures when the user has changed them. What can't be saved ends what was to follow. */
export async function saveContract(draft: OrderDraft) {
  if (isChanged(draft)) {
    await uploadVouchers(draft.contract!)
    // Others may have added some, and that takes as long as the pictures need.
    await draft.mustBeAsSeen()
  }
  if (isChanged(draft)) {
    const contract = draft.contract!
    if (contract.length > mostPictures) {
      toast(`合同图片最多上传${mostPictures}张！`)
      throw new Ended()
    }
    const orderPhotos = contract.join()
    const fields = { ...me(), orderNumber: depositNumber(draft), orderPhotos }
    const sent = post('/app/order/submitOrderPhotos', fields, { timeout: settings.isLongTimeOut })
    await saidIfRefused(sent, '提交合同信息错误，请重试！')
    draft.order = { ...draft.order, orderPhotos }
  }
  draft.contract = undefined
}
