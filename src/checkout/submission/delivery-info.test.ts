/*
 * Runs one fully filled delivery through `orderDeliveryInfo` for each way of delivery, as three
 * kinds of draft: an ordinary order, an order of a large firm and a shipment under a contract. The
 * constants below hold the groups of fields that the expected results are put together from.
 */
import { expect, test } from 'vitest'
import { makeDraft } from '../../../test/draft'
import type { DeliveryWay } from '../delivery/ways'
import { orderDeliveryInfo } from './delivery-info'

/**
 * Holds more than a single way needs, so that a field sent for the wrong way shows up as a
 * surplus.
 */
const settled = {
  address: {
    person: '李业主',
    phone: '13800000006',
    ownerName: '王业主',
    ownerPhone: '13800000007',
    contractNo: 'HT-8',
    province: '四川省',
    city: '成都市',
    country: '武侯区',
    street: '浆洗街街道',
    villageName: '天府花园',
    address: '3栋2单元',
    estateInfo: '二期',
  },
  warehouse: { wareHouseNo: 101 },
  store: { storeId: 7, storeName: '龙泉店', detailedAddress: '北泉路9号' },
  recipient: { name: '王师傅', phone: '028-1', address: '北站' },
  time: '07月26日(周二) 08:00-13:00',
}

const site = {
  receiver: '李业主',
  receiverPhone: '13800000006',
  deliveryProvince: '四川省',
  deliveryCity: '成都市',
  deliveryCounty: '武侯区',
  deliveryStreet: '浆洗街街道',
  residenceName: '天府花园',
  detailedAddress: '3栋2单元',
  estateInfo: '二期',
}
const owner = { ownerName: '王业主', ownerPhone: '13800000007', contractNo: 'HT-8' }
const warehouse = { wareHouseNo: 101 }
const store = { bookingStoreId: 7, bookingStoreName: '龙泉店', bookingStoreAddress: '北泉路9号' }
const forwarder = { receiver: '王师傅', receiverPhone: '028-1', detailedAddress: '北站' }
const time = { deliveryTime: '07月26日(周二) 08:00-13:00' }
const noTime = { deliveryTime: '' }

// The columns after the way are the expected fields, in the same sequence as the drafts in `told`.
test.each<[DeliveryWay, order: object, ofLargeFirm: object, shipment: object]>([
  ['HOUSE_DELIVERY', ...delivered(warehouse)],
  ['MARKET_DELIVERY', ...delivered(warehouse)],
  ['DELIVERY_STORE', ...delivered(warehouse)],
  ['STORE_DELIVERY', ...delivered(store)],
  [
    'SELF_TAKE',
    { ...store, ...site, ...owner },
    { ...store, ...site, ...owner },
    { ...store, ...site, ...noTime },
  ],
  [
    'STOREHOUSE_SELF',
    { ...warehouse, ...site, ...owner },
    { ...warehouse, ...site, ...owner, ...noTime },
    { ...warehouse, ...site },
  ],
  [
    'STOREHOUSE_LOGISTICS',
    { ...warehouse, ...forwarder },
    { ...warehouse, ...site, ...owner, ...noTime },
    { ...warehouse, ...forwarder },
  ],
])('%s: the server is told all that it needs, and nothing else', (way, order, ofLargeFirm, shipment) => {
  const delivery = { way, ...settled }
  // An empty contract is enough, because the code only asks whether there is one.
  const told = [
    orderDeliveryInfo(makeDraft({}, { delivery })),
    orderDeliveryInfo(makeDraft({ type: 2, fitCompayType: 'MONTHLY' }, { delivery })),
    orderDeliveryInfo(makeDraft({}, { delivery, contract: {} })),
  ]
  // `toEqual` treats a field that is undefined like a missing one, but a surplus field with a
  // value fails.
  expect(told).toEqual([order, ofLargeFirm, shipment].map(fields => ({ deliveryType: way, ...fields })))
})

/**
 * Large firms share these lists with ordinary orders. Only the shipment differs, by leaving out
 * the owner.
 */
function delivered(from: object): [object, object, object] {
  const order = { ...from, ...site, ...owner, ...time }
  return [order, order, { ...from, ...site, ...time }]
}
