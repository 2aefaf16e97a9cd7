import { withoutDoubledCity } from '@/address/municipalities'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { isCustomerMoneyHidden } from '@/core/rules'
import { is, me } from '@/core/user'
import { facts, type Fact } from '@/ui/facts'
import {
  orderOwnerId,
  hidesNamesAndPhones,
  hasCustomerOfOtherSeller,
  personFact,
  type OrderOrReturnExtras,
  type RelatedRecord,
} from '../facts'
import type { OrderedLine } from '../goods-lines'
import type { ContractGoodsPrice } from '../order'
import { returnWays, type ReturnDelivery } from './delivery'
import { isReturnPending, type ReturnOrder } from './return-order'

export interface ReturnedLine extends OrderedLine {
  vipPrice?: Amount
}

export interface ReturnPayment {
  returnPayTypeDesc?: string
  returnMoney?: Amount
}

/** A return with everything that its own screen shows. */
export interface ReturnDetail extends ReturnOrder {
  /** The name of the person who gives the goods back. */
  receiver?: string
  receiverPhone?: string
  returnDeliveryInfo?: ReturnDelivery
  /** The customer's description of the problem. */
  remarksInfo?: string
  goodsList?: ReturnedLine[]
  /** The money back, by the ways in which the customer had paid. */
  retrunBillingList?: ReturnPayment[]

  /** The contract for a building project under which the goods were shipped. */
  contractNumber?: string
  contractOrderDetailList?: ContractGoodsPrice[]
  /** The subtotal of the returned goods, if they belong to a contract. */
  sellerBillingDetailResponse?: { totalPrice?: Amount }
}

export async function findReturnDetail(extras: OrderOrReturnExtras): Promise<ReturnDetail | undefined> {
  const found = await post<ReturnDetail | undefined>('/app/returnOrder/detail', {
    userId: orderOwnerId(extras),
    identityType: me().identityType,
    returnNumber: extras.orderNo,
  })
  // Where prices are hidden, only customer managers see `retailPrice`. The others see `vipPrice`.
  if (!found || !isCustomerMoneyHidden() || is('seller')) return found
  const goodsList = found.goodsList?.map(line => ({
    ...line,
    retailPrice: line.vipPrice ?? line.retailPrice,
  }))
  return { ...found, goodsList }
}

export const returnNumberFacts = (
  one: ReturnDetail,
  { orderNo }: OrderOrReturnExtras,
): Fact<RelatedRecord>[] =>
  facts([
    { label: '退货单号', value: orderNo, copy: true },
    { label: '订单号', value: one.orderNo },
    one.contractNumber && { label: '工程合同', value: one.contractNumber, link: 'contract' },
    { label: '申请时间', value: one.createTime || '--' },
  ])

/**
 * Returns who gives the goods back, and how. If the return counts for another customer manager, the name and
 * phone number are partly hidden.
 */
export function returnHandOverFacts(one: ReturnDetail, extras: OrderOrReturnExtras): Fact[] {
  const isOthers = hidesNamesAndPhones(extras)
  const who = { name: one.receiver, phone: one.receiverPhone }
  return facts([
    personFact('退货人', who, { name: isOthers, phone: isOthers || hasCustomerOfOtherSeller(one) }),
    ...returnWayFacts(one),
    { label: '问题描述', value: one.remarksInfo || '无' },
  ])
}

function returnWayFacts({ returnDeliveryInfo: delivery, status }: ReturnDetail) {
  if (!delivery) return []
  const { deliveryType, deliveryTime, returnFullAddress, returnStoreName, returnStoreAddress } = delivery
  if (deliveryType !== 'HOUSE_PICK') {
    const store = `${returnStoreName ?? ''} ${returnStoreAddress ?? ''}`
    // If the app doesn't know the way of return and the server names no store, shows nothing: the rows below would send
    // the customer to a store.
    if (!store.trim() && deliveryType && !(deliveryType in returnWays)) return []
    return [
      { label: '退货方式', value: returnWays.DELIVERY_STORE },
      { label: '退货门店', value: store },
    ]
  }
  return [
    { label: '退货方式', value: returnWays.HOUSE_PICK },
    { label: '取货地址', value: withoutDoubledCity(returnFullAddress) || '无', leads: true },
    isReturnPending({ status }) && deliveryTime && { label: '取货日期', value: deliveryTime },
  ]
}
