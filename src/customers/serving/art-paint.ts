import type { ExtrasOf } from '@/platform/views'

// What an order of art paint brings to the choice of its customer, and takes on to its confirmation.

type Confirmation = ExtrasOf<'page/artPaint/artPaintSureOrder'>

export interface ArtPaintOrder extends Omit<Confirmation, 'orderType' | 'list'> {
  /** Only for art paint. */
  orderType?: 'DEPOSIT_ORDER' | 'INTENT_ORDER'
  goodsList?: Confirmation['list']
}

/** For whom the sample boards were made: the customer is probably the same. */
export function customerOfProofing({ proofingOrderInfo }: ArtPaintOrder) {
  const { customerType, customerStoreName, customerName } = proofingOrderInfo?.baseInfo ?? {}
  const isCompany = customerType === 'XZ' || customerType === 'DZ'
  return { isCompany, name: isCompany ? customerStoreName : customerName }
}
