import { isPayMethodWithTL } from '@/core/money/online-payment'
import { sendPictures } from '@/core/server/pictures'
import { codeKinds, processorOf, readPayCode, type Charge, type CodeKind } from '@/wallet/collection/pay-code'

// A customer at the door can pay by scanning a code. The receipt is sent for the code: its payment confirms it.

export const receiptCodeKinds = ['ZFBQRCODE', 'WXQRCODE'] as const satisfies CodeKind[]

/** The code for a way to pay, by the name that the server gives it; nothing for cash and the like. */
export const codeKindOf = (paymentMethod: string) =>
  receiptCodeKinds.find(kind => codeKinds[kind].app === paymentMethod)

interface Receipt {
  fields: object
  photos: Parameters<typeof sendPictures>[2]
}

/** For `usePayCode`: each code sends the receipt as it is then, with the app that is to pay. */
export const receiptCharge = (orderNumber: string, receipt: () => Receipt): Charge => ({
  owner: `receipt,${orderNumber}`,
  async createCode(kind) {
    const { fields, photos } = receipt()
    const { app } = codeKinds[kind]
    const payMethod = isPayMethodWithTL() ? 'H5_CASHIER_VSP_ORG' : undefined
    const envelope = await sendPictures(
      `/app/${processorOf(kind)}/deliverOrder/qrCode/pay`,
      { ...fields, paymentMethod: app, payMethod },
      photos,
    )
    const fallback = `获取${payMethod ? '' : app}二维码失败，请稍后重试！`
    return readPayCode(kind, envelope, { payMethod, fallback })
  },
})
