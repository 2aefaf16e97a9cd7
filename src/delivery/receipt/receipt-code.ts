import { isThroughAllinpay } from '@/core/money/online-payment'
import { postPicturesForEnvelope } from '@/core/server/pictures'
import {
  codeKinds,
  processorForCode,
  parsePayCode,
  type Charge,
  type CodeKind,
} from '@/wallet/collection/pay-code'

// A customer at the door can pay by scanning a code. The app sends the receipt when it asks for the code, and the
// payment confirms the receipt.

export const receiptPayCodeKinds = ['ZFBQRCODE', 'WXQRCODE'] as const satisfies CodeKind[]

/** Returns nothing for a method without a code, such as cash. */
export const payCodeKindForMethod = (paymentMethod: string) =>
  receiptPayCodeKinds.find(kind => codeKinds[kind].app === paymentMethod)

interface ReceiptRequest {
  fields: object
  photos: Parameters<typeof postPicturesForEnvelope>[2]
}

/** Describes the payment for `usePayCode`. Each request for a code sends the current entries of the receipt. */
export const chargeForDelivery = (orderNumber: string, receipt: () => ReceiptRequest): Charge => ({
  owner: `receipt,${orderNumber}`,
  async createCode(kind) {
    const { fields, photos } = receipt()
    const { app } = codeKinds[kind]
    const payMethod = isThroughAllinpay() ? 'H5_CASHIER_VSP_ORG' : undefined
    const envelope = await postPicturesForEnvelope(
      `/app/${processorForCode(kind)}/deliverOrder/qrCode/pay`,
      { ...fields, paymentMethod: app, payMethod },
      photos,
    )
    const fallback = `获取${payMethod ? '' : app}二维码失败，请稍后重试！`
    return parsePayCode(kind, envelope, { payMethod, fallback })
  },
})
