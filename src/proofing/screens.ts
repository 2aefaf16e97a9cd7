import type { EffectLine } from '@/artpaint/cart'
import type { OrderOpener } from '@/artpaint/order'
import type { ListedArtOrder } from '@/artpaint/order-card'
import { page } from '@/platform/screens'
import type { Board, SampleRequest } from './request'

// The screens for sample boards

interface OrderQuestion extends OrderOpener {
  /**
   * Why the user chooses an order: to have sample boards made, which is possible only once for an order, or to have
   * finished walls repaired.
   */
  purpose: 'proofing' | 'repair'
}

const screens = {
  'page/proofing/proofing': page(() => import('./proofing.vue')),
  'page/proofing/proofingDetail': page<{ proofingNo: string }>(() => import('./detail/proofingDetail.vue')),
  'page/proofing/proofingArtPaintOrderList': page<OrderQuestion, ListedArtOrder>(
    () => import('./proofingArtPaintOrderList.vue'),
  ),
  /** Asks the user to choose a finished sample board. At first shows the boards of this effect. */
  'page/proofing/proofingList': page<{ goodsInfo: EffectLine }, Board>(() => import('./proofingList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface UpdateData {
    /** A former request for sample boards, which is copied into the form for a new one. */
    againOrder?: SampleRequest
  }
}
