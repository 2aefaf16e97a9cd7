import type { ExtrasOf } from '@/platform/views'

type Confirmation = ExtrasOf<'page/artPaint/artPaintSureOrder'>

/** What an order of art paint passes on to the screen that chooses its customer, and from there to its confirmation. */
export interface ArtPaintOrderExtras extends Omit<Confirmation, 'orderType' | 'list'> {
  /** Set only for orders of art paint. */
  orderType?: 'DEPOSIT_ORDER' | 'INTENT_ORDER'
  goodsList?: Confirmation['list']
}

/** Returns the customer for whom the sample boards were made. The order is probably for the same customer. */
export function findProofingCustomer({ proofingOrderInfo }: ArtPaintOrderExtras) {
  const { customerType, customerStoreName, customerName } = proofingOrderInfo?.baseInfo ?? {}
  const isCompany = customerType === 'XZ' || customerType === 'DZ'
  return { isCompany, name: isCompany ? customerStoreName : customerName }
}
