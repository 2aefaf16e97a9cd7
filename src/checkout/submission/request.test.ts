/*
 * Checks the path and the fields of the request that `orderCreationRequest` builds for different
 * buyers, goods and ways of delivery. `requestFor` makes a draft, builds the request and unpacks
 * its JSON texts, so that the cases can state nested objects directly. A case names only the
 * fields that matter to it, and lists separately those that must not be sent.
 */
import { expect, test } from 'vitest'
import { makeDraft, type DraftChanges } from '../../../test/draft'
import type { User } from '@/core/user'
import { orderCreationRequest, type CreationInput } from './request'

const member = {}
/**
 * Has no store type; cases that depend on one add it.
 */
const seller = { type: 0, number: 'PCC001', storeId: 510 } as const

const address = {
  person: '李业主',
  phone: '13800000006',
  province: '四川省',
  city: '成都市',
  country: '武侯区',
  address: '天府花园3栋',
}
const delivery = {
  way: 'HOUSE_DELIVERY',
  address,
  warehouse: { wareHouseNo: 101 },
  time: '07月26日(周二) 08:00-13:00',
}
/**
 * Cases that use this store give a delivery of their own, without address or time, which shows
 * what is sent when both are missing.
 */
const pickup = { storeId: 7, storeName: '龙泉加盟店', detailedAddress: '北泉路9号' }

