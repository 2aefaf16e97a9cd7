import { expect, test, vi } from 'vitest'
import { findProofing, proofings, type ProofingStatus } from '../../../backend/proofing-records'
import { balanceOf } from '../../../backend/balances'
import { handsOn, isClosed } from '../../../test/art-order'
import { readAlert, startTestApp } from '../../../test/app'
import { openOpener } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { artRights } from '@/core/feeds'
import { closeView, findView } from '@/platform/views'
import type { SampleRequest } from '../request'
import { collectionOf, collectionProblem, dayOfCompletion, feesOf, formOf, type RequestForm } from './form'
import { paymentProblem, type Means } from './payment'

const view = 'page/proofing/proofingDetail'

async function start(status: ProofingStatus, creator = 100) {
  const app = await startTestApp()
  const request = proofings(app.world).find(one => one.base.status === status && one.creator.userId === creator)!
  const { proofingNo } = request.base

  async function openAs(account: string, opener?: string) {
    closeView('proofingDetail')
    await isClosed('proofingDetail')
    await signInAs(account)
    await artRights.load()
    const screen = await app.open({ view, extrasobj: { proofingNo } }, opener)
    await screen.findByText(proofingNo)
    return { screen, ...handsOn(screen, app.user) }
  }
  return { ...app, openAs, request, proofingNo }
}

test.each([
  [new Date(2026, 0, 30, 15, 59), '2026-02-02'],
  [new Date(2026, 0, 30, 16, 0), '2026-02-03'],
])('boards asked for at %s are ready on %s', (now, day) => expect(dayOfCompletion(now)).toBe(day))

const asked = (facts: Partial<SampleRequest['baseInfo']>): SampleRequest => ({
  baseInfo: { proofingNo: 'DY1', status: 'AUDIT_WAIT', totalGoodsPrice: 85, urgentPrice: 160, ...facts },
})

test.each<[facts: Partial<SampleRequest['baseInfo']>, entries: Partial<RequestForm>, due: number]>([
  [{ isPay: true }, {}, 85],
  // Before the audit an urgent request always costs both; the auditor can waive the boards alone.
  [{ isPay: false, isUrgent: true }, {}, 245],
  [{ isPay: true, isUrgent: true }, { isPay: false }, 160],
  [{ isPay: false, isUrgent: true, status: 'UNPAID' }, {}, 160],
])('%o with %o costs %s yuan', (facts, entries, due) => {
  const request = asked(facts)
  expect(feesOf(request.baseInfo, formOf(request, entries)).due).toBe(due)
})

test.each<[Partial<RequestForm>, needsCourier: boolean, problem: string]>([
  [{ addressee: ' ', addresseePhone: '138000040' }, false, '请输入领取人姓名'],
  [{ addresseePhone: '138 0000 40' }, false, '请输入有效的领取人电话'],
  [{}, true, ''],
  [{ deliveryType: '自费快递', deliveryAddress: '' }, true, '请输入收货地址'],
  [{ deliveryType: '自费快递' }, true, '请输入快递信息'],
  [{ deliveryType: '自费快递' }, false, ''],
])('collected with %o: %s %s', (entries, needsCourier, problem) => {
  const request = asked({ receiver: '王女士', receiverPhone: '13800004001', deliveryCity: '成都市' })
  expect(collectionProblem(collectionOf(formOf(request, entries)), needsCourier)).toBe(problem)
})

test.each<[Means, problem: string]>([
  [{}, '请选择付款方式！'],
  [{ way: 'ST_PREPAY' }, ''],
  [{ way: 'SELLER_PREPAY' }, '客户经理预存款余额不够了哦，请更换支付方式！'],
  [{ receipt: 'YS1' }, ''],
])('85 yuan paid by %o: %s', (means, problem) =>
  expect(paymentProblem({ ...asked({}), stPreDeposit: 85, sellerPrepay: 84 }, 85, means)).toBe(problem),
)

test('boards are passed, paid, made and sent, each by whose turn it is', async () => {
  const { openAs, user, sent, world, request } = await start('AUDIT_WAIT')
  const lists = openOpener('proofing', 'refreshList')

  const operations = await openAs('operations', 'proofing')
  await operations.screen.findByText('¥260')
  await operations.tap('收取样板费')
  await operations.screen.findAllByText('¥160')
  await user.type(operations.screen.getByLabelText('审核备注'), '免 样板费')
  expect(await operations.read('通过')).toBe('提交成功！')
  expect(sent('/app/fwProofing/audit')).toMatchObject([
    { status: 'PASS', processRemark: '免样板费', isPay: 'false', isUrgent: 'true' },
  ])

  const seller = await openAs('seller', 'artPaintDetail')
  expect(await seller.read('付款')).toBe('请选择付款方式！')
  await seller.tap('支付宝')
  await seller.tap('付款')
  await user.click(await seller.screen.findByText('取消'))
  expect(await readAlert()).toBe('支付失败')
  await seller.tap('付款')
  await seller.tap('支付成功')
  await seller.screen.findByText('待确认')
  expect(request.payments).toMatchObject([{ payType: 'ALIPAY', amount: 160 }])

  const centre = await openAs('artcentre')
  await centre.tap('打样人员')
  // What he has entered is still there when the answer was lost.
  world.answer('/app/fwProofing/confirmed', { status: 500 })
  await centre.tap('确认打样')
  expect(await readAlert()).toMatch('操作可能已经成功')
})
