import type { CartLine } from '@/artpaint/cart'
import type { OrderOpener } from '@/artpaint/order'
import type { ListedOrder } from '@/artpaint/order-card'
import { page } from '@/platform/screens'
import type { Board, SampleRequest } from './request'

// Sample boards, and the orders that they are made for.

interface OrderQuestion extends OrderOpener {
  /** Sample boards are made once for an order; repairs are made of finished ones. */
  purpose: 'proofing' | 'repair'
}

const screens = {
  'page/proofing/proofing': page(() => import('./proofing.vue')),
  'page/proofing/proofingDetail': page<{ proofingNo: string }>(() => import('./detail/proofingDetail.vue')),
  'page/proofing/proofingArtPaintOrderList': page<OrderQuestion, ListedOrder>(
    () => import('./proofingArtPaintOrderList.vue'),
  ),
  /** The finished boards, at first those of an effect. */
  'page/proofing/proofingList': page<{ goodsInfo: CartLine }, Board>(() => import('./proofingList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Updated {
    /** A former request, which the form for a new one takes over. */
    againOrder?: SampleRequest
  }
}
