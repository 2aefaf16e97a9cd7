/*
 * Checks the whole course of art-paint orders through the routes of a test backend, from the first
 * price to the last payment. The first test takes a new order through deposit, inspection, first
 * payment, work and tail; each step uses numbers or workers from earlier answers, so the steps
 * can't be reordered. The second starts from payments that were left to finance or to a boss, and
 * checks who may settle them, for how much and how often.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import { artOrders, artOrderOfPayment } from './orders'

const head = { userId: 104, identityType: 4 }

const site = {
  deliveryType: 'HOUSE_DELIVERY',
  receiver: '王女士',
  receiverPhone: '13800004001',
  deliveryCity: '成都市',
}
const payment = {
  salesNumber: '',
  billingInfo: { storeSubvention: 0 },
  cashCouponIds: [],
  remark: '',
  paymentMethod: '',
  recommender: '',
  recommenderPhone: '',
  transferTime: '',
  voucherPicture: '',
}
/**
 * The app sends these fields even when nobody is chosen, so each is present with an empty text.
 */
const nobody = Object.fromEntries(
  [
    'designerId designerName designerPhone assistEmpId assistEmpName assistEmpPhone assistStoreId assistStoreName',
    'fwOrderNo auditNo',
  ].flatMap(names => names.split(' ').map(name => [name, ''])),
)

const wall = { id: '7001', colorNumber: 'MV-1', area: '客厅', goodsLineType: 'GOODS', acreage: 40 }
const today = new Date().toLocaleDateString('sv')

