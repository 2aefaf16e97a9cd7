import { Refusal, postAllowingRefusal } from '@/core/server/request'
import { isOperationsStaff, leadsFranchiseStore, userHas } from '@/core/rules'
import { me } from '@/core/user'
import type { LogisticsStep } from '@/orders/logistics/logistics'
import type { VoucherRecord } from '@/wallet/vouchers/voucher'

// What franchise stores order from the company (要货单, requisition), and the shipments (出货单) into which an order is
// split.

/**
 * Returns what the user may do with the payments of an open requisition. The order desk and finance approve them.
 * Franchise stores, operations staff and retail sales staff submit them. Other users can only read them.
 */
export function allowedRequisitionPaymentStep(): 'submit' | 'approve' | undefined {
  if (userHas('postType', 'FUNCTIONAL_POSITION') && userHas('positionType', 'DDZY', 'CWJL')) return 'approve'
  return leadsFranchiseStore() || isOperationsStaff() || userHas('postType', 'SALES_POST_RETAIL')
    ? 'submit'
    : undefined
}

/** An order that a franchise store has placed with the company. Times are in milliseconds. */
export interface Requisition {
  mainPurchaseNo: string
  status?: string
  /** "货返单" is paid with the store's rebates in goods (货返). "赠品单" is a gift and costs nothing. */
  orderType?: string
  /** The name of the branch company. */
  structureName?: string
  submitTime?: number
  payUpTime?: number
  receiveTime?: number
  mainOrderTotalprice?: number
  totalGoodsprice?: number
  promotionDiscount?: number
  productCouponDiscount?: number
  /**
   * The amount paid from the store's pre-deposit. `rebateMoney` is the amount paid with the store's rebates in goods
   * (货返).
   */
  stPreDeposit?: number
  rebateMoney?: number
  phMainGoodsInfoVOList?: FranchiseGoodsLine[]
  phMainPaymentInformationList?: RequisitionPayment[]
  subPurchaseNoList?: { subPurchaseNo: string; createTime?: number; totalPrice?: number }[]
  /** The banks to which payments can go. Their code is also their name. */
  bankVOList?: { code: string }[]
  /** The codes of the kinds of payment that the user may choose. */
  paymentTypes?: string[]
}

export interface FranchiseShipment {
  subPurchaseNo: string
  mainPurchaseNo?: string
  /** The state in Chinese, such as "待签收". */
  subStatus?: string
  orderType?: string
  realShipmentTime?: number
  freightTime?: number
  splitTime?: number
  subOrderTotalprice?: number
  /** The price of the whole requisition. */
  orderAmountSubtotal?: number
  freight?: number
  maSubOrderDeliveryInfoVO?: {
    phSubDeliveryDetailsDOList?: (Omit<LogisticsStep, 'createTime'> & { createTime?: number })[]
  }
  phSubGoodsInfoVOList?: FranchiseGoodsLine[]
}

export interface FranchiseGoodsLine {
  sku?: string
  skuName?: string
  goodsSpecification?: string
  goodsUnit?: string
  coverImageUri?: string
  /** The name of the line of art paint. `companyFlag` is its code. */
  goodsType?: string
  companyFlag?: string
  /** The price for distributors. `settlementPrice` is the price that the store really pays. */
  wholesalePrice?: number
  settlementPrice?: number
  orderQty?: number
  goodsGrade?: string
  /** "本品", "赠品" or "产品券". For a coupon, `couponType` names its kind. */
  goodsLineType?: string
  couponType?: string
}

/** A payment for a requisition, as the server sends it. `Voucher` is a payment that the user has just entered. */
export interface RequisitionPayment extends Omit<VoucherRecord, 'payTime'> {
  id?: number
  mainPurchaseNo?: string
  payTime?: number
}

async function load<Order>(path: 'main' | 'sub', number: string, fields: object) {
  const { envelope } = await postAllowingRefusal<Order | undefined>(
    `/app/jms/order/get/${path}/order/detail`,
    {
      ...me(),
      ...fields,
    },
  )
  if (envelope.code === 0 && envelope.content) return envelope.content
  const message = envelope.message || `没有找到订单【${number}】相关的详情信息！`
  throw new Refusal({ ...envelope, message })
}

export const loadRequisition = (mainPurchaseNo: string) =>
  load<Requisition>('main', mainPurchaseNo, { mainPurchaseNo })
export const loadFranchiseShipment = (subPurchaseNo: string) =>
  load<FranchiseShipment>('sub', subPurchaseNo, { subPurchaseNo })

/** A requisition or a shipment in a list. Some fields exist only for one of the two. */
export interface ListedFranchiseOrder {
  /** The state in Chinese, such as "待签收". */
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
