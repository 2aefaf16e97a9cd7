/*
 * Checks the rules of the subsidy and of the receipts on bare drafts, and then takes one customer
 * through the whole checkout with them. `makeDraft` builds a draft from a user and a few changes.
 * Some of the tested functions write their result into that draft, so their tests call them first
 * and read the draft afterwards; others return a text or a list. The last test changes its mind
 * twice about taking part, because prices, coupons and uploaded pictures all depend on that
 * choice.
 */
import { expect, test, vi } from 'vitest'
import { inView, screen } from '../../test/app'
import { makeDraft, type DraftChanges } from '../../test/draft'
import { openOrder } from '../../test/order'
import { givePhotos } from '../../test/photos'
import type { User } from '@/core/user'
import type { AdvanceReceipt } from '@/payment/receipts'
import { toasts } from '@/platform/dialogs'
import { receiptChoiceProblem, toggleReceipt, updateChosenReceipt, usableReceipts } from './receipt-choice'
import { effectivePriceChanges, enableSubsidyChoiceIfPossible } from './subsidy'

const manager = { type: 0, number: 'ASC001', storeId: 297 } as const
/**
 * Differs from `manager` only in lacking a `type`, so a different result can come from nothing
 * else.
 */
const member = { ...manager, type: undefined }

const receipt = (id: number, fields: Partial<AdvanceReceipt> = {}) => ({
  id,
  advOrderNo: `YS${id}`,
  payAmount: 100,
  ...fields,
})
/**
 * Uses the amount as the id too, so the expected ids in the table below can be read as amounts.
 */
const receiptWithSubsidy = (guobuAmount: number) => receipt(guobuAmount, { guobuAmount })

// Each row gives the user, the value of the subsidised goods, the amounts on the receipts and
// those that suffice. For 8000, 15 % is 1200, so 1199.99 falls short. For 20,000 it would be 3000,
// but 1500 is the limit. For 3333.33 it is 499.9995, which 499.99 doesn't reach. An unknown value
// and a value of 0 both leave no receipt, not even one of 0.
test.each<[string, Partial<User>, number | undefined, number[], number[]]>([
  ['15 % of the goods', manager, 8000, [1199.99, 1200], [1200]],
  ['1500 yuan at most', manager, 20_000, [1499, 1500, 2000], [1500, 2000]],
  ['not rounded', manager, 3333.33, [499.99, 500], [500]],
  ['no receipt is large enough', manager, 10_000, [900], []],
  ['no amount is known', manager, undefined, [900], []],
  ['coupons pay for all such goods', manager, 0, [0, 900], []],
  ['another store', { ...manager, storeId: 301 }, 100, [900], []],
  ['a member orders by himself', member, 100, [900], []],
])('receipts that bring the subsidy: %s', (_, user, guobuGoodsAmount, receipts, enough) => {
  const totalGoodsInfo = [{ id: 1, isGuobu: true }]
  const draft = makeDraft(user, {
    order: { totalGoodsInfo, guobuGoodsAmount, advOrderList: receipts.map(receiptWithSubsidy) },
  })
  enableSubsidyChoiceIfPossible(draft)
  // '不参加' means that the choice is offered and not yet taken; an empty text means that there is no
  // choice.
  expect(draft.subsidy).toBe(enough.length ? '不参加' : '')
  expect(draft.subsidyReceipts.map(({ id }) => id)).toEqual(enough)
})

const joined = { subsidy: '参加', subsidyReceipts: [receiptWithSubsidy(900)] } as const

// The last column is a part of the expected message, and empty if the receipt may be chosen.
// Having joined turns the rule round: the receipt with the subsidy is refused before and required
// afterwards.
test.each<[string, DraftChanges, AdvanceReceipt, string]>([
  ['an ordinary one', {}, receipt(1), ''],
  ['one with a subsidy', {}, receiptWithSubsidy(900), '您未参加【国补】'],
  ['earmarked money', {}, receipt(1, { actNumber: 'ZK1' }), '请选择不含“专款专用”的预收款哦！'],
  ['for earmarked goods', { order: { isZKZY: true } }, receipt(1), '“专供商品订单”'],
  ['the one that brings the subsidy', joined, receiptWithSubsidy(900), ''],
  ['none that brings it', joined, receipt(1), '请勾选国补预收款充值金额！'],
  [
    'the same again',
    { ...joined, receipt: receiptWithSubsidy(900) },
    receiptWithSubsidy(900),
    '不用再选择预收款了',
  ],
  [
    'another besides it',
    { ...joined, receipt: receiptWithSubsidy(900) },
    receipt(1),
    '不能再选择其他预收款了',
  ],
] as [string, DraftChanges, AdvanceReceipt, string][])(
  'choosing a receipt: %s',
  (_, settled, chosen, problem) => {
    const text = receiptChoiceProblem(chosen, makeDraft(manager, settled))
    expect(text).toContain(problem)
    // Every text contains the empty one, so the line above passes for any message. This one makes
    // sure that an allowed receipt brings none.
    expect(text === '').toBe(problem === '')
  },
)

