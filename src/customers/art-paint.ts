// What an order of art paint brings to the choice of its customer, and takes on to its confirmation.

/** The goods by product line. */
const carts = ['mvCartList', 'qdrCartList', 'snCartList', 'wvCartList', 'yjCartList', 'zpCartList'] as const

/** What else a line holds is handed on as it is. */
interface Line {
  id: number | string
}

export interface ArtPaintOrder extends Partial<Record<(typeof carts)[number], Line[]>> {
  /** Only for art paint. */
  orderType?: 'DEPOSIT_ORDER' | 'INTENT_ORDER'
  goodsList?: Line[]
  decoration?: string
  trialInfo?: { goodsList: Line[] }
  /** The proofing order that it began with. */
  proofingOrderInfo?: {
    baseInfo?: {
      /** Small and large decoration companies, members and retail customers. */
      customerType: 'XZ' | 'DZ' | 'MEMBER' | 'RETAIL'
      customerStoreName?: string
      customerName?: string
    }
  }
}

/** For whom the proofing order was: the customer is probably the same. */
export function customerOfProofing({ proofingOrderInfo }: ArtPaintOrder) {
  const { customerType, customerStoreName, customerName } = proofingOrderInfo?.baseInfo ?? {}
  const isCompany = customerType === 'XZ' || customerType === 'DZ'
  return { isCompany, name: isCompany ? customerStoreName : customerName }
}

export function confirmationExtras(order: ArtPaintOrder) {
  const { orderType, goodsList: list = [], decoration = '', trialInfo, proofingOrderInfo } = order
  const lines = Object.fromEntries(carts.map(cart => [cart, order[cart] ?? []]))
  return { orderType, ...lines, list, decoration, trialInfo, proofingOrderInfo }
}