/** Returns the request for an order, with the JSON texts in its fields parsed. */
function requestFor(user: Partial<User>, settled: DraftChanges, creation: Partial<CreationInput> = {}) {
  // Vouchers are empty unless a case gives some, and a deposit is passed on only if the case has
  // one.
  const { path, fields } = orderCreationRequest(makeDraft(user, settled), { vouchers: '', ...creation })
  // Only the first sign decides whether a value is read as JSON. A list such as "12,34" stays a
  // text, and undefined stays undefined. A remark that starts with a bracket would be parsed too,
  // so a case must not use one.
  const read = ([name, value]: [string, unknown]) => [
    name,
    /^[[{]/.test(String(value)) ? JSON.parse(String(value)) : value,
  ]
  return { path, ...Object.fromEntries(Object.entries(fields).map(read)) }
}

// Some expected values follow from less obvious rules. Coupons chosen as 7, 3 are sent as 3, 7, in
// the sequence of the order's own list. A discount of 20 becomes "20.00" if there is also a pickup
// discount, while 20.125 without one is sent unrounded. Two sellers without a store give ",",
// because each keeps its place in the joined text. Coins that take nothing off are sent as 0,
// although 36 were chosen.
test.each<[string, Partial<User>, DraftChanges, Partial<CreationInput>, object, string[]?]>([
  [
    'a member’s order',
    member,
    {
      delivery: { ...delivery, freight: [{ changeAmount: 30, remark: undefined }] },
      order: { orderDiscount: 20.125, preDeposit: 50, cashCouponList: [{ id: 3 }, { id: 5 }, { id: 7 }] },
      coupons: { chosen: [7, 3] },
      amounts: { preDeposit: '12.5' },
      remark: '浅灰\r\n色号12',
    },
    {},
    {
      path: '/app/order/create',
      type: 'MEMBER',
      remark: '浅灰 色号12',
      cashCouponIds: [3, 7],
      deliveryInfo: {
        deliveryType: 'HOUSE_DELIVERY',
        receiver: '李业主',
        deliveryCounty: '武侯区',
        wareHouseNo: 101,
      },
      billingInfo: { orderDiscount: '20.125', freight: '30', cusPreDeposit: '12.5', stPreDeposit: 0 },
      freightChangeList: [{ changeAmount: 30, remark: null }],
    },
  ],
  [
    'an order for a decoration company, at other prices',
    { ...seller, number: 'ASC001', storeId: 297 },
    {
      extras: { customerId: 102, customerType: 'COMPANY' },
      goods: {
        justGoods: [
          { id: 1, qty: 2 },
          { id: 2, qty: 1 },
        ],
      },
      prices: [{ id: 2, purchasePrice: '95.5' }],
      delivery: { ...delivery, discount: 30 },
      order: { orderDiscount: 20, storePreDeposit: 500 },
      amounts: { otherFee: '200', collection: '80', preDeposit: '10' },
      seller: { assistEmpId: 12, assistEmpName: '何经理' },
      dealSeller: { assistEmpId: 34, assistEmpName: '陈店长' },
    },
    {},
    {
      customerId: 102,
      empId: 102,
      type: 'COMPANY',
      goodsInfo: [
        { id: 1, qty: 2 },
        { id: 2, qty: 1, purchasePrice: '95.5' },
      ],
      assistEmpId: '12,34',
      assistEmpName: '何经理,陈店长',
      assistStoreId: ',',
      // The request leaves out the pickup discount, because the server subtracts it. The store's pre-deposit is empty,
      // because it can't pay at this store.
      billingInfo: { orderDiscount: '20.00', extraCharge: '200', collectionAmount: '80', stPreDeposit: '' },
    },
  ],
  [
    'goods that a forwarder brings',
    member,
    {
      delivery: {
        ...delivery,
        way: 'STOREHOUSE_LOGISTICS',
        recipient: { name: '王师傅', phone: '1', address: '北站' },
      },
    },
    {},
    {
      deliveryInfo: {
        receiver: '王师傅',
        detailedAddress: '北站',

        wareHouseNo: 101,
      },
    },
  ],
  [
    'what a large firm collects at a store',
    { type: 2, fitCompayType: 'MONTHLY' },
    { delivery: { way: 'SELF_TAKE', store: pickup } },
    {},
    { deliveryInfo: { bookingStoreId: 7, receiver: '', estateInfo: '' } },
    ['deliveryTime'],
  ],
  [
    'a subsidised order that the customer of a franchise store collects',
    { ...seller, storeId: 20011, storeType: 'JM' },
    {
      delivery: { way: 'SELF_TAKE', store: pickup, warehouse: { wareHouseNo: 101 } },
      order: { storeFitCompayType: 'JM', storePreDeposit: 500 },
      amounts: { preDeposit: '10' },
      subsidy: '参加',
      receipt: { advOrderNo: 'YS1', guobuAmount: 30 },
      designer: { designerId: 1, designerName: '张设计', designerPhone: '13800004003' },
      remark: '浅灰\n色号12',
    },
    { vouchers: 'a.jpg,b.jpg' },
    {
      path: '/app/order/create/JMSelfTake',
      remark: '浅灰\n色号12',
      decoration: '国补',
      voucherPicture: 'a.jpg,b.jpg',
      deliveryInfo: { bookingStoreId: 7, receiver: '' },
      billingInfo: { stPreDeposit: '', collectionAmount: 0 },
    },
    ['wareHouseNo', 'ownerName', 'advOrderNo', 'designerId', 'deliveryTime'],
  ],
  [
    'a promotion that could pay more than the order costs, and coins that take nothing off',
    member,
    {
      delivery,
      extras: { isUseProMoney: '1' },
      order: { cusUnCashPreDeposit: 80, cusDonationPreDeposit: 50, orderDiscount: 10 },
      coins: { quantity: 36, rebate: 0, isUsed: true },
    },
    {},
    { cusUnCashPreDeposit: 80, cusDonationPreDeposit: 10, billingInfo: { quenCoinQuantity: 0 } },
  ],
  [
    'product coupons for a deposit',
    { ...seller, storeType: 'ZY' },
    {
      extras: { orderType: 'COUPON', customerId: 4003, customerType: 'MEMBER' },
      designer: { designerId: 1, designerName: '张设计', designerPhone: '13800004003' },
    },
    { deposit: '300' },
    {
      path: '/app/order/create/BuyCouponOrder',
      productCouponSubjectType: 'CUSTOMER_PRODUCT_COUPON',
      currentPayMoney: '300',
      designerName: '张设计',
      designerStoreId: '',
      deliveryInfo: { deliveryType: '', deliveryTime: '' },
    },
    ['assistEmpId'],
  ],
])('%s', (_, user, settled, creation, fields, missing = []) => {
  const sent = requestFor(user, settled, creation)
  // Surplus fields of objects are ignored here, but arrays such as `goodsInfo` must have the
  // expected length.
  expect(sent).toMatchObject(fields)
  // Searches the whole request, so a name is found at any depth. This relies on the parsing in
  // `requestFor`: inside a JSON text the quotes would be escaped, and the search would miss the
  // name. Fields that are undefined count as missing, because `JSON.stringify` drops them. The
  // quotes in the pattern keep a longer name with the same ending or beginning from matching.
  for (const name of missing) expect(JSON.stringify(sent)).not.toContain(`"${name}"`)
})
