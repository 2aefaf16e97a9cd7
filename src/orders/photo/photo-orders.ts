import { withoutBreaks } from '@/core/texts/format'
import { postPictures } from '@/core/server/pictures'
import { post, type Page } from '@/core/server/request'
import { me } from '@/core/user'
import { store } from '@/platform/store'

// Who doesn't want to pick goods sends pictures of what he needs; customer service makes orders of them.

/** Shown as the server sends it. */
export interface PhotoOrder {
  id: number | string
  photoOrderNo?: string
  createTime?: string
  status?: string
  contactName?: string
  contactPhone?: string
  remark?: string
  picUrls?: string[]
  /** The orders that came of it. */
  orderNos?: string[]
}

const lists = {
  pending: '/app/photoOrder/pending/list',
  handled: '/app/photoOrder/handled/list',
}
export type PhotoOrderState = keyof typeof lists

export async function findPhotoOrders(state: PhotoOrderState, page: number) {
  const fields = { ...me(), page, size: 10 }
  const content = await post<Page<PhotoOrder> | PhotoOrder[] | undefined>(lists[state], fields)
  // The list can also come whole.
  return Array.isArray(content) ? { list: content } : content
}

export const findPhotoOrder = (id: PhotoOrder['id']) =>
  post<PhotoOrder | undefined>('/app/photoOrder/details', { ...me(), id })

export const cancelPhotoOrder = (id: PhotoOrder['id']) => post('/app/photoOrder/cancel', { ...me(), id })

/** What the user has put together for a new one. */
export interface PhotoOrderDraft {
  /** Paths of local pictures. */
  pictures: string[]
  name: string
  phone: string
  remark: string
}

export const emptyDraft = (): PhotoOrderDraft => ({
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
