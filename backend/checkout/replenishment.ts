/*
 * Answers one request, for the orders to which a buyer can add goods, from a fixed list of two
 * example orders that is the same for all callers.
 */
import type { ShippedOrder } from '../../src/checkout/replenishment'
import type { Area } from '../world'

/** Shipped orders to which their buyers can add goods. */
const shipped: ShippedOrder[] = [
  {
    ordNo: 'XS2026010500012',
    deliveryName: '李业主',
    deliveryPhone: '13800000006',
    ownerPhone: '13800000006',
    deliveryProvince: '四川省',
    deliveryCity: '成都市',
    deliveryCounty: '武侯区',
    deliveryStreet: '桂溪街道',
    villageName: '锦城花园',
    detailedAddress: '3栋2单元1201',
  },
  {
    ordNo: 'XS2025122800031',
    deliveryName: '周工长',
    deliveryPhone: '13900000102',
    ownerPhone: '',
    deliveryProvince: '重庆市',
    deliveryCity: '重庆市',
    deliveryCounty: '渝北区',
    deliveryStreet: '龙溪街道',
    villageName: '',
    detailedAddress: '红锦大道5号',
  },
]

/**
 * Only `gids` decides the answer: with goods chosen both orders come back, without them an empty
 * list. The other fields are accepted but filter nothing.
 */
export const main: Area = server =>
  server.route(
    '/app/settlement/findReplenishmentAddress',
    { fields: ['userId', 'identityType', 'structureCode', 'gids', 'cusId'] },
    ({ fields }) => (fields.gids ? shipped : []),
  )
