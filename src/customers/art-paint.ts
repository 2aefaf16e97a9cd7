// What an order of art paint brings to the choice of its customer, and takes on to its confirmation.

/** The goods by product line. */
const carts = ['mvCartList', 'qdrCartList', 'snCartList', 'wvCartList', 'yjCartList', 'zpCartList'] as const

export interface ArtPaintOrder extends Record<(typeof carts)[number], unknown[]> {
  /** Empty for other goods. */
  orderType: '' | 'DEPOSIT_ORDER' | 'INTENT_ORDER'
  goodsList: unknown[]
  decoration: string
  trialInfo: unknown
  /** The proofing order that it began with. */
  proofingOrderInfo: {
    baseInfo?: {
      /** Small and large decoration companies, members and retail customers. */
      customerType: 'XZ' | 'DZ' | 'MEMBER' | 'RETAIL'
      customerStoreName?: string
      customerName?: string
    }
  }
}

export const isArtPaintOrder = ({ orderType }: Partial<ArtPaintOrder>) =>
  orderType === 'DEPOSIT_ORDER' || orderType === 'INTENT_ORDER'

/** For whom the proofing order was: the customer is probably the same. */
export function customerOfProofing({ proofingOrderInfo }: Partial<ArtPaintOrder>) {
  const { customerType, customerStoreName, customerName } = proofingOrderInfo?.baseInfo ?? {}
  const isCompany = customerType === 'XZ' || customerType === 'DZ'
  return { isCompany, name: isCompany ? customerStoreName : customerName }
}

export function confirmationExtras(order: Partial<ArtPaintOrder>) {
  const { orderType, goodsList: list = [], decoration = '', trialInfo, proofingOrderInfo } = order
  const lines = Object.fromEntries(carts.map(cart => [cart, order[cart] ?? []]))
  return { orderType, ...lines, list, decoration, trialInfo, proofingOrderInfo }
}
