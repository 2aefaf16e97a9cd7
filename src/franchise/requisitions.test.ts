/*
 * Runs the franchise order functions against a test app that is started before each test. The
 * account signed in last decides what the following calls may do, so the order of sign-ins and
 * calls matters within a test. The tests cover the payment step of each role, state badges, filter
 * choices, one requisition from payment to shipment, and whose requisitions an account sees.
 */
import { beforeEach, expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { decide, signInAs } from '../../test/sign-in'
import { dateOnly } from '@/core/texts/dates'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { sendVouchers } from '@/wallet/vouchers/submission'
import { loadFranchiseFilterChoices } from './conditions'
import {
  loadRequisition,
  loadFranchiseShipment,
  allowedRequisitionPaymentStep,
  type ListedFranchiseOrder,
} from './order'
import { orderStateBadge } from './states'

let app: Awaited<ReturnType<typeof startTestApp>>
// `void` keeps the hook from returning the app, because Vitest treats a function returned from
// `beforeEach` as a cleanup.
beforeEach(async () => void (app = await startTestApp()))

test.each([
  ['franchise', 'submit'],
  ['channel', 'submit'],
  ['operations', 'submit'],
  ['finance', 'approve'],
  ['seller', undefined],
])('what %s does with the payments of a requisition: %s', async (account, step) => {
  await signInAs(account)
  expect(allowedRequisitionPaymentStep()).toBe(step)
})

test('a state is known by its code and by its words', () => {
  expect(orderStateBadge('要货单', 'AUDIT_WAIT')).toEqual(orderStateBadge('要货单', '待审核'))
  // '部分取消' is found through `listed` of PIECE_CANCELED, but the badge carries its `text`, 部分出货.
  expect(orderStateBadge('出货单', '部分取消')).toEqual({ text: '部分出货', colour: '#c0c0c0' })
  expect(orderStateBadge('要货单', 'PIECE_CANCELED')).toEqual({ text: '部分出货', colour: '#8fbc8f' })
  expect(orderStateBadge('要货单', '已冻结')).toBeUndefined()
})

test('each choice narrows the next, and what could not be chosen is left out', async () => {
  await signInAs('operations')
  const names = async (...question: Parameters<typeof loadFranchiseFilterChoices>) =>
    (await loadFranchiseFilterChoices(...question)).found.map(({ name }) => name)
  const [company] = (await loadFranchiseFilterChoices('COMPANY')).found
  const structureCode = company!.id
  const [manager] = (await loadFranchiseFilterChoices('MANAGER', { structureCode })).found
  expect(await names('STORE', { structureCode })).toEqual(['龙泉加盟店', '新都分销店'])
  expect(await names('STORE', { structureCode, empIds: manager!.id })).toEqual(['龙泉加盟店'])
  expect(await names('STORE', { structureCode, flagshipStore: false })).toEqual(['新都分销店'])
  expect(
    (await loadFranchiseFilterChoices('MANAGER', { structureCode, storeIds: 20012 })).linked,
  ).toHaveLength(1)

  const path = '/app/jms/order/get/filter/condition'
  // The entries null and {} have no region and must be skipped, so four entries give two names.
  const content = { structureRegionlist: [{ firstRegion: '东区' }, null, {}, { firstRegion: '西区' }] }
  app.world.answer(path, { body: { code: 0, content } })
  expect(await names('REGION')).toEqual(['东区', '西区'])
  // The code is 0 as in the answer before, but there is a message and no content. Loading must
  // fail with that message rather than give an empty list.
  app.world.answer(path, { body: { code: 0, message: '暂无权限' } })
  await expect(names('COMPANY')).rejects.toThrow('暂无权限')
})

test('a requisition is paid, passed and shipped in two parts', async () => {
  const orderNo = 'YHD202600022'
  // Loads the requisition anew on each call, so it shows what the server holds now. The payments
  // get the form in which `toVoucher` sends unchanged ones, with the order number and the day
  // only.
  const vouchers = async () =>
    (await loadRequisition(orderNo)).phMainPaymentInformationList!.map(payment => ({
      ...payment,
      orderNo,
      payTime: dateOnly(payment.payTime),
    }))
  await signInAs('franchise')
  const [known, ...others] = await vouchers()
  expect(others).toEqual([])
  const cash = { orderNo, payType: 'CASH', payTime: '2026-03-05', money: '80' }
  // The list sent replaces the server's, so the known payment goes along with the new one.
  await sendVouchers('submit', orderNo, [known!, cash])
  // Must run before finance signs in, as it shows that an account that may submit can't approve.
  await expect(sendVouchers('approve', orderNo, [])).rejects.toThrow('您没有审核权限')

  await signInAs('finance')
  const noted = await vouchers()
  // `toMatchObject` also checks the length of an array, so there are exactly two payments. The
  // amount sent as '80' comes back as the number 80.
  expect(noted).toMatchObject([{ id: known!.id }, { money: 80 }])
  await sendVouchers('approve', orderNo, noted)
  await expect(sendVouchers('approve', orderNo, noted)).rejects.toThrow('已审核')

  await decide('分两批出货')
  const { status, phMainGoodsInfoVOList, subPurchaseNoList } = await loadRequisition(orderNo)
  const shipments = await Promise.all(subPurchaseNoList!.map(one => loadFranchiseShipment(one.subPurchaseNo)))
  // The requisition's state comes as a code, those of the shipments in Chinese. `Promise.all`
  // keeps the order of `subPurchaseNoList`, so the states can be compared by position.
  expect([status, ...shipments.map(one => one.subStatus)]).toEqual(['SHIPMENT_ING', '待发货', '待确认'])
  const quantity = (lines: { orderQty?: number }[]) =>
    lines.reduce((total, { orderQty = 0 }) => total + orderQty, 0)
  // The split must neither lose nor double goods: the quantities of both shipments add up to that
  // of the requisition.
  expect(quantity(shipments.flatMap(one => one.phSubGoodsInfoVOList!))).toBe(quantity(phMainGoodsInfoVOList!))
})

test('an account sees the requisitions of its own stores', async () => {
  const storesOf = async (account: string) => {
    await signInAs(account)
    const fields = { ...me(), structureCode: '', empIds: '', storeIds: '', status: 'AUDIT_WAIT', info: '' }
    const path = '/app/jms/order/get/main/order/list'
    const { list } = await post<{ list: ListedFranchiseOrder[] }>(path, { ...fields, page: 1, size: 50 })
    // A store can have several requisitions, so repeated names are dropped. Sorting makes the
    // result independent of the server's order.
    return [...new Set(list.map(({ storeName }) => storeName))].toSorted()
  }
  expect(await storesOf('boss')).toEqual(['龙泉加盟店'])
  expect(await storesOf('channel')).toEqual(['遵义加盟店'])
  expect(await storesOf('finance')).toHaveLength(3)
  // Finance is still signed in from the line above. A requisition outside its stores is refused
  // when asked for by number, too, not just left out of the list.
  await expect(loadRequisition('YHD202600051')).rejects.toThrow('没有权限')
})
