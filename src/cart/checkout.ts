/*
 * Turns the cart's list and the chosen lines into the record that the checkout opens with.
 * cartCheckout converts the lines and takes the delivery part from cartDeliveryProposal, which
 * also works on its own. Both need the same chosen lines, because these decide whether audited
 * data may be proposed.
 */
import type { Checkout, ChosenLine, OrderProposal } from '@/buying/hand-off'
import { cartLineQuantity } from '@/buying/material-list'
import type { MaterialListLine, MaterialList } from '@/buying/server-list'

/** Returns what the cart passes to the checkout: the chosen lines with the quantities that the screen shows. */
export function cartCheckout(list: MaterialList, lines: MaterialListLine[], buysCoupons: boolean): Checkout {
  const { couponListRes: coupons, auditListRes: audited } = list
  const cusId = coupons?.couponsList?.[0]?.cusId
  const chosen = (line: MaterialListLine): ChosenLine => ({
    id: String(line.goodsId),
    qty: String(cartLineQuantity(line)),
    couponId: buysCoupons ? undefined : String(line.couponId ?? ''),
    goodsLineType: line.section === 'coupon' ? 'PRODUCT_COUPON' : 'GOODS',
    materialListType: line.materialListType || undefined,
    lineId: String(line.id),
    isDelisted: line.isDelisted,
    auditNo: line.section === 'audited' ? audited?.auditNo : undefined,
    priceType: line.priceType,
  })
  // Without a cusId on the first coupon there is no couponOwner, even if cusType is known.
  return {
    from: buysCoupons ? 'couponCart' : 'materialList',
    lines: lines.map(chosen),
    couponOwner: cusId ? { cusId, cusType: coupons?.cusType || undefined } : undefined,
    proposal: cartDeliveryProposal(list, lines, buysCoupons),
  }
}

/** Returns the address, delivery and remarks that the cart proposes for the order. */
export function cartDeliveryProposal(
  list: MaterialList,
  lines: MaterialListLine[],
  buysCoupons: boolean,
): OrderProposal {
  const { deliveryId, remark, auditListRes } = list
  // One audited line that isn't delisted is enough to bring in the audited remark and address.
  const isOrdered = lines.some(line => line.section === 'audited' && !line.isDelisted)
  const audited = isOrdered ? auditListRes : undefined
  const { receiver, receiverPhone, deliveryCity } = audited ?? {}
  // With receiver, phone and a remark but no city, the ordinary cart still proposes an address,
  // while the coupon cart proposes none.
  const hasAddress = receiver && receiverPhone && (buysCoupons ? deliveryCity : audited?.remark)
  // A deliveryId of 5 becomes '5'; -1 and 0 become undefined.
  return {
    deliveryId: deliveryId && deliveryId > 0 ? String(deliveryId) : undefined,
    remark2: remark || undefined,
    remark: audited?.remark || undefined,
    audnoAddrObj: hasAddress
      ? {
          person: receiver,
          phone: receiverPhone,
          province: '',
          city: deliveryCity,
          country: audited?.deliveryCounty,
          street: audited?.deliveryStreet,
          villageName: audited?.residenceName,
          address: audited?.detailedAddress,
        }
      : undefined,
  }
}