test('an order goes from its deposit to the tail, each step once and in full', async () => {
  const { answer, refusal, world } = startBackend()
  const settled = await answer(
    head,
    '/app/order/enter',
    {
      orderNumber: '',
      customerId: 4001,
      giftList: [],
      productCouponList: [],
      sysDeliveryType: 'HOUSE_DELIVERY',
      orderType: 'ART_LACQUER',
      goodsList: [{ ...wall, qty: 40, doubleQty: 40 }],
    },
    'json',
  )
  // The 40 square metres cost 198 each, which makes 7920. The smallest deposit is 20 % of that,
  // 1584, and the largest is the full price.
  expect(settled).toMatchObject({ totalOrderAmount: 7920, depositOrderLeast: 1584, depositOrderMost: 7920 })

  // Here the area is in `decimalsQty`, while `qty` is 0. The deposit of 2000 lies between the
  // limits above.
  const creation = {
    ...payment,
    ...nobody,
    fwPayType: 'DEPOSIT_ORDER',
    cityId: 1,
    customerId: 4001,
    goodsInfo: [{ ...wall, qty: '0', styleNumber: '', height: 0, width: 0, decimalsQty: 40 }],
    promotionInfo: [],
    deliveryInfo: { ...site, deliveryTime: `期望基检日期${today},期望施工日期` },
    currentPayMoney: '2000',
    currentMinPayMoney: '1584.00',
    orderType: 'ART_LACQUER',
  }
  // 1500 is below the smallest deposit of 1584.
  const tooLittle = { ...creation, currentPayMoney: '1500' }
  expect(await refusal(head, '/app/order/create', tooLittle)).toBe('定金金额有变化，请重新确认订单！')
  const { orderNumber, ...deposit } = await answer(head, '/app/order/create', creation)
  expect(deposit).toMatchObject({ amountPayable: 2000, isPayUp: false })
  // Returns the path and the fields together, so that the same payment can be spread into both
  // `answer` and `refusal`. Without an argument it pays the deposit.
  const pay = (number = orderNumber) => ['/app/order/handle/cashDelivery', { orderNumber: number }] as const
  await answer(head, ...pay())
  // The deposit has just been paid, so a second attempt must be refused and not recorded again.
  expect(await refusal(head, ...pay())).toContain('请勿重复支付')

  // The payment and the art-paint order have different numbers. Later requests need both:
  // `orderNumber` for payments and `artLacquerNo` for the work.
  const artLacquerNo = artOrderOfPayment(world, orderNumber).number
  await answer(head, '/app/artLacquer/changeDispatchEdition', { fwOrderNo: artLacquerNo })
  const detail = () =>
    answer(head, '/app/artLacquer/getAppArtLacquerOrderDetailInfo', { artLacquerNo, type: 1 })
  // Sends a worker's report on the inspection or the work, and returns that worker. The order's
  // status is read anew each time, because it changes between the two reports.
  const report = async (workType: string, status: object) => {
    const { status: ordStatus, surchargeInfoVOList } = await detail()
    const [worker] = (await detail()).employees
    // 36 square metres at 5 yuan make the surcharge of 180.
    const fees = { unitPrice: 5, unit: '元/㎡', qty: 36, fsqty: '0', totalPrice: 180, calculationQty: 36 }
    // The first report has no surcharge yet and sends an empty id. The second sends the id of the
    // existing one, so the total stays 180 and does not become 360.
    const fee = {
      id: surchargeInfoVOList[0]?.id ?? '',
      surchargeName: '遮蔽费',
      surchargeType: 'SHELTER',
      ...fees,
    }
    const entry = {
      companyFlag: 'MV',
      fwOrderNo: artLacquerNo,
      remark: '',
      sellerId: 104,
      ordStatus,
      workType,
      ...status,
      approachTime: today,
      completeTime: today,
      operationType: 'add',
      workerGroupId: worker.workerGroupId,
      workerGroupName: worker.workerGroupName,
      constructionEmpIds: String(worker.id),
      constructionEmpNames: worker.name,
      constructionEmpPhones: worker.mobile,
      feeDetails: JSON.stringify([fee]),
    }
    await answer(head, '/app/artLacquer/addArtDispatchedWorkerInfo', { dispatchedWorkerInfo: [entry] })
    return worker
  }
  // Makes a later payment of the order: a wrong amount is refused first, then the right one is
  // created and paid. `orderNumber` is still that of the deposit, while the new payment gets a
  // number of its own.
  const payLater = async (fwPayType: string, money: number) => {
    const step = { ...payment, fwPayType, orderNumber, jxMinPayMoney: '' }
    const amounts = { currentPayMoney: money, currentMinPayMoney: money }
    // With 3000 due, for example, this offers 13000.
    const wrong = { ...step, ...amounts, currentPayMoney: money + 1e4 }
    expect(await refusal(head, '/app/order/go/currentPay', wrong)).toBe('付款金额有变化，请重新确认订单！')
    const created = await answer(head, '/app/order/go/currentPay', { ...step, ...amounts })
    await answer(head, ...pay(created.orderNumber))
  }

  const { id, name, mobile, workerGroupId, workerGroupName } = await report('BASE_INSPECT', {
    basicCheckStatus: '1',
  })
  // The finished inspection makes the first payment the only one possible.
  expect(await detail()).toMatchObject({
    status: 'PENDING_INSPECTION_COMPLETED',
    enableFwPayType: ['FIRST_ORDER'],
  })
  await payLater('FIRST_ORDER', 3000)
  // The worker who reported the inspection is also sent to do the work.
  const dispatch = {
    companyFlag: 'MV',
    fwOrderNo: artLacquerNo,
    fwDispatchType: 'DISPATCHED_WORKER',
    remark: '',
    baseInspectTime: '',
    constructTime: today,
    finish: today,
    constructorIds: String(id),
    constructorNames: name,
    constructorPhones: mobile,
    workerGroupId,
    workerGroupName,
  }
  await answer(head, '/app/artLacquer/addDeliveryWorkInfo', { dispatchedWorkerInfo: [dispatch] })
  await report('CONSTRUCTION', { constructionStatus: '1' })
  const later = { orderNumber, artLacquerNo }
  const tail = await answer(head, '/app/artLacquer/tailOrder', later)
  // The tail lists the surcharge apart from the goods, whose price is still that of the start.
  expect(tail.orderBillingDetails).toMatchObject({ totalGoodsPrice: 7920, surcharge: 180 })
  // Goods of 7920 and a surcharge of 180 make 8100. After payments of 2000 and 3000, exactly 3100
  // are left.
  await payLater('TAIL_ORDER', 3100)

  const { status, fwOrderPayInfoVOList, fwDispatchedWorkerInfoDOList } = await detail()
  expect(status).toBe('FINISHED')
  // Payments are listed from the oldest, but the dispatch records below from the newest, so the
  // change of edition comes last there.
  expect(fwOrderPayInfoVOList.map(({ orderMoney }: { orderMoney: number }) => orderMoney)).toEqual([
    2000, 3000, 3100,
  ])
  expect(
    fwDispatchedWorkerInfoDOList.map(({ fwDispatchType }: { fwDispatchType: string }) => fwDispatchType),
  ).toEqual(['CONSTRUCTION', 'DISPATCHED_WORKER', 'BASIC_INSPECTION', 'EDITION_CHANGE'])
})

