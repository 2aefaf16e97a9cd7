/*
 * Tests the page of a sample board request, from approval through payment and making to
 * collection. The first tests call the rules for fees, dates, receipts and entries directly. The
 * later ones open the page under several accounts and follow one request on the test backend: they
 * tap, let the server fail or wait, and then compare the requests sent with the backend's record.
 * These tests run in the order of the work, so each step depends on the status that the previous
 * step left behind.
 */
import { expect, test, vi } from 'vitest'
import { proofings } from '../../../backend/proofing/records'
import { userActions, waitUntilClosed } from '../../../test/art-order'
import { inView, pressBack, readAlert, screen as everywhere, startTestApp } from '../../../test/app'
import { openEmptyScreen } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { artRights } from '@/core/server/feeds'
import type { AdvanceReceipt } from '@/payment/receipts'
import { closeView } from '@/platform/views'
import { hoursInWork, type RequestStatus, type SampleRequest } from '../request'
import {
  collectionFields,
  collectionProblem,
  expectedBoardCompletionDay,
  sampleRequestFees,
  fillStepForm,
  type StepForm,
} from './form'
import { boardPaymentProblem, boardReceiptProblem, type PaymentChoice } from './payment'

const view = 'page/proofing/proofingDetail'

/**
 * Picks the first backend record with this status and creator. `request` is the backend's own
 * record, not a copy: tests read the results from it and change it to imitate another user. The
 * default creator, 100, is the id of the account `seller`.
 */
async function start(status: RequestStatus, creator = 100) {
  const app = await startTestApp()
  const request = proofings(app.world).find(
    one => one.base.status === status && one.creator.userId === creator,
  )!
  const { proofingNo } = request.base

  // Hands the phone to another account within one test. The old page must be gone before the
  // sign-in, and the rights are loaded before the new page opens. Waiting for the request's number
  // ensures that its data is on the screen before the first tap.
  async function openAs(account: string, opener?: string) {
    closeView('proofingDetail')
    await waitUntilClosed('proofingDetail')
    await signInAs(account)
    await artRights.load()
    const screen = await app.open({ view, extrasobj: { proofingNo } }, opener)
    await screen.findByText(proofingNo)
    return { screen, ...userActions(screen, app.user) }
  }
  return { ...app, openAs, request, proofingNo }
}

// The two times are one minute apart: at 15:59 the boards are expected on 2 February, from 16:00
// on one day later. Month 0 is January.
test.each([
  [new Date(2026, 0, 30, 15, 59), '2026-02-02'],
  [new Date(2026, 0, 30, 16, 0), '2026-02-03'],
])('boards asked for at %s are ready on %s', (now, day) => expect(expectedBoardCompletionDay(now)).toBe(day))

test('the hours since the boards were begun are whole ones', () => {
  const begun = { proofingNo: 'DY1', status: 'PROOFING' as const, confirmedTime: '2026-01-05 09:00:00' }
  // From 09:00 on the 5th to 10:59 on the 7th is 49 hours and 59 minutes, which is rounded down to
  // 49.
  expect(hoursInWork(begun, new Date(2026, 0, 7, 10, 59).getTime())).toBe(49)
})

/**
 * A request that awaits approval, with 85 yuan for the boards and 160 for urgency. `facts`
 * override these values.
 */
const asked = (facts: Partial<SampleRequest['baseInfo']>): SampleRequest => ({
  baseInfo: { proofingNo: 'DY1', status: 'AUDIT_WAIT', totalGoodsPrice: 85, urgentPrice: 160, ...facts },
})

// The first case ignores the 160 because the request isn't urgent. The second adds both, 85 + 160
// = 245. In the third, the auditor's entry replaces the request's own `isPay`, which leaves 160.
// In the fourth, the approval is over, so the stored `isPay: false` counts and 160 remains.
test.each<[facts: Partial<SampleRequest['baseInfo']>, entries: Partial<StepForm>, due: number]>([
  [{ isPay: true }, {}, 85],
  // Before the approval, an urgent request always includes both fees. The auditor can waive only the fee for the
  // boards.
  [{ isPay: false, isUrgent: true }, {}, 245],
  [{ isPay: true, isUrgent: true }, { isPay: false }, 160],
  [{ isPay: false, isUrgent: true, status: 'UNPAID' }, {}, 160],
])('%o with %o costs %s yuan', (facts, entries, due) => {
  const request = asked(facts)
  expect(sampleRequestFees(request.baseInfo, fillStepForm(request, entries)).due).toBe(due)
})

