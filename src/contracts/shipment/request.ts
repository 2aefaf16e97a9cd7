/*
 * Turns a confirmed shipment draft into the fields of the request that orders it. Goods come from
 * the cart, promotions from the server's settlement, and the amounts are calculated from the draft
 * at the moment of the call, so they follow its latest state.
 */
import { orderDeliveryInfo } from '@/checkout/submission/delivery-info'
import { validSalesNumber } from '@/checkout/submission/problems'
import { chosenCouponIdsAsJson, taxFields, type BillingInfo } from '@/checkout/submission/request'
import { typedAmounts, checkoutTotals, payingReceipt } from '@/checkout/totals'
import { withoutBreaks } from '@/core/texts/format'
import { is, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { ShipmentLine } from '../contract'
import type { ShipmentDraft } from './draft'

// The request that orders a shipment. The server expects some fields as JSON texts.

const goodsInfo = (lines: ShipmentLine[]) =>
  JSON.stringify(lines.map(line => ({ ...line, goodsLineType: 'GOODS' })))

/**
 * Returns the freight, the discount, and the amounts that pay a part of the shipment. The balances that the user has
 * typed are sent as texts, but 0 is sent as a number.
 */
function billingInfo(draft: ShipmentDraft): BillingInfo & { contractPrice: string } {
  const { orderDiscount, freight, fromContract } = checkoutTotals(draft)
  const { preDeposit, rebate, collection } = typedAmounts(draft)
  // `&&` hands back a 0 as it is, while 20 becomes '20'.
  const typed = (amount: number) => amount && String(amount)
  // The typed deposit goes into one of two fields, depending on whether the user is a member; the
  // other gets 0. Without a paying receipt, `advOrderNo` is undefined and `JSON.stringify` leaves
  // it out.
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
    advOrderNo: payingReceipt(draft)?.advOrderNo,
  }
}

export function shipmentRequestFields(draft: ShipmentDraft) {
  const { cart, settlement, delivery, extras } = draft
  const { customerId, customerType } = extras
  // A firm is sent with type '2' and its own id as `empId`. For a member, `cusIdentityType` is
  // empty and `empId` undefined.
  const isFirm = customerType === 'COMPANY'
  // Order matters where objects are spread: a field written after a spread wins over one of the
  // same name in it, as `isOwnerReceiving` does in `deliveryInfo`.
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
    deliveryInfo: JSON.stringify({ ...orderDeliveryInfo(draft), isOwnerReceiving: false }),
    cashCouponIds: chosenCouponIdsAsJson(draft),
    auditNo: '',
    billingInfo: JSON.stringify(billingInfo(draft)),
    salesNumber: validSalesNumber(draft),
    cusIdentityType: isFirm ? '2' : '',
    type: customerType,
    empId: isFirm ? customerId : undefined,
    freightChangeList: writeJson(delivery.freight),
    ...taxFields(draft),
  }
}
