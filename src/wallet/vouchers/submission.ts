import { uploadPictureToService } from '@/core/pictures'
import { post } from '@/core/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { deleteLocalFileOrDirectory } from '@/platform/files'
import { writeJson } from '@/platform/json'
import { kindCode, type VoucherRecord } from './voucher'

/** A voucher in the list of the requisition order that it pays. */
export interface OrderVoucher extends VoucherRecord {
  orderNo: string
  /** By this finance finds a picture that was sent from here. */
  transferNumber?: string
}

const paths = {
  submit: '/app/jms/order/submit/credentials/order',
  approve: '/app/jms/order/check/main/order',
}

export type VoucherEntry = ReturnType<typeof makeEntry>

/**
 * Sends all vouchers of a requisition order, to be checked or as approved, once the server has their pictures. A voucher
 * keeps the address that its picture gets there: none is sent twice. When one fails the user reads which, `mark` is told
 * its voucher, and nothing is sent.
 */
export async function sendVouchers(
  purpose: keyof typeof paths,
  order: string,
  vouchers: OrderVoucher[],
  mark?: (failed: OrderVoucher) => void,
) {
  await Promise.all(vouchers.map(sendPicture))
  const failed = vouchers.findIndex(({ photoUrl }) => isLocal(photoUrl))
  if (failed >= 0) {
    mark?.(vouchers[failed]!)
    void alert(`第${failed + 1}组凭证：图片上传失败，请把图片裁剪小些再试！`, { title: '提示' })
    throw new Ended()
  }
  const paymentInformation = writeJson(vouchers.map(makeEntry))
  await post(paths[purpose], { ...me(), mainPurchaseNo: order, type: 'AUDIT', paymentInformation })
}

const isLocal = (picture = '') => picture !== '' && !picture.includes('http')

async function sendPicture(voucher: OrderVoucher) {
  const { photoUrl = '' } = voucher
  const address = isLocal(photoUrl) && (await uploadPictureToService(photoUrl, 'requisitionProof'))
  if (!address || isLocal(address)) return
  Object.assign(voucher, { photoUrl: address, transferNumber: nameOf(photoUrl) })
  void deleteLocalFileOrDirectory(photoUrl)
}

const nameOf = (picture: string) => picture.split('/').at(-1)!.replace('.jpg', '')

function makeEntry(voucher: OrderVoucher) {
  const { orderNo, payType = '', posNumber, beneficiaryBank, money, payTime, remark, photoUrl = '' } = voucher
  const known = photoUrl && payType.includes('POS') ? posNumber : nameOf(photoUrl)
  return {
    mainPurchaseNo: orderNo,
    payType: kindCode(payType) ?? '-',
    posNumber,
    beneficiaryBank,
    money,
    payTime,
    remark,
    transferNumber: voucher.transferNumber ?? known,
    photoUrl,
  }
}