// Only the first problem is reported: a blank name comes before a bad phone number, and a missing
// address before the missing courier. The last two cases have the same entries, so only
// `needsCourier` decides whether courier details are demanded.
test.each<[Partial<StepForm>, needsCourier: boolean, problem: string]>([
  [{ addressee: ' ', addresseePhone: '138000040' }, false, '请输入领取人姓名'],
  [{ addresseePhone: '138 0000 40' }, false, '请输入有效的领取人电话'],
  [{}, true, ''],
  [{ deliveryType: '自费快递', deliveryAddress: '' }, true, '请输入收货地址'],
  [{ deliveryType: '自费快递' }, true, '请输入快递信息'],
  [{ deliveryType: '自费快递' }, false, ''],
])('collected with %o: %s %s', (entries, needsCourier, problem) => {
  // The request supplies a valid name, phone number and city, so empty entries pass and each case
  // spoils just what it names.
  const request = asked({ receiver: '王女士', receiverPhone: '13800004001', deliveryCity: '成都市' })
  expect(collectionProblem(collectionFields(fillStepForm(request, entries)), needsCourier)).toBe(problem)
})

test.each<[PaymentChoice, problem: string]>([
  [{}, '请选择付款方式！'],
  [{ way: 'ST_PREPAY' }, ''],
  [{ way: 'SELLER_PREPAY' }, '客户经理预存款余额不够了哦，请更换支付方式！'],
  [{ receipt: 'YS1' }, ''],
  // This receipt has paid for something else since.
  [{ receipt: 'YS2' }, '请选择付款方式！'],
])('85 yuan paid by %o: %s', (means, problem) => {
  const advOrderList = [{ id: 1, advOrderNo: 'YS1', payAmount: 300 }]
  // The store's deposit equals the 85 yuan due and is enough. The seller's is one yuan short.
  // Receipt `YS2` isn't in the list, so it counts as no choice at all.
  const request = { ...asked({}), stPreDeposit: 85, sellerPrepay: 84, advOrderList }
  expect(boardPaymentProblem(request, 85, means)).toBe(problem)
})

// A receipt with an `actNumber` is refused only if `isZKZY` is false.
test.each<[Partial<AdvanceReceipt>, isZKZY: boolean, problem: string]>([
  [{}, true, ''],
  [{ actNumber: 'HD1' }, true, ''],
  [{ actNumber: 'HD1' }, false, '请选择不含“专款专用”的预收款哦！'],
  [{ guobuAmount: 30 }, false, '请选择不含“国补”的预收款哦！'],
])('receipt %o, earmarked ones allowed: %s', (facts, isZKZY, problem) =>
  expect(boardReceiptProblem({ id: 1, advOrderNo: 'YS1', payAmount: 300, ...facts }, { isZKZY })).toBe(
    problem,
  ),
)

// The request starts at 260 yuan. Without the fee for the boards, 160 remains, and that is the
// amount in the payment at the end. The note loses its space on the way to the server, and the two
// flags travel as strings.
test('boards are passed without their price, and paid after a try that was given up', async () => {
  const { openAs, user, sent, request } = await start('AUDIT_WAIT')
  const list = openEmptyScreen('proofing', 'changed')

  const operations = await openAs('operations')
  await operations.screen.findByText('¥260')
  await operations.tap('收取样板费')
  await operations.screen.findByText('¥0')
  await user.type(operations.screen.getByPlaceholderText('输入备注'), '免 样板费')
  expect(await operations.tapAndReadToast('通过')).toBe('提交成功！')
  expect(sent('/app/fwProofing/audit')).toMatchObject([
    { status: 'PASS', processRemark: '免样板费', isPay: 'false', isUrgent: 'true' },
  ])

  const seller = await openAs('seller', 'artPaintDetail')
  expect(await seller.tapAndReadToast('付款')).toBe('请选择付款方式！')
  await seller.tap('支付宝')
  await seller.tap('付款')
  // Gives up the first payment in the other app's place. The page must then allow a second try
  // with the same choice.
  await user.click(await everywhere.findByText('取消'))
  expect(await readAlert()).toBe('支付失败')
  await seller.tap('付款')
  await user.click(await everywhere.findByText('支付成功'))
  await seller.screen.findByText('待确认')
  // `toMatchObject` also compares the length of a list, so the cancelled try must not have left a
  // payment.
  expect(request.payments).toMatchObject([{ payType: 'ALIPAY', amount: 160 }])
  await vi.waitFor(() => expect(list.heard).toHaveLength(3))
})

test('boards that were paid on another phone are not paid again', async () => {
  const { openAs, sent, request } = await start('UNPAID')
  const { screen, tap, tapAndReadToast } = await openAs('seller')
  await tap('支付宝')
  // Changes the record behind the open page, which still shows the request as unpaid. The page has
  // to notice this before it sends the payment, hence the empty list at the end.
  request.base.status = 'TO_BE_CONFIRMED'
  expect(await tapAndReadToast('付款')).toBe('打样单已变更，请核对后再操作！')
  await screen.findByText('待确认')
  expect(sent('/app/tonglianPay/fwProofing/pay')).toEqual([])
})

