import { namesRecipient, needsAddress } from '@/checkout/order-address'
import {
  couponProblem,
  deliveryProblem,
  lengthProblem,
  placeProblem,
  recipientProblem,
  salesNumberProblem,
  taxProblem,
  type Objection,
} from '@/checkout/submission/problems'
import type { ShipmentDraft } from './draft'
import { paymentProblem } from './payment-problem'

/** The first thing that speaks against the shipment, in the order in which the user can solve them. */
export const findProblem = (draft: ShipmentDraft): (Objection & { tooMuch?: 'preDeposit' }) | undefined =>
  deliveryProblem(draft) ??
  couponProblem(draft) ??
  paymentProblem(draft) ??
  siteProblem(draft) ??
  placeProblem(draft) ??
  salesNumberProblem(draft) ??
  taxProblem(draft) ??
  lengthProblem('备注', draft.remark, 120, 'remark')

function siteProblem(draft: ShipmentDraft): Objection | undefined {
  const { way, address, recipient } = draft.delivery
  if (namesRecipient(draft))
    return (
      recipientProblem(draft) ??
      lengthProblem('收货人姓名', recipient.name, 10, 'recipientName') ??
      lengthProblem('收货人地址', recipient.address, 50, 'recipientAddress')
    )
  // Stores have their own address, with or without a phone.
  if (way === 'DELIVERY_STORE')
    return address?.person ? undefined : { text: '收货地址信息不全哦，请联系客服人员！' }
  return needsAddress(draft) && !(address?.person && address.phone)
    ? { text: '请添加收货人信息哦！', field: 'site' }
    : undefined
}
