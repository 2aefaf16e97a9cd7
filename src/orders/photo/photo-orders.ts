import { withoutBreaks } from '@/core/texts/format'
import { postPictures } from '@/core/server/pictures'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import { store } from '@/platform/store'

// Users who don't want to search for goods can send pictures of them. Customer service makes orders from the pictures.

/** An order that consists of pictures. Its fields are shown as the server sends them. */
export interface PhotoOrder {
  id: number | string
  photoOrderNo?: string
  createTime?: string
  status?: string
  contactName?: string
  contactPhone?: string
  remark?: string
  picUrls?: string[]
  /** The numbers of the orders that customer service has made from the pictures. */
  orderNos?: string[]
}

const lists = {
  pending: '/app/photoOrder/pending/list',
  handled: '/app/photoOrder/handled/list',
}
export type PhotoOrderState = keyof typeof lists

export async function findPhotoOrders(state: PhotoOrderState, page: number) {
  const fields = { ...me(), page, size: 10 }
  const content = await post<ListPage<PhotoOrder> | PhotoOrder[] | undefined>(lists[state], fields)
  // The server can also send the whole list at once, without pages.
  return Array.isArray(content) ? { list: content } : content
}

export const findPhotoOrder = (id: PhotoOrder['id']) =>
  post<PhotoOrder | undefined>('/app/photoOrder/details', { ...me(), id })

export const cancelPhotoOrder = (id: PhotoOrder['id']) => post('/app/photoOrder/cancel', { ...me(), id })

export interface PhotoOrderDraft {
  /** The paths of the pictures on the phone. */
  pictures: string[]
  name: string
  phone: string
  remark: string
}

export const emptyPhotoOrder = (): PhotoOrderDraft => ({
  pictures: [],
  name: '',
  phone: '',
  remark: '',
})

export function sendPhotoOrder({ pictures, name, phone, remark }: PhotoOrderDraft) {
  const fields = {
    ...me(),
    cityId: store.get('userCity') ?? '',
    contactName: name,
    contactPhone: phone,
    remark: withoutBreaks(remark),
  }
  return postPictures('/app/photoOrder/add', fields, pictures)
}
