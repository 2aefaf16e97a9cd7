/*
 * Checks which problem of the delivery is reported first for a shipment draft, way by way.
 */
import { expect, test } from 'vitest'
import { makeDraft } from '../../../test/draft'
import { contractShipment } from '@/checkout/order-kind'
import type { ShipmentDraft } from './draft'
import { findShipmentDraftProblem } from './problems'

/**
 * Rows spoil one part of these complete values at a time, so the expected message can come only
 * from that part.
 */
const site = { person: '李业主', phone: '13800000006' }
const place = { warehouse: { wareHouseNo: 101 }, time: '07月26日(周二) 08:00-13:00' }
const typed = { name: '赵工', phone: '13800000099', address: '' }

// A problem already noted in the delivery is passed on word for word. A store may lack a phone but
// not a person. The address of 51 characters is just one over the limit of 50.
test.each<[string, object, string | undefined]>([
  ['HOUSE_DELIVERY', { address: site, ...place }, undefined],
  ['HOUSE_DELIVERY', { address: site, ...place, problem: '获取运费中...' }, '获取运费中...'],
  ['HOUSE_DELIVERY', { address: { ...site, phone: '' }, ...place }, '请添加收货人信息哦！'],
  ['HOUSE_DELIVERY', { address: site, ...place, time: '' }, '还未选择配送日期哦！'],
  ['DELIVERY_STORE', { address: { ...site, phone: '' }, ...place }, undefined],
  ['DELIVERY_STORE', { address: { phone: site.phone }, ...place }, '收货地址信息不全哦，请联系客服人员！'],
  ['STOREHOUSE_SELF', place, undefined],
  ['SELF_TAKE', {}, '您还未选择门店哦！'],
  ['STOREHOUSE_LOGISTICS', { address: site, ...place, recipient: typed }, '请填写收货人详细地址！'],
  [
    'STOREHOUSE_LOGISTICS',
    { ...place, recipient: { ...typed, address: '栋'.repeat(51) } },
    '收货人地址超过了50个字，请重新编辑！',
  ],
])('%s with %j', (way, delivery, problem) => {
  const settled = { kind: contractShipment, delivery: { way, ...delivery } }
  // A missing problem gives `undefined` here, which is what the rows without a message expect.
  expect(findShipmentDraftProblem(makeDraft({ type: 0, storeId: 510 }, settled) as ShipmentDraft)?.text).toBe(
    problem,
  )
})
