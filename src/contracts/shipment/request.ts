import { deliveryInfo } from '@/checkout/submission/delivery-info'
import { salesNumberOf } from '@/checkout/submission/problems'
import { cashCouponIds, taxFields, type BillingInfo } from '@/checkout/submission/request'
import { amountsOf, totalsOf, usedReceipt } from '@/checkout/totals'
import { withoutBreaks } from '@/core/texts/format'
import { is, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { ShipmentLine } from '../contract'
import type { ShipmentDraft } from './draft'

// The shipment as the server gets it. Some of its fields are records, written as JSON texts.

const goodsInfo = (lines: ShipmentLine[]) =>
  JSON.stringify(lines.map(line => ({ ...line, goodsLineType: 'GOODS' })))

/** What the shipment costs beside its goods, and what pays a part of it at once. Typed amounts are texts, or 0. */
function billingInfo(draft: ShipmentDraft): BillingInfo & { contractPrice: string } {
  const { orderDiscount, freight, fromContract } = totalsOf(draft)
  const { preDeposit, rebate, collection } = amountsOf(draft)
  const typed = (amount: number) => amount && String(amount)
  return {
    orderDiscount: String(orderDiscount),
    quenCoinQuantity: 0,
    freight: String(freight),
    cusPreDeposit: is('member') ? typed(preDeposit) : 0,
    stPreDeposit: is('member') ? 0 : typed(preDeposit),
    empCreditMoney: 0,
    storeCreditMoney: 0,
    storeSubvention: typed(rebate),
    collectionAmount: typed(collection),
    contractPrice: String(fromContract),
    advOrderNo: usedReceipt(draft)?.advOrderNo,
  }
}

/** The request that creates the order. */
export function creationOf(draft: ShipmentDraft) {
  const { cart, settlement, delivery, extras } = draft
  const { customerId, customerType } = extras
  const isFirm = customerType === 'COMPANY'
  return {
    cityId: store.get('userCity') ?? '',
    ...me(),
    customerId,
    contractId: cart.contractId,
    remark: withoutBreaks(draft.remark),
    goodsInfo: goodsInfo(cart.goodsList),
    commonGoodsInfo: goodsInfo(cart.notContractGoodsList),
    productCouponInfo: '[]',
    promotionInfo: writeJson(settlement.promotionInfo ?? ''),
    deliveryInfo: JSON.stringify({ ...deliveryInfo(draft), isOwnerReceiving: false }),
    cashCouponIds: cashCouponIds(draft),
    auditNo: '',
    billingInfo: JSON.stringify(billingInfo(draft)),
    salesNumber: salesNumberOf(draft),
    cusIdentityType: isFirm ? '2' : '',
    type: customerType,
    empId: isFirm ? customerId : undefined,
    freightChangeList: writeJson(delivery.freight),
    ...taxFields(draft),
  }
}
