import { uploadPictures } from '@/core/server/pictures'

export const mostVouchers = 3

/** Sends pictures of a payment, as `uploadPictures` does. */
export const uploadVouchers = (pictures: string[]) => uploadPictures(pictures, 'paymentVoucher')
