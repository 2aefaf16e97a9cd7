import { namesRecipient, needsAddress } from '@/checkout/order-address'
import {
  couponProblem,
  deliveryProblem,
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
  taxProblem(draft)

/** Cut by the field, an address would lose its house number. */
function lengthProblem({ delivery: { recipient } }: ShipmentDraft): Objection | undefined {
  if (recipient.name.trim().length > 10)
    return { text: '收货人姓名超过了10个字，请重新编辑！', field: 'recipientName' }
  return recipient.address.trim().length > 50
    ? { text: '收货人地址超过了50个字，请重新编辑！', field: 'recipientAddress' }
    : undefined
}

function siteProblem(draft: ShipmentDraft): Objection | undefined {
  if (namesRecipient(draft)) return recipientProblem(draft) ?? lengthProblem(draft)
  const { way, address } = draft.delivery
  // Stores have their own address, with or without a phone.
  if (way === 'DELIVERY_STORE')
    return address?.person ? undefined : { text: '收货地址信息不全哦，请联系客服人员！' }
  return needsAddress(draft) && !(address?.person && address.phone)
    ? { text: '请添加收货人信息哦！', field: 'site' }
    : undefined
}
