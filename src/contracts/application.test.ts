/*
 * Checks what keeps findShipmentObstacle from allowing a shipment, on a fixed day so that the
 * results don't depend on the clock. Each row gives only the fields that matter, prepareContract
 * completes them, and the expected text is just a part of the message.
 */
import { expect, test } from 'vitest'
import { findShipmentObstacle } from './application'
import { prepareContract, type SentContract } from './contract'

/**
 * Months count from 0, so this is 10 March 2026, 15:00. Only dates are compared: an end at 0:00
 * that day is still in time, while a deadline at 23:00 the day before is over.
 */
const now = new Date(2026, 2, 10, 15)
const day = (date: number, hour = 0) => new Date(2026, 2, date, hour).getTime()
const order = (orderNumber: string, orderStatus: string) => ({ orderNumber, orderStatus })
const presale = { gid: 1, isDelist: true, isSellingForMining: true, remainQty: 5 }

test.each<[string, SentContract, string | undefined]>([
  ['without dates', {}, undefined],
  [
    'on its only day',
    { contractStartTime: day(10), contractEndTime: day(10), deliveryEndTime: day(10) },
    undefined,
  ],
  ['before it begins', { contractStartTime: day(11) }, '合同生效日期为：2026-03-11'],
  [
    'after it has ended',
    { contractStartTime: day(11), contractEndTime: day(9) },
    '合同结束日期为：2026-03-09',
  ],
  ['after its deadline', { deliveryEndTime: day(9, 23) }, '提货截止日期为：2026-03-09'],
  ['without a shipment left', { surplusDeliveryNum: 0 }, '剩余出货次数为0'],
  ['with presale goods left', { surplusDeliveryNum: 0, contractGoodsResponseList: [presale] }, undefined],
  [
    'with invalid presale goods left',
    { surplusDeliveryNum: 0, contractGoodsResponseList: [{ ...presale, goodsStatus: '0' }] },
    '剩余出货次数为0',
  ],
  [
    'with orders that wait for goods',
    { contractShipmentResponseList: [order('A1', '待发货'), order('A2', '已出货'), order('A3', '待发货')] },
    '您还有订单【A1】、【A3】处于【待发货】状态',
  ],
  [
    'with an order being cancelled',
    { contractShipmentResponseList: [order('A1', '待发货'), order('A2', '取消中')] },
    '您还有订单【A2】处于【取消中】状态',
  ],
])('a contract %s', (_, fields, text) => {
  // One shipment is left unless a row says otherwise, so that the check for remaining shipments
  // doesn't hide the other results.
  const contract = prepareContract({ surplusDeliveryNum: 1, ...fields })
  expect(findShipmentObstacle(contract, now)?.text).toEqual(text && expect.stringContaining(text))
})
