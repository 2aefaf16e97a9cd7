import { asksForForwarderRecipient, needsAddress } from '@/checkout/order-address'
import {
  runningCouponCalculationProblem,
  deliveryProblem,
  tooLongTextProblem,
  deliveryTimeOrPlaceProblem,
  recipientProblem,
  salesNumberProblem,
  taxProblem,
  type ProblemMessage,
} from '@/checkout/submission/problems'
import type { ShipmentDraft } from './draft'
import { shipmentPaymentProblem } from './payment-problem'

/** Returns the first problem of the shipment, in the order in which the user can solve them. */
export const findShipmentDraftProblem = (
  draft: ShipmentDraft,
): (ProblemMessage & { tooMuch?: 'preDeposit' }) | undefined =>
  deliveryProblem(draft) ??
  runningCouponCalculationProblem(draft) ??
  shipmentPaymentProblem(draft) ??
  siteProblem(draft) ??
  deliveryTimeOrPlaceProblem(draft) ??
  salesNumberProblem(draft) ??
  taxProblem(draft) ??
  tooLongTextProblem('备注', draft.remark, 120, 'remark')

function siteProblem(draft: ShipmentDraft): ProblemMessage | undefined {
  const { way, address, recipient } = draft.delivery
  if (asksForForwarderRecipient(draft))
    return (
      recipientProblem(draft) ??
      tooLongTextProblem('收货人姓名', recipient.name, 10, 'recipientName') ??
      tooLongTextProblem('收货人地址', recipient.address, 50, 'recipientAddress')
    )
  // A store receives the goods at its own address. This address may have no phone number.
  if (way === 'DELIVERY_STORE')
    return address?.person ? undefined : { text: '收货地址信息不全哦，请联系客服人员！' }
  return needsAddress(draft) && !(address?.person && address.phone)
    ? { text: '请添加收货人信息哦！', field: 'site' }
    : undefined
}