test('boards are made and sent', async () => {
  const { openAs, user, sent, world, request } = await start('TO_BE_CONFIRMED')
  const centre = await openAs('artcentre')
  await user.click(await centre.screen.findByPlaceholderText('选择打样人员'))
  await user.click(await (await inView('qdrCommonView')).findByText('秦师傅'))
  // The form keeps its entries if the server hasn't answered.
  world.answer('/app/fwProofing/confirmed', { status: 500 })
  await centre.tap('确认打样')
  expect(await readAlert()).toMatch('操作可能已经成功')
  // Waits until the page has loaded the request again after the failure. The second tap then
  // succeeds without choosing the worker anew, which shows that the entry was kept.
  await vi.waitFor(() => expect(sent('/app/fwProofing/detail')).toHaveLength(3))
  await centre.tap('确认打样')
  await centre.tap('打样完成')
  await centre.screen.findByText('待领取')
  expect(request.boards.map(({ constructorNames }) => constructorNames)).toEqual(['秦师傅'])

  const collector = await openAs('seller')
  await collector.tap('自费快递')
  world.answer('/app/fwProofing/detail', {})
  // The answer queued before this one lets one load through unchanged. This one holds back the
  // next load until `show` is called, which leaves time to type in between.
  const show = world.answer('/app/fwProofing/detail', { delay: Infinity })
  expect(await collector.tapAndReadToast('提交取样信息')).toBe('提交成功！')
  // The user types on before the new state is loaded. A colleague has changed another field.
  await user.type(collector.screen.getByPlaceholderText('输入领取人姓名'), '儿')
  // The reload must merge field by field: the name keeps the character just typed, while the
  // untouched phone number takes the colleague's value. The final record checks both.
  request.base.addresseePhone = '13800001001'
  show()
  await collector.screen.findByDisplayValue('13800001001')
  await collector.tapAndReadToast('提交取样信息')
  expect(await turnBack()).toBe(false)
  const handover = await openAs('artcentre')
  // The collector chose a courier at his own expense, so the handover is refused until the
  // courier's details are entered.
  expect(await handover.tapAndReadToast('确认领取')).toBe('请输入快递信息')
  await user.type(handover.screen.getByPlaceholderText('输入快递公司和单号'), '顺丰 SF1')
  await handover.tap('确认领取')
  await handover.screen.findByText('已完成')
  expect(request.base).toMatchObject({
    deliveryType: '自费快递',
    deliveryNumber: '顺丰SF1',
    addressee: '王女士儿',
    addresseePhone: '13800001001',
  })
})

test('the owner of a franchise store pays once for his seller, from the deposit of the store', async () => {
  const { openAs, user, sent, world, request } = await start('UNPAID', 119)
  const { screen, tap } = await openAs('franchise')
  await tap('更多付款方式')
  await tap('门店预存款')
  const path = '/app/fwProofing/handle/payPrepay'
  // The server fails without saying whether the money was taken. The page therefore warns the
  // user, loads the request again, and asks for confirmation before the next payment.
  world.answer(path, { status: 500 })
  await tap('付款')
  expect(await readAlert()).toMatch('没有收到支付结果')
  await vi.waitFor(() => expect(sent('/app/fwProofing/detail')).toHaveLength(3))
  // Keeps the second payment running, so that the double click and the back button fall into that
  // time.
  const end = world.answer(path, { delay: Infinity })
  await user.dblClick(await screen.findByText('付款'))
  await user.click(await everywhere.findByText('再次付款'))
  // The user can't leave the page while the payment runs.
  pressBack()
  end()
  await screen.findByText('待确认')
  // One request is the failed try and one the repeated payment. The double click added none.
  expect(sent(path)).toHaveLength(2)
  expect(sent(path)[1]).toMatchObject({ payType: 'ST_PREPAY', payAmount: '100' })
  expect(request.payments).toHaveLength(1)
})

test('money that the customer has paid in pays the boards, or another way does', async () => {
  const { openAs, sent, request } = await start('UNPAID')
  const { screen, tap } = await openAs('seller')
  await tap('预收款')
  await tap(/^YS2026/)
  await screen.findByText('(使用金额：3,565.5元)')
  // Choosing another way clears the receipt. Tapping the receipt again selects it at once, and the
  // payment then goes out as `ADVORDER` with its number, not as WeChat.
  await tap('微信')
  expect(screen.queryByRole('checkbox', { checked: true })).toBeNull()
  await tap(/^YS2026/)
  expect(screen.getByRole('checkbox', { checked: true }).textContent).toMatch('YS2026')
  await tap('付款')
  await screen.findByText('待确认')
  expect(sent('/app/fwProofing/handle/payPrepay')).toMatchObject([
    { payType: 'ADVORDER', advOrderNo: 'YS20265106', payAmount: '245' },
  ])
  expect(request.payments).toHaveLength(1)
})

test('a rejected request is handed back to the form that asks anew', async () => {
  const { openAs, proofingNo } = await start('AUDIT_NO_PASSED')
  // Stands in for the screen that opened the page, and records the `updateData` events that it
  // gets.
  const form = openEmptyScreen('proofing', 'updateData')
  const { tap } = await openAs('seller', 'proofing')
  await tap('再来一单')
  // The opener receives the old request under `againOrder`, the material from which its form can
  // start a new one.
  expect(await form.answered('proofingDetail')).toMatchObject([
    ['updateData', { againOrder: { baseInfo: { proofingNo } } }],
  ])
})
