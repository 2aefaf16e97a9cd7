import type { Checkout, ChosenLine, Proposal } from '@/buying/hand-off'
import { lineQuantity } from '@/buying/material-list'
import type { CartLine, MaterialList } from '@/buying/server-list'

/** What the cart hands on to the order: the lines as the screen shows them. */
export function checkoutOf(list: MaterialList, lines: CartLine[], buysCoupons: boolean): Checkout {
  const { couponListRes: coupons, auditListRes: audited } = list
  const cusId = coupons?.couponsList?.[0]?.cusId
  const chosen = (line: CartLine): ChosenLine => ({
    id: String(line.goodsId),
    qty: String(lineQuantity(line)),
    couponId: buysCoupons ? undefined : String(line.couponId ?? ''),
    goodsLineType: line.section === 'coupon' ? 'PRODUCT_COUPON' : 'GOODS',
    materialListType: line.materialListType || undefined,
    lineId: String(line.id),
    isDelisted: line.isDelisted,
    auditNo: line.section === 'audited' ? audited?.auditNo : undefined,
    priceType: line.priceType,
  })
  return {
    from: buysCoupons ? 'couponCart' : 'materialList',
    lines: lines.map(chosen),
    couponOwner: cusId ? { cusId, cusType: coupons?.cusType || undefined } : undefined,
    proposal: proposalOf(list, lines, buysCoupons),
  }
}

/** What the list says about the order made from it. */
export function proposalOf(list: MaterialList, lines: CartLine[], buysCoupons: boolean): Proposal {
  const { deliveryId, remark, auditListRes } = list
  const isOrdered = lines.some(line => line.section === 'audited' && !line.isDelisted)
  const audited = isOrdered ? auditListRes : undefined
  const { receiver, receiverPhone, deliveryCity } = audited ?? {}
  const hasAddress = receiver && receiverPhone && (buysCoupons ? deliveryCity : audited?.remark)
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