test('only the receipt that was chosen pays, whatever else the server says of them', () => {
  const advOrderList = [1, 2].map(number => ({ advOrderNo: `YS${number}`, payAmount: 12_000 }))
  const draft = makeDraft(manager, { order: { advOrderList } })
  updateChosenReceipt(draft)
  // Both receipts would cover a large amount, but none is taken without the user's choice.
  expect(draft.receipt).toBeUndefined()
  // The promise isn't awaited, so the choice must already stand in the draft when the call
  // returns.
  void toggleReceipt(draft, draft.order.advOrderList![1]!)
  updateChosenReceipt(draft)
  expect(draft.receipt?.advOrderNo).toBe('YS2')
})

test('a decoration company’s order is paid only from its own receipts', () => {
  // The receipts carry the customer as a number and the draft carries '102' as text; the
  // comparison has to match them all the same.
  const advOrderList = [receipt(1, { customerId: 102 }), receipt(2, { customerId: 600 })]
  const ids = (customerType: string) =>
    usableReceipts(
      makeDraft(manager, { extras: { customerType, customerId: '102' }, order: { advOrderList } }),
    ).map(({ id }) => id)
  expect([ids('COMPANY'), ids('MEMBER')]).toEqual([[1], [1, 2]])
})

// For the member, goods 1 go from 95 to their retail price of 90, goods 2 keep 50 because they
// aren't subsidised, and goods 3 get 70 without having had a price of their own. Goods 4 are a
// coupon line and get nothing. For 'RETAIL' the subsidised goods need no change at all, so even
// the 95 disappears.
test.each([
  [
    'MEMBER',
    [
      { id: 2, purchasePrice: '50' },
      { id: 1, purchasePrice: 90 },
      { id: 3, purchasePrice: 70 },
    ],
  ],
  ['RETAIL', [{ id: 2, purchasePrice: '50' }]],
])('with the subsidy its goods cost a %s customer their retail price', (customerType, prices) => {
  const goodsLineType = 'GOODS'
  const draft = makeDraft(manager, {
    ...joined,
    prices: [
      { id: 1, isGuobu: true, purchasePrice: '95' },
      { id: 2, purchasePrice: '50' },
    ],
    firstOrder: {
      customerType,
      totalGoodsInfo: [
        { id: 1, isGuobu: true, retailPrice: 90, goodsLineType },
        { id: 2, retailPrice: 40, goodsLineType },
        { id: 3, isGuobu: true, retailPrice: 70, goodsLineType },
        { id: 4, isGuobu: true, retailPrice: 70, goodsLineType: 'PRODUCT_COUPON' },
      ],
    },
  })
  expect(effectivePriceChanges(draft)).toEqual(prices)
})

const entry = '/app/order/enter'
const create = '/app/order/create'
const upload = '/app/goods/uploadImg'

test('a customer takes part in the subsidy, and leaves it again', async () => {
  const { order, user, sent, world } = await openOrder({
    as: 'subsidy',
    extras: { customerId: 4001, customerType: 'MEMBER' },
  })
  const tap = async (text: string | RegExp) => user.click(await order.findByText(text))
  await tap('请选择收货地址')
  await user.click(await (await inView('address')).findByText(/东大街30号/))
  await tap('优惠券')
  // Chooses a coupon first, so that joining the subsidy has one to give up.
  await tap('满500元减50元')
  await order.findByText('已选1张，抵扣¥50.00')

  await tap('参加')
  await order.findByText('参加国补不支持叠加优惠券')
  expect(sent(entry).at(-1)).toMatchObject({ isGuobu: true, goodsList: [{ id: 1001, purchasePrice: 254.6 }] })
  await order.findByText('(使用金额：6,000元)')
  // Joining loads the order anew with other prices, and the chosen address must survive that.
  order.getByText(/东大街30号/)

  const submit = () => user.click(order.getByRole('button', { name: '提交订单' }))
  await submit()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('会员参加了国补政策，请上传付款凭证！'))
  await user.click(order.getByRole('button', { name: '添加图片' }))
  await user.click(await screen.findByText('相册选择'))
  await givePhotos('1.jpg', '2.jpg')
  await vi.waitFor(() => expect(order.getAllByRole('button', { name: '删除图片' })).toHaveLength(2))

  // One picture fails, so no order is sent. The next try doesn't upload the other picture again.
  world.answer(upload, {})
  world.answer(upload, { status: 500 })
  await submit()
  await vi.waitFor(() => expect(sent(upload)).toHaveLength(2))
  await vi.waitFor(() => expect(toasts[0]?.text).toMatch('上传图片较大'))
  expect(sent(create)).toEqual([])

  await tap('不参加')
  await order.findByText('1张可用')
  expect(order.queryByText(/使用金额/)).toBeNull()
  // After leaving, the goods are sent without the special price of 254.6, and the coupon is on
  // offer again but not chosen.
  expect(sent(entry).at(-1)).toMatchObject({ isGuobu: false, goodsList: [{ id: 1001, qty: 2 }] })
  await tap('参加')
  await order.findByText('(使用金额：6,000元)')
  await submit()
  await vi.waitFor(() => expect(sent(create)).toHaveLength(1))
  // Two uploads belong to the first try and one to the picture that failed. A fourth would mean
  // that leaving and joining again had lost the finished one.
  expect(sent(upload)).toHaveLength(3)
  expect(sent(create)[0]).toMatchObject({
    decoration: '国补',
    voucherPicture: expect.stringMatching(/^http[^,]+,http[^,]+$/),
  })
})
