import { uploadPictures } from '@/core/server/pictures'

export const mostVouchers = 3

/** Returns the addresses of the uploaded pictures, joined by commas. */
export const uploadVouchers = (pictures: string[]) => uploadPictures(pictures, 'paymentVoucher')