test('what was left to finance or a boss is paid once, or comes back', async () => {
  const { answer, refusal, world } = startBackend()
  const finance = { userId: 110, identityType: 0 }
  const boss = { userId: 119, identityType: 0 }
  // Returns the entries of the list of payments that were left open, either still unpaid or
  // already paid.
  const listed = (person: typeof head, type: string, fwOrderUnpaidStatus: string) =>
    answer(
      person,
      '/app/artLacquer/unpaid/page/condition',
      { page: 1, size: 20, keywords: '', type, fwOrderUnpaidStatus },
      'query',
    ).then(({ list }): { orderNumber: string; orderType: string }[] => list)

  const left = await listed(finance, 'a', 'UNPAID')
  const { orderNumber, orderType } = left.find(one => one.orderType === 'FIRST_ORDER')!
  const { fwOrderUnpaidInfo } = await answer(finance, '/app/artLacquer/getUnpaidInfoDetail', {
    orderNumber,
    orderType,
  })
  const line = {
    payType: 'CASH',
    bankCode: '',
    transferTime: today,
    replyCode: '',
    voucherPicture: '',
    remarks: '',
    orderNumber,
  }
  // Builds the arguments of a receipt that differs only in its amount, for use in both `answer`
  // and `refusal`.
  const receipt = (amount: number) => {
    const receiptDetails = [{ ...line, amount: String(amount) }]
    return [finance, '/app/artLacquer/repaymentNew', { orderNumber, orderType, receiptDetails }] as const
  }
  const { minPayMoney } = fwOrderUnpaidInfo
  // One yuan less than the amount due must be refused, and the payment must stay open so that the
  // right amount is accepted next.
  expect(await refusal(...receipt(minPayMoney - 1))).toBe('收款金额有误，请核对！')
  await answer(...receipt(minPayMoney))
  // The same receipt as before is now refused because the payment is settled.
  expect(await refusal(...receipt(minPayMoney))).toBe('该款项已处理，请刷新查看！')
  const paid = await listed(finance, 'a', 'PAID')
  expect(paid.map(one => one.orderNumber)).toContain(orderNumber)
  // A first payment that finance has received lets the order go on to wait for the work.
  expect(artOrderOfPayment(world, orderNumber).status).toBe('NOT_CONSTRUCTION')

  // Payments marked `ONLINE` are those left to a boss. This one is taken from the stored orders,
  // not from a list in the app.
  const forBoss = artOrders(world)
    .flatMap(({ payments }) => payments)
    .find(({ artPayment }) => artPayment?.leftTo === 'ONLINE')!
  const tail = { orderNumber: forBoss.orderNumber, orderType: 'TAIL_ORDER' }
  const due = await answer(boss, '/app/artLacquer/getUnpaidInfoDetail', tail)
  const payment = {
    orderNumber: tail.orderNumber,
    payType: 'ST_PREPAY',
    payAmount: due.fwOrderUnpaidInfo.jxMinPayMoney,
  }
  // Finance must be refused before the boss pays; afterwards the payment would no longer be open,
  // and the refusal could have another reason.
  expect(await refusal(finance, '/app/order/handle/payCredit', payment)).toBe('您没有付款权限！')
  await answer(boss, '/app/order/handle/payCredit', payment)
  // The tail is the last payment, so settling it finishes the order.
  expect(artOrderOfPayment(world, tail.orderNumber).status).toBe('FINISHED')
})
