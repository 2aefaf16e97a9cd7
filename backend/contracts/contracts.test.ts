/*
 * Checks through backend requests how shipments draw on a contract and how a cancellation undoes
 * this. Each test signs in to a backend of its own, reads the contract, orders a shipment and
 * compares the contract's new figures with the expected ones. The first test also reaches into the
 * backend's world to cancel the order, so the helper returns that world along with its request
 * functions.
 */
import { expect, test } from 'vitest'
import { askBackend, type BackendRequest } from '../../test/ask-backend'
import { createBackend } from '..'
import type { SentContract } from '../../src/contracts/contract'
import { yuan } from '../company/catalogue'
import { cancelOrder, findOrder } from '../orders/orders'

const orders = '/app/engineering/order'

function signedIn(userId: number, identityType: number) {
  const backend = createBackend()
  const ask = (path: string, fields: object, as?: BackendRequest[3]) =>
    askBackend(backend, { userId, identityType }, path, fields, as)
  const contract = async (contractId: string): Promise<SentContract> =>
    (await ask('/app/engineering/contract/detail', { contractId })).content

  /**
   * Orders a shipment that the customer collects at a warehouse. `paid` is what the contract's advance payment covers.
   */
  function ship(
    customerId: number,
    contractId: string,
    goods: Record<string, string>,
    discount: number,
    paid: number,
  ) {
    const type = customerId === 102 ? 'COMPANY' : 'MEMBER'
    // Turns { 2008: '60' } into [{ id: '2008', qty: '60' }]; quantities stay text.
    const goodsList = Object.entries(goods).map(([id, qty]) => ({ id, qty }))
    const none = { cityId: 1, remark: '', auditNo: '', salesNumber: '', cusIdentityType: '' }
    // The order request carries its lists and objects as JSON text, so an empty list is the string
    // "[]". The settlement request in the first test sends real arrays instead.
    const [productCouponInfo, commonGoodsInfo, cashCouponIds, freightChangeList] = Array(4).fill('[]')
    return ask(`${orders}/create`, {
      ...none,
      customerId,
      contractId,
      type,
      productCouponInfo,
      commonGoodsInfo,
      cashCouponIds,
      freightChangeList,
      promotionInfo: '""',
      goodsInfo: JSON.stringify(goodsList),
      deliveryInfo: JSON.stringify({ deliveryType: 'STOREHOUSE_SELF', wareHouseNo: 101 }),
      billingInfo: JSON.stringify({ orderDiscount: discount, freight: 0, contractPrice: paid }),
    })
  }
  return { world: backend.world, ask, contract, ship }
}

test('a shipment takes goods, a turn and money from its contract, and its cancellation gives them back', async () => {
  const { world, ask, contract, ship } = signedIn(100, 0)
  const before = await contract('GC2026004')
  // The part of the advance payment that earlier shipments have not used up.
  const balance = yuan(Number(before.payAmount) - Number(before.shippedAmount))
  const asked = { contractId: 'GC2026004', customerId: 102, commonGoodsList: [], type: 'COMPANY' }
  const goodsList = [{ id: '2008', qty: '60' }]
  // Settlement only quotes: the contract is read again after the order below, and its goods have
  // gone down by 60 once, not twice.
  const settled = await ask(`${orders}/settlement`, { ...asked, goodsList }, 'json')
  expect(settled.content).toMatchObject({ totalOrderAmount: 60 * 34.2, contractPrice: balance })

  const { content } = await ship(102, 'GC2026004', { 2008: '60' }, 0, balance)
  // The goods cost 60 × 34.2 = 2052. The balance covers a part, and the customer still owes the
  // rest, so the order waits for payment.
  expect(content).toMatchObject({ isPayUp: false, amountPayable: yuan(60 * 34.2 - balance) })
  const after = await contract('GC2026004')
  // The shipment used the whole balance, so the shipped amount has caught up with the paid amount.
  expect(after).toMatchObject({
    remainingGoodsQty: Number(before.remainingGoodsQty) - 60,
    surplusStorehouseSelfNum: 1,
    shippedAmount: before.payAmount,
  })
  // The new shipment is expected at the head of the list.
  expect(after.contractShipmentResponseList![0]).toMatchObject({
    orderNumber: content.orderNumber,
    orderStatus: '待付款',
  })

  // Cancels in the same world that answers the requests, so the next reading of the contract shows
  // the effect.
  cancelOrder(world, findOrder(world, content.orderNumber))
  const { remainingGoodsQty, surplusStorehouseSelfNum, shippedAmount, shippedGoodsAmount } = before
  expect(await contract('GC2026004')).toMatchObject({
    remainingGoodsQty,
    surplusStorehouseSelfNum,
    shippedAmount,
    shippedGoodsAmount,
  })
})

test('a shipment that reaches a lower price for all that was taken brings money back', async () => {
  const { ship, contract } = signedIn(102, 2)
  // 190 pieces were taken at 32.4 each. Above 200, all pieces cost 10 less.
  const due = 210 * 22.4 - 190 * 32.4
  // The new total is 210 × 22.4 = 4704, but 190 × 32.4 = 6156 was already charged, so `due` is
  // -1452. The 20 pieces are listed at 648, and the discount that turns 648 into -1452 is 2100,
  // which is 10 for each of the 210 pieces.
  const { content } = await ship(102, 'GC2026005', { 2005: '20' }, 20 * 32.4 - due, 0)
  // A negative total leaves nothing to collect: the payable amount stops at 0 and the order counts
  // as paid.
  expect(content).toMatchObject({ isPayUp: true, amountPayable: 0 })
  const [shipment] = (await contract('GC2026005')).contractShipmentResponseList!
  // The contract keeps the negative total of the shipment, which goes straight to awaiting
  // dispatch.
  expect(shipment).toMatchObject({ orderStatus: '待发货', orderTotalPrice: due })
})
