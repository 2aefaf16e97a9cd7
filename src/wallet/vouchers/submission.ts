import { uploadPictureToService } from '@/core/pictures'
import { post } from '@/core/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { deleteLocalFileOrDirectory } from '@/platform/files'
import { writeJson } from '@/platform/json'
import { kindCode, type VoucherRecord } from './voucher'

/** A voucher in the list of the requisition order that it pays. */
export type OrderVoucher = VoucherRecord & { orderNo: string }

const paths = {
  submit: '/app/jms/order/submit/credentials/order',
  approve: '/app/jms/order/check/main/order',
}

export type VoucherEntry = Awaited<ReturnType<typeof makeEntry>>

/**
 * Sends all vouchers of a requisition order, to be checked or as approved, once the server has their pictures. When one
 * fails the user reads which, `mark` is told its voucher, and nothing is sent.
 */
export async function sendVouchers(
  purpose: keyof typeof paths,
  order: string,
  vouchers: OrderVoucher[],
  mark?: (failed: OrderVoucher) => void,
) {
  const entries = await Promise.all(vouchers.map(makeEntry))
  const failed = entries.findIndex(entry => isLocal(entry.photoUrl))
  if (failed >= 0) {
    mark?.(vouchers[failed]!)
    void alert(`第${failed + 1}组凭证：图片上传失败，请把图片裁剪小些再试！`, { title: '提示' })
    throw new Ended()
  }
  const fields = { ...me(), mainPurchaseNo: order, type: 'AUDIT', paymentInformation: writeJson(entries) }
  await post(paths[purpose], fields)
  for (const { photoUrl = '' } of vouchers) void deleteLocalFileOrDirectory(photoUrl)
}

const isLocal = (picture: string) => picture !== '' && !picture.includes('http')

async function makeEntry(voucher: OrderVoucher) {
  const { orderNo, payType = '', posNumber, beneficiaryBank, money, payTime, remark, photoUrl = '' } = voucher
  const fileName = photoUrl.split('/').at(-1)!.replace('.jpg', '')
  return {
    mainPurchaseNo: orderNo,
    payType: kindCode(payType) ?? '-',
    posNumber,
    beneficiaryBank,
    money,
    payTime,
    remark,
    /** By this finance finds the picture. */
    transferNumber: photoUrl.includes('http') && payType.includes('POS') ? posNumber : fileName,
    // A picture that fails stays a local one.
    photoUrl: (isLocal(photoUrl) && (await uploadPictureToService(photoUrl, 'requisitionProof'))) || photoUrl,
  }
}
