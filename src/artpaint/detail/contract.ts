import { uploadVouchers } from '@/checkout/vouchers'
import { withDefaultReason } from '@/core/server/refusals'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { contractPictures, depositOrderNumber, type ArtOrderDraft } from './draft'

// Saving the pictures of a customer's contract. They are uploaded like the proofs of payments.

export const maxContractPictures = 4

const hasChangedContract = ({ contract, order }: ArtOrderDraft) =>
  contract && contract.join() !== contractPictures(order).join()

/** Saves the contract's pictures if the user has changed them. Ends the action if they can't be saved. */
export async function saveContractPictures(draft: ArtOrderDraft) {
  if (hasChangedContract(draft)) {
    await uploadVouchers(draft.contract!)
    // Other users may have added pictures during the upload.
    await draft.mustBeUnchanged()
  }
  if (hasChangedContract(draft)) {
    const contract = draft.contract!
    if (contract.length > maxContractPictures) {
      toast(`合同图片最多上传${maxContractPictures}张！`)
      throw new ActionEnded()
    }
    const orderPhotos = contract.join()
    const fields = { ...me(), orderNumber: depositOrderNumber(draft), orderPhotos }
    const sent = post('/app/order/submitOrderPhotos', fields, { timeout: settings.longRequestTimeout })
    await withDefaultReason(sent, '提交合同信息错误，请重试！')
    draft.order = { ...draft.order, orderPhotos }
  }
  draft.contract = undefined
}
