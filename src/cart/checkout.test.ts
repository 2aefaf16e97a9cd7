/*
 * Runs cartDeliveryProposal on small hand-made lists and compares the names of the fields it fills
 * in, not their values. Each list is tried for the ordinary cart and for product coupons, since
 * the two differ in what an address needs.
 */
import { expect, test } from 'vitest'
import { materialListLines, type MaterialList } from '@/buying/server-list'
import { cartDeliveryProposal } from './checkout'

const line = { id: 1, goodsId: 2, skuName: '', qty: 1 }

const person = { receiver: '吴师傅', receiverPhone: '13900000103' }
/**
 * Passing false for isDelist is what takes the line out of the order in the last case, so neither
 * remark nor address is expected.
 */
const audited = (fields: object, isDelist = true): MaterialList => ({
  auditListRes: { goodsList: [{ ...line, isDelist }], ...person, ...fields },
})

// The last two columns name the fields that are filled in for the order: by the cart, and by the cart for product
// coupons.
test.each<[string, MaterialList, string[], string[]]>([
  ['nothing', {}, [], []],
  ['no address', { deliveryId: -1, remark: '' }, [], []],
  ['the office', { deliveryId: 5, remark: '照片订单' }, ['deliveryId', 'remark2'], ['deliveryId', 'remark2']],
  ['a remark', audited({ remark: '上午送' }), ['remark', 'audnoAddrObj'], ['remark']],
  ['a city', audited({ deliveryCity: '成都市' }), [], ['audnoAddrObj']],
  ['a list off the market', audited({ remark: '上午送', deliveryCity: '成都市' }, false), [], []],
])('an order learns from %s', (_, list, ...expected) => {
  // The order false, true must match the last two columns.
  const proposed = [false, true].map(buysCoupons =>
    Object.entries(cartDeliveryProposal(list, materialListLines(list, buysCoupons), buysCoupons)).flatMap(
      ([key, value]) => (value ? key : []),
    ),
  )
  expect(proposed.map(keys => keys.toSorted())).toEqual(expected.map(keys => keys.toSorted()))
})
