import { uploadVouchers } from '@/checkout/vouchers'
import { saidIfRefused } from '@/core/server/refusals'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import type { ArtPaintOrder } from '../order'
import { depositNumber, type OrderDraft } from './draft'

// The pictures of an order's contract. They are filed with those that prove payments.

export const contractPictures = ({ orderPhotos = '' }: Pick<ArtPaintOrder, 'orderPhotos'>) =>
  orderPhotos.split(',').filter(Boolean)

/** Saves the pictures when the user has changed them. What can't be saved ends what was to follow. */
export async function saveContract(draft: OrderDraft) {
  const { contract } = draft
  if (!contract) return
  if (contract.join() !== contractPictures(draft.order).join()) {
    const orderPhotos = await uploadVouchers(contract)
    const fields = { ...me(), orderNumber: depositNumber(draft), orderPhotos }
    const sent = post('/app/order/submitOrderPhotos', fields, { timeout: settings.isLongTimeOut })
    await saidIfRefused(sent, '提交合同信息错误，请重试！')
    draft.order = { ...draft.order, orderPhotos }
  }
  draft.contract = undefined
}
