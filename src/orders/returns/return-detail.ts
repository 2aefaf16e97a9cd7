import { withoutDoubledCity } from '@/address/municipalities'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { isMoneyHidden } from '@/core/rules'
import { is, me } from '@/core/user'
import { facts, type Fact } from '@/ui/facts'
import {
  askedUser,
  isOfOtherManager,
  isOfOtherSeller,
  personFact,
  type DetailExtras,
  type OrderLink,
} from '../facts'
import type { OrderedLine } from '../goods-lines'
import type { ContractLine } from '../order'
import { returnWays, type ReturnDelivery } from './delivery'
import { isOpen, type ReturnOrder } from './return-order'

export interface ReturnedLine extends OrderedLine {
  vipPrice?: Amount
}

export interface ReturnPayment {
  returnPayTypeDesc?: string
  returnMoney?: Amount
}

/** A return in full. */
export interface ReturnDetail extends ReturnOrder {
  /** Who gives the goods back. */
  receiver?: string
  receiverPhone?: string
  returnDeliveryInfo?: ReturnDelivery
  /** What the customer says about the goods. */
  remarksInfo?: string
  goodsList?: ReturnedLine[]
  /** What goes back, by the ways in which it was paid. */
  retrunBillingList?: ReturnPayment[]

  /** The contract for a building project from which the goods came, and what they come to without these. */
  contractNumber?: string
  contractOrderDetailList?: ContractLine[]
  sellerBillingDetailResponse?: { totalPrice?: Amount }
}

export async function findReturn(extras: DetailExtras): Promise<ReturnDetail | undefined> {
  const found = await post<ReturnDetail | undefined>('/app/returnOrder/detail', {
    userId: askedUser(extras),
    identityType: me().identityType,
    returnNumber: extras.orderNo,
  })
  // Then only the company's staff see what the goods cost them.
  if (!found || !isMoneyHidden() || is('seller')) return found
  const goodsList = found.goodsList?.map(line => ({
    ...line,
    retailPrice: line.vipPrice ?? line.retailPrice,
  }))
  return { ...found, goodsList }
}

export const numbersOf = (one: ReturnDetail, { orderNo }: DetailExtras): Fact<OrderLink>[] =>
  facts([
    { label: '退货单号', value: orderNo, copy: true },
    { label: '订单号', value: one.orderNo },
    one.contractNumber && { label: '工程合同', value: one.contractNumber, link: 'contract' },
    { label: '申请时间', value: one.createTime || '--' },
  ])

/** From whom the goods come back, and how. He is hidden in part from whoever has nothing to do with him. */
export function handOverOf(one: ReturnDetail, extras: DetailExtras): Fact[] {
  const isOthers = isOfOtherManager(extras)
  const who = { name: one.receiver, phone: one.receiverPhone }
  return facts([
    personFact('退货人', who, { name: isOthers, phone: isOthers || isOfOtherSeller(one) }),
    ...wayOf(one),
    { label: '问题描述', value: one.remarksInfo || '无' },
  ])
}

function wayOf({ returnDeliveryInfo: delivery, status }: ReturnDetail) {
  if (!delivery) return []
  const { deliveryType, deliveryTime, returnFullAddress, returnStoreName, returnStoreAddress } = delivery
  if (deliveryType !== 'HOUSE_PICK') {
    const store = `${returnStoreName ?? ''} ${returnStoreAddress ?? ''}`
    // Nobody carries goods to no store because the app doesn't know the way.
    if (!store.trim() && deliveryType && !(deliveryType in returnWays)) return []
    return [
      { label: '退货方式', value: returnWays.DELIVERY_STORE },
      { label: '退货门店', value: store },
    ]
  }
  return [
    { label: '退货方式', value: returnWays.HOUSE_PICK },
    { label: '取货地址', value: withoutDoubledCity(returnFullAddress) || '无', leads: true },
    isOpen({ status }) && deliveryTime && { label: '取货日期', value: deliveryTime },
  ]
}
