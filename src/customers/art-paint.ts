import { joinCarts, splitCarts, type CartLine, type Decoration, type EffectCarts } from '@/artpaint/cart'
import { isFirm, type ProofingOrder } from '@/artpaint/goods'
import type { Trial } from '@/artpaint/trial'

// What an order of art paint brings to the choice of its customer, and takes on to its confirmation.

export interface ArtPaintOrder extends EffectCarts {
  /** Only for art paint. */
  orderType?: 'DEPOSIT_ORDER' | 'INTENT_ORDER'
  goodsList?: CartLine[]
  decoration?: Decoration
  trialInfo?: Trial
  /** The request for sample boards that it began with. */
  proofingOrderInfo?: ProofingOrder
}

/** For whom the sample boards were made: the customer is probably the same. */
export function customerOfProofing({ proofingOrderInfo }: ArtPaintOrder) {
  const { customerType, customerStoreName, customerName } = proofingOrderInfo?.baseInfo ?? {}
  const isCompany = isFirm(customerType)
  return { isCompany, name: isCompany ? customerStoreName : customerName }
}

export function confirmationExtras(order: ArtPaintOrder) {
  const { orderType, goodsList: list = [], decoration = '', trialInfo, proofingOrderInfo } = order
  return { orderType, ...splitCarts(joinCarts(order)), list, decoration, trialInfo, proofingOrderInfo }
}
