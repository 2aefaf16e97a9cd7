import { uploadInTurn, uploadPicture } from '@/core/server/pictures'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { tryToDeleteFiles } from '@/platform/files'
import { writeJson } from '@/platform/json'
import { voucherKindCode, type VoucherRecord } from './voucher'

/** A voucher that pays for a requisition order. */
export interface OrderVoucher extends VoucherRecord {
  orderNo: string
  /** The number by which finance finds a picture that this app has sent. */
  transferNumber?: string
}

const paths = {
  submit: '/app/jms/order/submit/credentials/order',
  approve: '/app/jms/order/check/main/order',
}

export type SentVoucher = ReturnType<typeof toSentVoucher>

/**
 * Uploads the pictures of vouchers that are still on the phone. Call this before `sendVouchers`. Each voucher keeps the
 * new address of its picture, so no picture is sent twice.
 * If an upload fails, the user reads for which voucher, and the action ends. `markFailed` gets the position of this
 * voucher in the list.
 */
export async function uploadRequisitionVoucherPictures(
  vouchers: OrderVoucher[],
  markFailed?: (place: number) => void,
) {
  const own = vouchers.filter(({ photoUrl }) => isOnPhone(photoUrl))
  await uploadInTurn(own, async voucher => {
    await uploadRequisitionVoucherPicture(voucher)
    if (!isOnPhone(voucher.photoUrl)) return
    const failed = vouchers.indexOf(voucher)
    markFailed?.(failed)
    void alert(`第${failed + 1}组凭证：图片上传失败，请把图片裁剪小些再试！`, { title: '提示' })
    throw new ActionEnded()
  })
}

/**
 * Sends all vouchers of a requisition order. They replace the order's earlier vouchers. "submit": somebody still has to
 * check them. "approve": the user has checked them.
 */
export function sendVouchers(purpose: keyof typeof paths, order: string, vouchers: OrderVoucher[]) {
  const paymentInformation = writeJson(vouchers.map(toSentVoucher))
  return post(paths[purpose], { ...me(), mainPurchaseNo: order, type: 'AUDIT', paymentInformation })
}

const isOnPhone = (picture = '') => picture !== '' && !picture.includes('http')

async function uploadRequisitionVoucherPicture(voucher: OrderVoucher) {
  const { photoUrl = '' } = voucher
  const address = await uploadPicture(photoUrl, 'requisitionProof')
  if (!address || isOnPhone(address)) return
  Object.assign(voucher, { photoUrl: address, transferNumber: pictureName(photoUrl) })
  void tryToDeleteFiles(photoUrl)
}

const pictureName = (picture: string) => picture.split('/').at(-1)!.replace('.jpg', '')

function toSentVoucher(voucher: OrderVoucher) {
  const { orderNo, payType = '', posNumber, beneficiaryBank, money, payTime, remark, photoUrl = '' } = voucher
  const code = voucherKindCode(payType)
  const known = photoUrl && code === 'POS' ? posNumber : pictureName(photoUrl)
  return {
    mainPurchaseNo: orderNo,
    // A code that the app doesn't know goes back unchanged.
    payType: code ?? (payType || '-'),
    posNumber,
    beneficiaryBank,
    money,
    payTime,
    remark,
    transferNumber: voucher.transferNumber ?? known,
    photoUrl,
  }
}
