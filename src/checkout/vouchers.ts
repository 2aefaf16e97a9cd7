import { uploadPictureToService } from '@/core/pictures'
import { Ended } from '@/platform/ended'
import { deleteLocalFileOrDirectory } from '@/platform/files'

export const mostVouchers = 3

const isUploaded = (picture: string) => picture.startsWith('http')

/**
 * Sends pictures of a payment, and gives their addresses joined by commas. In the list they stand by their address from
 * then on, so that none is sent twice. When one fails, the user reads why, and what was to follow ends.
 */
export async function uploadVouchers(pictures: string[]) {
  const send = async (picture: string, place: number) => {
    const address = isUploaded(picture) ? picture : await uploadPictureToService(picture, 'paymentVoucher')
    if (!address || address === picture) return
    pictures[place] = address
    await deleteLocalFileOrDirectory(picture)
  }
  await Promise.all(pictures.map(send))
  if (!pictures.every(isUploaded)) throw new Ended()
  return pictures.join()
}
