import { inTurn, uploadPictureToService } from '@/core/server/pictures'
import { post } from '@/core/server/request'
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
 * Sends the pictures of vouchers, before the vouchers themselves. Each keeps the address that its picture gets: none is
 * sent twice. When one fails the user reads which, `mark` is told its place, and what was to follow ends.
 */
export async function sendPictures(vouchers: OrderVoucher[], mark?: (place: number) => void) {
  const own = vouchers.filter(({ photoUrl }) => isLocal(photoUrl))
  await inTurn(own, async voucher => {
    await sendPicture(voucher)
    if (!isLocal(voucher.photoUrl)) return
    const failed = vouchers.indexOf(voucher)
    mark?.(failed)
    void alert(`第${failed + 1}组凭证：图片上传失败，请把图片裁剪小些再试！`, { title: '提示' })
    throw new Ended()
  })
}

/** Sends all vouchers of a requisition order, to be checked or as approved: they take the place of those before. */
export function sendVouchers(purpose: keyof typeof paths, order: string, vouchers: OrderVoucher[]) {
  const paymentInformation = writeJson(vouchers.map(makeEntry))
  return post(paths[purpose], { ...me(), mainPurchaseNo: order, type: 'AUDIT', paymentInformation })
}

const isLocal = (picture = '') => picture !== '' && !picture.includes('http')

async function sendPicture(voucher: OrderVoucher) {
  const { photoUrl = '' } = voucher
  const address = await uploadPictureToService(photoUrl, 'requisitionProof')
  if (!address || isLocal(address)) return
  Object.assign(voucher, { photoUrl: address, transferNumber: nameOf(photoUrl) })
  void deleteLocalFileOrDirectory(photoUrl)
}

const nameOf = (picture: string) => picture.split('/').at(-1)!.replace('.jpg', '')

function makeEntry(voucher: OrderVoucher) {
  const { orderNo, payType = '', posNumber, beneficiaryBank, money, payTime, remark, photoUrl = '' } = voucher
  const code = kindCode(payType)
  const known = photoUrl && code === 'POS' ? posNumber : nameOf(photoUrl)
  return {
    mainPurchaseNo: orderNo,
    // What the app doesn't know it leaves as it came.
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
