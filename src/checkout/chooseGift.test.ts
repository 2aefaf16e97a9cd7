/*
 * Opens the chooser of gifts against a test server and checks what it hands to the order screen. A
 * test fills the store with order lines and a customer, opens the view, acts as the user would,
 * and then reads the lists in the store and the extras of the order view. The store and the views
 * belong to the whole app, so the app is started before anything is put there. Special answers of
 * the server have to be set up before the view opens, because the view asks for the gifts by
 * itself.
 */
import { fireEvent, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { promotions } from '../../backend/goods/promotions'
import { inView, screen, startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { setNow } from '../../test/clock'
import { comeBackAt } from '../../test/phone'
import { signInAs } from '../../test/sign-in'
import { turnBack } from '../../test/turn-back'
import type { StoredOrderLine } from '@/buying/hand-off'
import { serveForOneOrder, type ServedCustomer } from '@/core/user/staff'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'

const line = (id: number, qty: string) => ({ id, qty, couponId: '', goodsLineType: 'GOODS' }) as const
/**
 * Gypsum and wire together bring order discounts, while gypsum alone leaves nothing to choose.
 */
const [paint, gypsum, wire] = [line(1001, '9'), line(2001, '60'), line(4001, '20')]
/**
 * The quantity decides as well as the goods: 9 of article 1001 bring gifts, and 1 of it brings
 * none.
 */
const lineWithoutGifts = line(1001, '1')

/**
 * His id differs from the 4001 in the default extras, so a test can tell whether the order got its
 * customer from the extras or from the store.
 */
const served: ServedCustomer = {
  cusId: 4003,
  cusName: '张设计',
  cusPhone: '',
  identityType: '6',
  customerType: 'MEMBER',
}

interface Case {
  account?: string
  /**
   * Replaces the default extras as a whole, so an empty object opens the chooser without a
   * customer id in its extras.
   */
  extras?: object
  /** Staff serve the customer for this order only. */
  chosenHere?: boolean
  /**
   * Runs after the sign-in and before the view opens, so an answer that is set here meets the
   * first request for gifts.
   */
  prepare?: (world: Awaited<ReturnType<typeof startTestApp>>['world']) => void
}

async function openChooser(
  lines: StoredOrderLine[],
  { account = 'seller', extras, chosenHere, prepare }: Case = {},
) {
  const app = await startTestApp()
  await signInAs(account)
  prepare?.(app.world)
  store.set('materialList', lines)
  // Puts the screen for choosing a customer beneath the chooser, so that a test can check whether
  // the end of the checkout closes both.
  if (chosenHere) {
    openEmptyScreen('chooseCustom')
    serveForOneOrder(served)
  } else store.set('customerInfo', served)
  const chooser = await app.open({
    view: 'page/order/chooseGift',
    extrasobj: extras ?? { cusId: 4001, customerType: 'MEMBER' },
  })
  const tap = async (text: string | RegExp) => app.user.click(await chooser.findByText(text))
  return { ...app, chooser, tap }
}

/**
 * Gives undefined until the order view is open, so a test has to poll it when the chooser goes on
 * by itself.
 */
const orderExtras = () => findView('order')?.extras
const closed = (id: string) => vi.waitFor(() => expect(findView(id)).toBeUndefined())

test('gifts can be taken up to the promotion’s maximum, and go with the order', async () => {
  const { chooser, user, tap } = await openChooser([paint], {
    prepare(world) {
      // Puts a copy of the promotion without gifts in front. It must leave no trace: the list of
      // gifts below has an entry for promotion 1 and none for 9.
      const [promotion] = promotions(world)
      promotions(world).unshift({ ...promotion!, promotionId: 9, gifts: [] })
    },
  })
  await chooser.findByText(/最多3件/)
  const row = (name: string) => within(chooser.getByText(name).closest<HTMLElement>('.van-cell')!)
  const plus = (name: string) =>
    user.click(chooser.getByText(name).closest('.van-cell')!.querySelector('.van-stepper__plus')!)
  await plus('Ostrel 美纹纸')
  await plus('Telmar 滚筒刷9寸')
  // One of both gifts is taken already. The typed digits ask for more than the maximum of 3, but
  // the check waits for Enter, so no message may appear while the user is still typing. The field
  // then falls to what the other gift leaves: 3 - 1 = 2.
  await user.type(row('Ostrel 美纹纸').getByRole('spinbutton'), '0')
  await user.keyboard('3')
  expect(questions).toEqual([])
  await user.keyboard('{Enter}')
  await vi.waitFor(() => expect(questions[0]?.text).toBe('当前促销活动已超过最大可选商品！！！'))
  expect(row('Ostrel 美纹纸').getByRole('spinbutton')).toHaveProperty('value', '2')
  await user.click(await screen.findByText('知道了'))

  await tap('下一步')
  // The quantities 1 and 2 add up to the 3 in enjoyTimes. The same gifts follow the bought goods
  // in the order's list, marked as PRESENT.
  const gifts = store.list('giftList')
  expect(gifts).toMatchObject([
    {
      promotionId: 1,
      discount: '',
      enjoyTimes: 3,
      promotionType: '送商品',
      presentInfo: [{ qty: '1' }, { qty: '2' }],
    },
  ])
  expect(store.list('orderGoodsList')).toEqual([
    paint,
    ...gifts![0]!.presentInfo.map(gift => ({ ...gift, goodsLineType: 'PRESENT' })),
  ])
  expect(orderExtras()).toMatchObject({ customerId: 4001, customerType: 'MEMBER', isUseProMoney: '' })
  goBack()
  expect(await turnBack()).toBe(true)
})

test('whoever orders for a customer reads his name up to the choice of the address', async () => {
  const { chooser, tap, user } = await openChooser([paint], {
    extras: { cusId: served.cusId },
    prepare: () => store.set('goodlists', [{ id: 1001, qty: 9 }]),
  })
  const name = '正在为【张设计】下单'
  await chooser.findByText(name)
  await tap('下一步')
  // No gift was taken, so the chooser asks before it goes on, and this confirms it.
  await user.click(await screen.findByText('确定'))
  const order = await inView('order')
  await order.findByText(name)
  await user.click(await order.findByText('请选择收货地址'))
  await (await inView('address')).findByText(name)
})

test('after a night the gifts are those of the day, and what was taken of them stays', async () => {
  setNow('2027-03-10 10:00')
  const { chooser, user, tap, world } = await openChooser([paint])
  await chooser.findByText(/最多3件/)
  for (const name of ['Ostrel 美纹纸', 'Telmar 滚筒刷9寸'])
    await user.click(chooser.getByText(name).closest('.van-cell')!.querySelector('.van-stepper__plus')!)
  // Takes the first of the two chosen gifts out of the promotion while the phone is away. On the
  // next day the chooser loads the gifts again and drops the one that is gone, so the count falls
  // from 2 to 1, and enjoyTimes with it.
  promotions(world)[0]!.gifts!.shift()
  comeBackAt('2027-03-11 08:00')
  await chooser.findByText('已选赠品：1')
  await tap('下一步')
  expect(store.list('giftList')).toMatchObject([{ promotionId: 1, enjoyTimes: 1 }])
})

test('an empty text for the maximum of a promotion is none', async () => {
  const { chooser, user } = await openChooser([paint], {
    prepare(world) {
      // Makes the server send an empty text for the maximum. Read as 0, it would allow no gift,
      // and the usual maximum would stop at 3, so the fourth click shows that there is no limit.
      const field = 'content.promotionsGiftList.maxQty'
      world.rough = [{ path: '/app/gift/list', field, as: 'empty' }]
    },
  })
  const name = await chooser.findByText('Ostrel 美纹纸')
  const plus = name.closest('.van-cell')!.querySelector('.van-stepper__plus')!
  for (let taken = 0; taken < 4; taken++) await user.click(plus)
  await chooser.findByText('已选赠品：4')
})

test.each(['seller', 'head'])(
  'a pre-deposit promotion pays the order of a %s in place of gifts',
  async account => {
    const { chooser, tap } = await openChooser([paint], {
      account,
      extras: { cusId: 4003, customerType: 'MEMBER' },
    })
    await chooser.findByText(/11,500.00/)
    await tap('下一步')
    // The question names the pre-deposit promotion because there is one to choose. Without one it
    // speaks of gifts alone. The answer "no" keeps the chooser open.
    expect(questions[0]?.text).toBe('您还没有选赠品或选择预存款促销，确认下一步？')
    questions[0]!.answer('no')
    const plus = chooser.getByText('Ostrel 美纹纸').closest('.van-cell')!.querySelector('.van-stepper__plus')!
    fireEvent.click(plus)
    await chooser.findByText('已选赠品：1')
    // Gifts and the pre-deposit promotion exclude each other: choosing the promotion sets the
    // count of gifts back to 0. The order then carries the promotion, an empty list of gifts and
    // isUseProMoney "1".
    await tap(/11,500.00/)
    await chooser.findByText('已选赠品：0')
    await tap('下一步')
    expect(store.list('cusPreDepositPromotionList')).toMatchObject([
      { promotionId: 12, totalBalance: '11,500.00' },
    ])
    expect(store.list('giftList')).toEqual([])
    expect(orderExtras()).toMatchObject({ isUseProMoney: '1' })
  },
)

test('a single pre-deposit promotion is chosen from the start, unless there are gifts', async () => {
  const extras = { cusId: 4004 }
  const alone = await openChooser([lineWithoutGifts], { extras })
  await alone.chooser.findByRole('checkbox', { checked: true })
  // The screen checked the box here and the user did nothing, and turnBack gives false. After
  // gifts were taken it gives true.
  expect(await turnBack()).toBe(false)
  const beside = await openChooser([paint], { extras })
  await beside.chooser.findByRole('checkbox', { checked: false })
})

test('several order discounts are used unless the buyer declines', async () => {
  const { chooser, tap } = await openChooser([gypsum, wire])
  await chooser.findByRole('checkbox', { checked: true })
  // The box is checked from the start, so this first tap declines the discounts, and the chooser
  // asks before going on without them. The second tap takes them back, and the order opens without
  // a question. Order discounts leave isUseProMoney empty, unlike a pre-deposit promotion.
  await tap('使用以上优惠')
  await tap('下一步')
  expect(questions[0]?.text).toBe('您还没有选赠品，确认下一步？')
  questions[0]!.answer('no')
  await tap('使用以上优惠')
  await tap('下一步')
  expect(orderExtras()).toMatchObject({ isUseProMoney: '' })
})

test('with nothing to choose the order goes on by itself', async () => {
  for (const lines of [[lineWithoutGifts], [gypsum]]) {
    await openChooser(lines)
    // Nobody taps anything here: the order opens, gets the lines unchanged with an empty list of
    // gifts, and the chooser closes behind it.
    await vi.waitFor(() => expect(orderExtras()).toMatchObject({ sysDeliveryType: 'HOUSE_DELIVERY' }))
    expect([store.list('orderGoodsList'), store.list('giftList')]).toEqual([lines, []])
    await closed('chooseGift')
  }
})

test.each([
  ['seller', '1'],
  ['head', ''],
])(
  'with a balance and no choice, the order of a %s is paid from it: "%s"',
  async (account, isUseProMoney) => {
    // The server sends the flag as a text, and the answer has no promotions at all. Both must be
    // understood, and the flag counts for the seller but not for the head.
    const body = { code: 0, content: { useUnCashBalance: 'true' } }
    await openChooser([lineWithoutGifts], {
      account,
      prepare: world => world.answer('/app/gift/list', { body }),
    })
    await vi.waitFor(() => expect(orderExtras()).toMatchObject({ isUseProMoney }))
  },
)

test.each([
  ['member', {}, { userId: '600', identityType: '6', type: 'MEMBER', cusId: '' }],
  [
    'seller',
    { cusId: 102, customerType: 'COMPANY' },
    { userId: '100', identityType: '0', type: 'COMPANY', cusId: '102', empId: '102' },
  ],
  ['seller', { cusId: 600 }, { userId: '100', identityType: '0', type: '', cusId: '600' }],
  [
    'head',
    { cusId: 102, customerType: 'COMPANY', buyType: 'COUPON' },
    { userId: '104', identityType: '4', cusId: '102', orderType: 'COUPON' },
  ],
])('the promotions for a %s with %o', async (account, extras, fields) => {
  const { sent } = await openChooser([paint], { account, extras })
  await vi.waitFor(() => expect(sent('/app/gift/list')).toHaveLength(1))
  const goodsArray = JSON.stringify([paint])
  // The comparison is exact, so a field too many fails as well. Ids go out as texts, such as 102
  // as "102". The company customer of a seller is also sent as empId, and a buyType of COUPON in
  // the extras becomes the orderType.
  expect(sent('/app/gift/list')[0]).toEqual({ orderType: '', goodsArray, ...fields })
})

test.each([
  [{ code: -1, message: '促销活动已结束', content: null }, '促销活动已结束', undefined],
  [{ code: 0, content: null }, '获取赠品异常，请重试！', undefined],
  [
    { code: 10500, message: '门店已停业', content: { supportHotlineResponses: [{ name: '客服' }] } },
    '门店已停业',
    { hotlineList: [{ name: '客服' }] },
  ],
])('a refusal ends the checkout: %o', async (body, text, hotlines) => {
  // The customer was chosen for this order alone, so a refusal has to forget him and close the
  // screen where he was chosen. Hotlines in the answer are handed to the view that opens next.
  const { user } = await openChooser([paint], {
    chosenHere: true,
    prepare: world => world.answer('/app/gift/list', { body }),
  })
  await screen.findByText(text)
  await user.click(screen.getByText('知道了'))
  await closed('chooseGift')
  expect(findView('chooseCustom')).toBeUndefined()
  expect(findView('identify')?.extras).toEqual(hotlines)
  expect(store.record('customerInfo')).toBeUndefined()
})

// This answer has the code -1 too, yet it must not end the checkout: the order opens with the
// goods as they were, and the customer is kept. The way of delivery in the answer is not passed
// on.
test('goods short of stock go on without gifts', async () => {
  const body = { code: -1, message: '商品库存不足', content: { sysDeliveryType: 'SELF_TAKE' } }
  await openChooser([paint], { chosenHere: true, prepare: world => world.answer('/app/gift/list', { body }) })
  await vi.waitFor(() => expect(orderExtras()).toBeTruthy())
  expect(orderExtras()).toMatchObject({ sysDeliveryType: undefined })
  expect(store.list('orderGoodsList')).toEqual([paint])
  expect(store.record('customerInfo')).toMatchObject(served)
})

test.each([
  ['without an answer', { status: 500 }],
  ['when the gifts can’t be read', { body: { code: 0, content: { promotionsGiftList: '3' } } }],
])('%s the user can ask again', async (_, answer) => {
  const { tap, chooser } = await openChooser([paint], {
    // The prepared answer serves one request, so the second attempt reaches the usual gifts.
    prepare: world => world.answer('/app/gift/list', answer),
  })
  await tap('重试')
  await chooser.findByText('Ostrel 美纹纸')
})

test.each([
  [true, undefined],
  [false, served],
])('turning back forgets a customer chosen for this order alone: %s', async (chosenHere, left) => {
  // A customer who was in service before the order must survive the way back. Only the one who was
  // chosen for this order is removed.
  const { chooser } = await openChooser([paint], { chosenHere })
  await chooser.findByText('Ostrel 美纹纸')
  goBack()
  expect([findView('chooseGift'), store.record('customerInfo')]).toEqual([undefined, left])
})
