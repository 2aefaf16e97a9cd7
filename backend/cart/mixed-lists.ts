import type { MaterialLine, StoredMaterialList } from './material-list'

// Example shopping carts with lines of every kind, so that the cart isn't empty at the first start.

type Owner = StoredMaterialList['couponOwner']

const member: Owner = {
  customer: '李业主',
  mobile: '13800000006',
  cusId: 600,
  cusType: 'MEMBER',
  ascriptionSeller: true,
}
const firm: Owner = {
  customer: '晨光装饰',
  mobile: '13900000102',
  cusId: 30001,
  cusType: 'COMPANY',
  ascriptionSeller: true,
}

/**
 * Returns the example carts, by user id and identity type. A cart can hold the coupons of only one customer, and the
 * list of only one worker. So the seller's cart begins without coupons, and the project manager's without a worker's
 * list: both users can still choose.
 */
export function exampleCarts(nextId: () => number) {
  const without = (list: StoredMaterialList, section: MaterialLine['section']) => ({
    ...list,
    lines: list.lines.filter(line => line.section !== section),
  })
  return new Map([
    ['600 6', mixedExampleCart(nextId, member)],
    ['102 2', without(mixedExampleCart(nextId, firm), 'audited')],
    ['100 0', without(mixedExampleCart(nextId), 'coupon')],
  ])
}

export function mixedExampleCart(nextId: () => number, couponOwner?: Owner): StoredMaterialList {
  const line = (goodsId: number, qty: number, more: Partial<MaterialLine> = {}): MaterialLine => ({
    id: nextId(),
    section: 'goods',
    goodsId,
    qty,
    ...more,
  })
  const couponId = couponOwner === firm ? 81 : 71
  const materialListType = couponOwner ? 'COUPON_TRANSFORM' : 'SELLER_PRODUCT_COUPON'
  return {
    couponOwner,
    audit: {
      auditNo: 'LD20260105001',
      worker: '吴师傅',
      remark: '请在上午送到，电梯可用',
      receiver: '吴师傅',
      receiverPhone: '13900000103',
      deliveryCity: '成都市',
      deliveryCounty: '武侯区',
      deliveryStreet: '桂溪街道',
      residenceName: '锦绣花园',
      detailedAddress: '3栋2单元501',
    },
    lines: [
      line(1001, 2, { section: 'coupon', couponId, materialListType, cusId: couponOwner?.cusId }),
      line(2008, 12, { section: 'audited' }),
      line(2015, 3, { section: 'audited' }),
      line(1027, 1),
      line(1014, 4),
      line(2022, 30),
      line(2012, 5),
    ],
  }
}
