import { Refusal, send } from '@/core/server/request'
import { isOfOperations, leadsFranchiseStore, userHas } from '@/core/rules'
import { me } from '@/core/user'
import type { Step } from '@/orders/logistics/logistics'
import type { VoucherRecord } from '@/wallet/vouchers/voucher'

// What franchise stores order from the company, and the shipments into which it is split.

/**
 * What the user does with the payments noted for an open requisition: hand them in, or, at the order desk and in finance,
 * pass them. Nothing for whoever only looks at them.
 */
export function paymentStep(): 'submit' | 'approve' | undefined {
  if (userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'DDZY', 'CWJL')) return 'approve'
  return leadsFranchiseStore() || isOfOperations() || userHas('postType', 'SALES_POST_RETAIL')
    ? 'submit'
    : undefined
}

/** Times are in milliseconds. */
export interface Requisition {
  mainPurchaseNo: string
  status?: string
  /** "货返单": paid in returned goods; "赠品单": costs nothing. */
  orderType?: string
  /** Its branch company, by name. */
  structureName?: string
  submitTime?: number
  payUpTime?: number
  receiveTime?: number
  mainOrderTotalprice?: number
  totalGoodsprice?: number
  promotionDiscount?: number
  productCouponDiscount?: number
  /** Paid from the pre-deposit of the store, and from what it was given back in goods. */
  stPreDeposit?: number
  rebateMoney?: number
  phMainGoodsInfoVOList?: GoodsLine[]
  phMainPaymentInformationList?: Payment[]
  subPurchaseNoList?: { subPurchaseNo: string; createTime?: number; totalPrice?: number }[]
  /** Banks to which payments go; the code is the name. */
  bankVOList?: { code: string }[]
  /** How payments are made, by the codes of their kinds. */
  paymentTypes?: string[]
}

export interface Shipment {
  subPurchaseNo: string
  mainPurchaseNo?: string
  /** In words. */
  subStatus?: string
  orderType?: string
  realShipmentTime?: number
  freightTime?: number
  splitTime?: number
  subOrderTotalprice?: number
  /** What the whole requisition costs. */
  orderAmountSubtotal?: number
  freight?: number
  maSubOrderDeliveryInfoVO?: {
    phSubDeliveryDetailsDOList?: (Omit<Step, 'createTime'> & { createTime?: number })[]
  }
  phSubGoodsInfoVOList?: GoodsLine[]
}

export interface GoodsLine {
  sku?: string
  skuName?: string
  goodsSpecification?: string
  goodsUnit?: string
  coverImageUri?: string
  /** The product line of art paint, by name and by code. */
  goodsType?: string
  companyFlag?: string
  /** The price for distributors, and what is really paid. */
  wholesalePrice?: number
  settlementPrice?: number
  orderQty?: number
  goodsGrade?: string
  /** "本品", "赠品", "产品券"; the kind of coupon stands beside it. */
  goodsLineType?: string
  couponType?: string
}

/** A payment that the server knows. Whoever notes one on the phone begins with a `Voucher`. */
export interface Payment extends Omit<VoucherRecord, 'payTime'> {
  id?: number
  mainPurchaseNo?: string
  payTime?: number
}

async function load<Order>(path: 'main' | 'sub', number: string, fields: object) {
  const { envelope } = await send<Order | undefined>(`/app/jms/order/get/${path}/order/detail`, {
    ...me(),
    ...fields,
  })
  if (envelope.code === 0 && envelope.content) return envelope.content
  const message = envelope.message || `没有找到订单【${number}】相关的详情信息！`
  throw new Refusal({ ...envelope, message })
}

export const loadRequisition = (mainPurchaseNo: string) =>
  load<Requisition>('main', mainPurchaseNo, { mainPurchaseNo })
export const loadShipment = (subPurchaseNo: string) => load<Shipment>('sub', subPurchaseNo, { subPurchaseNo })

/** A line of a list of requisitions or shipments; some fields belong to one kind alone. */
export interface ListedOrder {
  /** In words. */
  status?: string
  mainPurchaseNo?: string
  subPurchaseNo?: string
  storeName?: string
  orderType?: string
  orderAmountSubtotal?: number
  subOrderTotalprice?: number
  freight?: number
  whName?: string
  managerName?: string
  receiver?: string
  submitTime?: number
  receiveTime?: number
  createTime?: number
  shipmentTime?: number
  remarks?: string
}
