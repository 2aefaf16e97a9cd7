/*
 * Drives the points screens as a user would, against a simulated server, and checks the texts on
 * screen as well as the requests that went out. The tests cover whose points are asked for, levels
 * and their packages, exchange records, the proof of identity and the amounts of benefits. Each
 * test gets a new app from beforeEach; those with screens sign in first and open a view
 * afterwards.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, scrollToEnd, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { pointsAccounts } from '../../../backend/loyalty/points'
import { isShown } from '@/core/app/hidden'
import { choices, toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { benefitAmountText } from './benefits'
// Loaded in advance: the first import takes longer than a test waits.
import './integralCustomerAuth.vue'
import './integralInfo.vue'
import './integralLevel.vue'
import './integralLevelBenefit.vue'

const info = 'page/personal/integralInfo'
const level = 'page/personal/integralLevel'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
})

/**
 * With fromView, the screen shows this customer's points instead of the user's own.
 */
const ofCustomer = { fromView: 'customerHome', cusId: 4001, cusName: '王女士' }

// Each row holds the signed-in account, the extras of the screen and the request expected from
// them. The foreman has no extras, so he asks for his own points, under cusId 30001 although his
// userId is 102. A cusType of 6 goes out as HY, while 21 sends no type. The head asks with the
// empId 100 from sellerInfo as userId, but with identityType 4, not the seller's 0.
test.each<[string, object, object]>([
  ['foreman', {}, { userId: '102', identityType: '2', cusId: '30001', type: 'XZ' }],
  ['seller', { ...ofCustomer, cusType: 6 }, { userId: '100', identityType: '0', cusId: '4001', type: 'HY' }],
  [
    'seller',
    { ...ofCustomer, cusId: 30002, cusType: 21 },
    { userId: '100', identityType: '0', cusId: '30002' },
  ],
  [
    'head',
    { ...ofCustomer, cusType: 'HY', sellerInfo: { empId: 100 } },
    { userId: '100', identityType: '4', cusId: '4001' },
  ],
])('%s asks for the points of %j', async (account, extrasobj, fields) => {
  await signInAs(account)
  await app.open({ view: info, extrasobj })
  // Comparing the whole list also proves that the stores are asked for just once.
  await vi.waitFor(() => expect(app.sent('/app/integral/exchange/integral/store')).toEqual([fields]))
})

test('staff see the points of a customer: what is frozen, and nothing to exchange', async () => {
  await signInAs('seller')
  const customer = { ...ofCustomer, cusType: 'HY' }
  const points = await app.open({ view: info, extrasobj: customer })
  await points.findByText('王女士的积分')
  await points.findByText(/（已冻结）/)
  await points.findByText('订单消费')
  // This matches the full text of an element, so it finds the mark of a log line and not the one
  // in brackets above. It fails if two lines bear the mark.
  points.getByText('已冻结')
  expect(points.queryByRole('button', { name: '积分兑换' })).toBeNull()

  // The first screen is still open, so the second one of the same view gets an id of its own.
  const nobody = { ...customer, cusId: 4003, cusName: '张设计' }
  await (await app.open({ view: info, id: 'other', extrasobj: nobody })).findByText('张设计还没有积分哦！')
})

test('a member follows his level, with the packages that came with it', async () => {
  await signInAs('member')
  const levels = await app.open({ view: level })
  await levels.findByText('有效期：2025-02-01 ~ 2026-01-31')
  await app.user.click(levels.getByText('升级礼包'))
  // The package takes the text colour of the diamond level in levels.ts.
  expect((await levels.findByText('钻石礼包')).style.cssText).toContain('#00ccff')
  await app.user.click(levels.getAllByText('10元运费抵扣券')[0]!)
  expect(toasts[0]?.text).toBe('这个商品没有详情哦！')
  await app.user.click(levels.getAllByText(/五合一/)[0]!)
  expect(findView('goodsDetails')?.extras).toMatchObject({ isCustomerHome: 'isCustomerHome' })
})

test('exchange records come in pages, and can be folded', async () => {
  await signInAs('member')
  const points = await app.open({ view: info })
  await app.user.click(await points.findByText('兑换记录'))
  // Only the first page of ten records may be there before the user scrolls.
  await vi.waitFor(() =>
    expect(points.getAllByText('积分', { exact: false, selector: '.van-cell__value' })).toHaveLength(10),
  )
  scrollToEnd()
  await points.findByText('没有更多了')
  const goods = () => points.queryAllByText('50元商品现金抵扣券').length
  // Counted after the last page has come, as a page that arrived later would change the number.
  const before = goods()
  // Folds the second of the open records, which must hide exactly one of these coupons.
  await app.user.click(points.getAllByRole('button', { expanded: true })[1]!)
  expect(goods()).toBe(before - 1)
})

