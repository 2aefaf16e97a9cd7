/*
 * Drives requests through the app's paths on a backend started for each test. The first test takes
 * one request from its creation to CLOSED and, before several steps, tries the same step with the
 * wrong person or wrong data. The second pays an existing request from a store's deposit and
 * cancels it. Within a test the order matters, since each step needs the status that the one
 * before it left.
 */
import { expect, test } from 'vitest'
import { startBackend, type BackendRequest } from '../../test/ask-backend'
import { balanceOf } from '../wallet/balances'

const seller = { userId: 100, identityType: 0 }
const operations = { userId: 111, identityType: 0 }
const artcentre = { userId: 108, identityType: 8 }
const boss = { userId: 119, identityType: 0 }
const franchise = { userId: 113, identityType: 4 }

const path = (name: string) => `/app/fwProofing/${name}`

function start() {
  const backend = startBackend()
  const { answer } = backend
  return {
    ...backend,
    detail: (proofingNo: string) => answer(seller, path('detail'), { proofingNo }),
    /** Returns the first request with this status in a person's list. */
    async first(person: BackendRequest[0], status: string) {
      // The backend keeps the newest request first and filtering preserves that order, so this is
      // the newest match.
      const { list } = await answer(person, path('page/condition'), { page: 1, size: 5, status, type: 1 })
      return list[0]
    },
  }
}

/**
 * The store and the consultant must be those of the seller who sends this, or the request is
 * refused.
 */
const baseInfo = {
  storeId: 301,
  storeName: '高新旗舰店',
  structureCode: 'ASC001',
  structureName: 'Ashcombe分公司',
  salesConsultId: 100,
  salesConsultName: '林晓',
  customerId: 4001,
  customerName: '王女士',
  customerPhone: '13800004001',
  customerType: 'MEMBER',
  deliveryType: '',
  receiver: '王女士',
  receiverPhone: '13800004001',
  deliveryCity: '成都市',
  detailedAddress: '6栋2单元1801',
  isUrgent: true,
  isPay: true,
  desireConstructTime: '',
  remark: '',
}
/**
 * The backend sets its own prices: this specification costs 60, whatever the app sends.
 */
const board = {
  gid: '7001',
  sku: 'MV1001',
  skuName: '流沙绒艺术漆',
  colorNumber: 'MV-12',
  samplePlate: '',
  urgentPrice: '80',
  specification: '600mm*800mm*13mm(雪弗板)',
}

test('boards are audited, paid, made and handed over, each step once and by whom it concerns', async () => {
  const { answer, refusal, detail } = start()
  const { proofingNo } = await answer(seller, path('create'), { baseInfo, goodsInfo: [board, board] })
  // Two boards make 2 * 60 = 120 and 2 * 80 = 160. These are the full fees, before the audit
  // waives any.
  expect((await detail(proofingNo)).baseInfo).toMatchObject({ totalGoodsPrice: 120, urgentPrice: 160 })

  // With isPay off only the 160 for urgency remains due, which is why 280 is refused below.
  const audit = { proofingNo, status: 'PASS', processRemark: '', isPay: false, isUrgent: true }
  expect(await refusal(seller, path('audit'), audit)).toBe('您没有此操作的权限！')
  await answer(operations, path('audit'), audit)

  const payment = { proofingNo, payType: 'SELLER_PREPAY', payAmount: 280 }
  expect(await refusal(seller, path('handle/payPrepay'), payment)).toContain('付款金额有变化')
  await answer(seller, path('handle/payPrepay'), { ...payment, payAmount: 160 })
  // The first payment moved the request to TO_BE_CONFIRMED, so the status stops the second one
  // before the amount is compared.
  expect(await refusal(seller, path('handle/payPrepay'), { ...payment, payAmount: 160 })).toContain(
    '状态已变更',
  )

  // The boards are read back because confirming matches them by the ids that the backend gave
  // them.
  const { goodsInfoList } = await detail(proofingNo)
  const by = (constructorIds: string) => ({
    proofingNo,
    goodsInfo: goodsInfoList.map((one: object) => ({ ...one, constructorIds })),
    confirmedRemark: '',
    constructTime: '2026-01-05',
  })
  // A refusal changes nothing, so the same request can be confirmed right after with a suitable
  // worker.
  expect(await refusal(artcentre, path('confirmed'), by('122'))).toContain('不能制作【流沙绒艺术漆】')
  await answer(artcentre, path('confirmed'), by('121'))
  await answer(artcentre, path('completed'), { proofingNo })

  const sent = {
    proofingNo,
    deliveryType: '自费快递',
    deliveryAddress: '东湖花园6栋',
    deliveryNumber: '',
    addressee: '王女士',
    addresseePhone: '13800004001',
  }
  // The creator may leave the courier number empty; the same fields are refused at the handover.
  await answer(seller, path('saveAddressee'), sent)
  expect(await refusal(artcentre, path('finished'), sent)).toBe('请输入快递信息')
  await answer(artcentre, path('finished'), { ...sent, deliveryNumber: '顺丰SF1' })
  const closed = await detail(proofingNo)
  expect(closed.baseInfo).toMatchObject({ status: 'CLOSED', deliveryNumber: '顺丰SF1' })
  // Both boards were sent with identical data, so two different numbers show that each is numbered
  // separately.
  expect(new Set(closed.goodsInfoList.map((one: typeof board) => one.samplePlate)).size).toBe(2)
})

test('the owner of a franchise store pays for his seller, and a cancelled request gives the money back', async () => {
  const { answer, first, world } = start()
  // Paying just totalGoodsPrice works only if this request charges for the boards and not for
  // urgency.
  const { proofingNo, totalGoodsPrice } = await first(franchise, 'UNPAID')
  const before = balanceOf(world, 'store 20011')
  const payment = { proofingNo, payType: 'ST_PREPAY', payAmount: totalGoodsPrice }
  await answer(franchise, path('handle/payPrepay'), payment)
  expect(balanceOf(world, 'store 20011')).toBe(before - totalGoodsPrice)
  // After the payment the status is TO_BE_CONFIRMED, where only the creator or a dispatcher can
  // cancel.
  await answer(boss, path('cancel'), { proofingNo })
  expect(balanceOf(world, 'store 20011')).toBe(before)
})
