import type { ArtPaintPayment } from '@/core/trade/constants'
import { page } from '@/platform/screens'
import type { GiftExtras } from './gifts'
import type { InvoiceLine } from './invoice'
import type { OrderExtras } from './order-draft'
import type { ChangeableLine, PriceExtras } from './price-change'
import type { ReplenishmentExtras, ShippedOrder } from './replenishment'

interface SuccessExtras {
  orderNo: string
  /** What was paid just now. 0 if nothing was paid, missing if only the bank knows the amount. */
  money?: number | string
  /** The order confirmation that opened this screen. */
  fromView?: 'order' | 'artPaintSureOrder'
  /** Set if nothing has been paid yet. */
  resetTitle?: '提交成功'
  /** Which payment of an art-paint order was made. */
  orderType?: ArtPaintPayment
}

const screens = {
  'page/order/chooseGift': page<GiftExtras>(() => import('./chooseGift.vue')),
  'page/order/changePriceList': page<PriceExtras, ChangeableLine[]>(() => import('./changePriceList.vue')),
  'page/order/chooseRepmentOrdList': page<ReplenishmentExtras, ShippedOrder>(
    () => import('./chooseRepmentOrdList.vue'),
  ),
  'page/order/elseMaterialList': page<{ orderInfo: string }>(() => import('./elseMaterialList.vue')),
  'page/order/invoiceMaterialList': page<
    { orderInfo: string; invoiceGoodsList?: InvoiceLine[] },
    InvoiceLine[]
  >(() => import('./invoiceMaterialList.vue')),
  'page/order/order': page<OrderExtras>(() => import('./order.vue')),
  'page/order/orderSuccess': page<SuccessExtras>(() => import('./orderSuccess.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