const proofPath = '/app/customer/add/realAuthentication'

type Proof = Awaited<ReturnType<typeof inView>>
const submit = async (proof: Proof) => app.user.click(await proof.findByRole('button', { name: '提交认证' }))

/**
 * Adds one photo to the form: the first source in the menu is chosen, then the file is handed
 * over. Waiting for the picture makes sure that the next submission already includes it.
 */
async function givePhoto(proof: Proof, place: string) {
  await app.user.click(await proof.findByRole('button', { name: place }))
  await vi.waitFor(() => expect(choices[0]?.title).toBe('请选择图片来源'))
  choices[0]!.answer(0)
  await givePhotos('id.jpg')
  await proof.findByAltText(place)
}

test('a member proves who he is at the second attempt; his card and the centre show it', async () => {
  await signInAs('member')
  // The centre stays open during the whole test, to show that it learns of the proof without being
  // opened again.
  const centre = await app.open({ view: 'center' })
  await centre.findByText(/未认证/)
  const points = await app.open({ view: info })
  await app.user.click(await points.findByText(/去实名认证/))
  const proof = await inView('integralCustomerAuth')
  // The rows stand in the order in which the form checks its photos. Each round submits with one
  // photo more than the round before, and so meets the next complaint.
  for (const [place, missing] of [
    ['手持身份证照片', '请上传手持身份证的照片哦！'],
    ['身份证正面', '请上传身份证正面哦！'],
    ['身份证反面', '请上传身份证的反面哦！'],
  ] as const) {
    await submit(proof)
    expect(toasts[0]?.text).toBe(missing)
    await givePhoto(proof, place)
  }
  // The failure holds for one request only, so the same photos get through at the second attempt.
  app.world.answer(proofPath, { status: 500 })
  await submit(proof)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('上传图片较大，请修改图片再试！！'))
  await submit(proof)
  await points.findByText('已认证')
  // Index 1 is the second attempt; the failed one is at index 0.
  expect(app.sent(proofPath)[1]).toEqual({ identityType: '6', cusId: '600' })
  expect(findView('integralCustomerAuth')).toBeUndefined()
  await centre.findByText('已认证')
})

test.each([
  ['head', { ...ofCustomer, cusId: 600, cusType: 'HY' }, { identityType: '6', cusId: '600' }],
  ['foreman', {}, { identityType: '2', cusId: '30001' }],
])('the photos that %s sends prove the holder of the points', async (account, extrasobj, holder) => {
  // The link to the proof appears only for levels that need one, so the accounts are raised before
  // the screen loads them.
  for (const one of pointsAccounts(app.world)) one.level = 'DIAMOND'
  await signInAs(account)
  const points = await app.open({ view: info, extrasobj })
  await app.user.click(await points.findByText(/去实名认证/))
  const proof = await inView('integralCustomerAuth')
  for (const place of ['手持身份证照片', '身份证正面', '身份证反面']) await givePhoto(proof, place)
  await submit(proof)
  await points.findByText('已认证')
  // The head sends the customer's identity, 6 and 600, just as the member himself does above.
  expect(app.sent(proofPath)).toEqual([holder])
})

test('switched on: what a level brings', async () => {
  // Set before the screen opens, because the button for the benefits depends on it.
  isShown.levelBenefits = true
  await signInAs('member')
  const levels = await app.open({ view: level })
  await app.user.click(await levels.findByRole('button', { name: '会员权益' }))
  const benefits = await inView('integralLevelBenefit')
  await benefits.findByText('我的【钻石】权益')
  await app.user.click(await benefits.findByRole('button', { name: /生日礼品/ }))
  benefits.getByText('暂无相关说明')
})

// The value is multiplied by the quantity, 50 × 3 = 150, and is in yuan if no unit is given.
// Without a value, the quantity itself is shown with its unit.
test.each([
  [{ denomination: '50', exchangeGoodsQty: 3 }, '150元'],
  [{ denomination: 20, unit: '元' }, '20元'],
  [{ exchangeGoodsQty: 2, unit: '张' }, '2张'],
])('a benefit of %j is worth %s', (benefit, amount) =>
  expect(benefitAmountText({ id: 1, ...benefit })).toBe(amount),
)
