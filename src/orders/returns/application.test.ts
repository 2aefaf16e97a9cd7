/*
 * Tests returning goods, mostly through the form and for some rules by calling the functions
 * directly. applyAs starts the app, signs in, picks a finished order from the backend's records
 * and opens its form. The form tests then compare three things: what the screen says, which
 * requests were sent, and which returns the backend holds. The last tests need no app; they check
 * the offered ways of return, the search, and the wording of amounts in tables of cases.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, findView } from '@/platform/views'
import { balanceOf } from '../../../backend/wallet/balances'
import { orderRecord } from '../../../backend/orders/records'
import { ordersOf } from '../../../backend/orders/orders'
import type { Order } from '../../../backend/orders/order'
import { findUser } from '../../../backend/company/people'
import { returnableUnits, returnsOf } from '../../../backend/orders/returns'
import type { World } from '../../../backend/world'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { decide, signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { returnFormScreen } from '../actions/requests'
import type { ReturnRequest } from './application'
import { offeredReturnWays } from './delivery'
import { contractGoodsAmount, expectedReturnTotal } from './money'
import { searchReturnableGoods } from './returnable'

const create = '/app/returnOrder/create'

/** Opens the form for returning goods of one of the account's orders. */
async function applyAs(account: string, wanted: (order: Order) => unknown, prepare?: (world: World) => void) {
  const app = await startTestApp()
  // Runs before the form opens, so that a prepared answer already applies to the requests the form
  // makes while opening.
  prepare?.(app.world)
  // An account without a type counts as 6, the role called member further down.
  const { userId, type = 6 } = await signInAs(account)
  const who = { userId, identityType: Number(type) }
  // Takes the first finished order that fits. Without one, order is undefined and opening the form
  // fails.
  const order = ordersOf(app.world, who).find(one => one.status === 'FINISHED' && wanted(one))!
  const open = async (returnNo?: string) => {
    // The record is built anew on each call, so a repeated opening starts from the order as it is
    // by then.
    const record = orderRecord(app.world, order, findUser(app.world, who)!)
    const form = await app.open(returnFormScreen(record, returnNo))
    // Waits until the form is there, since the helpers below look up their elements without
    // waiting.
    await form.findByText('退货方式')
    /** Returns the stepper of the goods, or of the group, with this name. */
    const stepper = (name: string) =>
      form.getByText(name).closest('article, header')!.querySelector<HTMLElement>('.van-stepper')!
    const plus = (name: string) => stepper(name).querySelector('.van-stepper__plus')!
    return {
      form,
      plus,
      quantity: (name: string) => stepper(name).querySelector('input')!.value,
      add: (name: string) => app.user.click(plus(name)),
      submit: () => app.user.click(form.getByRole('button', { name: '提交' })),
    }
  }
  return {
    ...app,
    ...(await open()),
    order,
    repeat: open,
    requests: () => app.sent(create) as unknown as ReturnRequest[],
    returns: () => returnsOf(app.world, [order]),
    lineOf: (name: string) => order.lines.find(({ goodsName }) => goodsName === name)!.lineId,
  }
}

const paint = 'Harlund 净味五合一内墙漆'
const single = 'Westvale 抗污耐擦洗内墙漆'

test('a member returns a promotion group and single goods from another address, and repeats that', async () => {
  const app = await applyAs('member', ({ groups }) => groups)
  const { form, user, add, submit, requests, returns, lineOf } = app
  await submit()
  expect(await readAlert()).toBe('请选择商品')
  await add('净味漆买三送一')
  // Goods inside a promotion group have no stepper of their own. Their quantity follows from the
  // number of groups, and a click on it only tells where to choose.
  await user.click(form.getByText('×3'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('请在上面统一选择数量!'))

  await user.click(form.getByRole('button', { name: '搜索' }))
  // The space within the search text must not matter: it still finds the goods whose name has both
  // characters side by side.
  await user.type(form.getByRole('searchbox'), '抗 污{Enter}')
  expect(form.queryByText(paint)).toBeNull()
  await add(single)
  await user.click(form.getByText('李业主'))
  await user.click(await screen.findByText('李建国'))
  await form.findByText('四川省成都市锦江区东大街12号附3号')

  // Keeps the first request open while the button is clicked again.
  const answer = app.world.answer(create, { delay: Infinity })
  const button = form.getByRole('button', { name: '提交' })
  // Two direct clicks follow each other without a pause, so the form cannot redraw the button in
  // between. A button that is merely disabled on the next redraw would let the second one through.
  button.click()
  button.click()
  answer()
  expect(await readAlert()).toBe('申请退货成功')
  const [request] = requests()
  expect(requests()).toHaveLength(1)
  // Arrays have to match in length too, so these are all the goods. One group counts as 3 units of
  // paint and is also reported as group 1 of its promotion. The store still comes from the order,
  // while the person and the address come from the picked entry.
  expect(request).toMatchObject({
    returnGoodsInfo: [
      { id: lineOf(paint), qty: '3', goodsLineType: 'GOODS' },
      { id: lineOf(single), qty: '1', goodsLineType: 'GOODS' },
    ],
    actInfos: [{ promotionId: 1, groupNumber: '1' }],
    returnDeliveryInfo: {
      returnStoreName: '高新旗舰店',
      rejecter: '李建国',
      deliveryCounty: '锦江区',
      returnFullAddress: '四川省成都市锦江区东大街12号附3号',
      deliveryType: 'HOUSE_PICK',
    },
  })
  await (await inView('myOrderRTList')).findAllByText('待取货')
  expect(findView('myOrderReturns')).toBeUndefined()

  // Opening the form with the number of an earlier return fills in the quantities of that return,
  // as far as the order still has them: here one group and one single item.
  const again = await app.repeat(returns()[0]!.returnNumber)
  again.form.getByText('可退1组')
  expect([again.quantity('净味漆买三送一'), again.quantity(single)]).toEqual(['1', '1'])
  await again.submit()
  await readAlert()
  expect(requests()[1]).toMatchObject({ actInfos: request!.actInfos })
  expect(returns()).toHaveLength(2)
})

// In the second case the server answers, but with an error code. That settles that no store is
// known, and the return goes out without one.
test.each([
  [{}, '高新旗舰店'],
  [{ body: { code: -1, message: '门店已关闭' } }, undefined],
])('a return to a store waits until that is known, or until there is none: %j', async (known, store) => {
  // Replaced while applyAs prepares the world; the test calls it later to release the address.
  let answer = () => {}
  const { form, add, submit, requests } = await applyAs(
    'member',
    ({ groups }) => groups,
    world => (answer = world.answer('/app/returnOrder/delivery/address', { ...known, delay: Infinity })),
  )
  await add(single)
  form.getByRole('radio', { name: '送货至门店' }).click()
  await submit()
  // The submit is kept waiting, not refused: once the address has been answered it goes out
  // without another click.
  expect(requests()).toEqual([])
  answer()
  expect(await readAlert()).toBe('申请退货成功')
  const [{ returnDeliveryInfo }] = requests() as [ReturnRequest]
  // returnDeliveryFields drops fields without a value, so an unknown store is missing from the
  // request and reads as undefined.
  expect([returnDeliveryInfo.deliveryType, returnDeliveryInfo.returnStoreName]).toEqual([
    'DELIVERY_STORE',
    store,
  ])
})

// Unlike a refusal by the server, a 502 leaves open which store it is. The first submit therefore
// sends nothing, and the second one goes out once the store is shown.
test('a return to a store does not go out without the store when the line breaks', async () => {
  const { form, add, submit, requests } = await applyAs(
    'member',
    ({ groups }) => groups,
    world => world.answer('/app/returnOrder/delivery/address', { status: 502 }),
  )
  await add(single)
  form.getByRole('radio', { name: '送货至门店' }).click()
  await submit()
  await form.findByText(/高新旗舰店/)
  expect(requests()).toEqual([])
  await submit()
  expect(await readAlert()).toBe('申请退货成功')
  expect(requests()).toMatchObject([{ returnDeliveryInfo: { returnStoreName: '高新旗舰店' } }])
})

test('how many goods go back is not lost without a word', async () => {
  const { user, repeat, ...first } = await applyAs('member', ({ groups }) => groups)
  await user.click(first.form.getByText('问题描述'))
  // An untouched form can be left without a question.
  expect(await turnBack()).toBe(false)
  const { form, plus, quantity } = await repeat()
  // A button that is held down keeps counting, but sends no click event.
  fireEvent.pointerDown(plus(single), { isPrimary: true })
  // How far the count gets depends on the time the button is held, so the test only asks for more
  // than zero.
  await vi.waitFor(() => expect(quantity(single)).not.toBe('0'))
  fireEvent.pointerUp(plus(single))
  await user.click(form.getByText('问题描述'))
  expect(await turnBack()).toBe(true)
})

test('of an application without an answer the list tells; what was chosen waits beneath', async () => {
  // An order paid from the customer's prepaid balance, so that the refund can be seen in that
  // balance at the end.
  const app = await applyAs('member', ({ payments }) => payments[0]?.payType === 'CUS_PREPAY')
  const { form, submit, requests, returns, order, world } = app
  const [line] = order.lines
  const before = balanceOf(world, 'member 600')
  await app.add(line!.goodsName!)
  await app.user.type(form.getByLabelText('问题描述'), '颜色不对')
  world.answer(create, { status: 504 })
  await submit()
  expect(await readAlert()).toMatch('操作可能已经成功')
  await inView('myOrderRTList')
  // The 504 came in place of the backend's own answer, so no return exists yet although the
  // request was sent.
  expect(returns()).toHaveLength(0)
  closeView('myOrderRTList')

  await vi.waitFor(() => expect(app.quantity(line!.goodsName!)).toBe('1'))
  await submit()
  await vi.waitFor(() => expect(questions[0]?.text).toContain('确认再次提交吗'))
  questions[0]!.answer('yes')
  expect(await readAlert()).toBe('申请退货成功')
  // The one description goes into both fields.
  expect(requests()[1]).toMatchObject({ remarksInfo: '颜色不对', reasonInfo: '颜色不对' })
  // Without promotion groups the field is left out altogether, not sent as an empty list.
  expect(requests()[1]).not.toHaveProperty('actInfos')

  await decide('取货')
  expect(returns()[0]).toMatchObject({ status: 'FINISHED', money: line!.purchasePrice })
  // The refund is that of a single unit, although the form was submitted twice. The comparison
  // allows for rounding in the sum of two decimal numbers.
  expect(balanceOf(world, 'member 600')).toBeCloseTo(before + line!.purchasePrice)
})

test('whoever is refused because others have returned a part sees what is left, and keeps what fits', async () => {
  const app = await applyAs('member', ({ lines, groups }) => !groups && lines[0]!.goodsQty > 2)
  const { order, form, add, submit, quantity } = app
  const [line] = order.lines
  const name = line!.goodsName!
  await add(name)
  await add(name)
  // Leaves exactly one returnable unit while the form still has two chosen. With 3 bought and 3
  // returnable, 3 - (3 - 1) = 1.
  line!.goodsQty -= returnableUnits(app.world, line!) - 1
  await submit()
  expect(await readAlert()).toMatch('退货数量超过可退数量！')
  // The chosen 2 is lowered to the 1 that is left; it is not reset to zero.
  await vi.waitFor(() => expect(quantity(name)).toBe('1'))
  // The character after the 1 must not be a digit, or 10 and more would match as well.
  form.getByText(/^可退1\D/)

  // Now nothing can be returned, so the form has to give up its submit button.
  for (const one of order.lines) one.goodsQty = 0
  await submit()
  expect(await readAlert()).toMatch('退货数量超过可退数量！')
  await form.findByText('该订单的商品已全部退货！')
  expect(form.queryByText('提交')).toBeNull()
})

test('goods of a contract are counted by the server; no total is shown until it has', async () => {
  const counting = '/app/returnOrder/countReturnContractPrice'
  const { form, add, world, sent, user } = await applyAs('member', ({ contractNumber }) => contractNumber)
  expect(form.queryByText(/合计/)).toBeNull()
  await add(single)
  await form.findByText('298.00')
  // The server is asked about the contract goods even while none are chosen. The single goods are
  // not part of that request, and adding them causes no second one.
  expect(sent(counting)).toMatchObject([{ returnGoodsInfo: '[]' }])

  world.answer(counting, { body: { code: -1, message: '合同正在变更' } })
  await add('Westvale 机喷找平石膏')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('合同正在变更'))
  // The old total must vanish when counting fails, since it no longer fits the chosen goods.
  expect(form.queryByText('298.00')).toBeNull()
  // The amounts are added: 120.5 - 20 = 100.50, and a positive sum is charged. The single goods
  // bring 298.00 back, so 298.00 - 100.50 = 197.50 remains.
  const content = [{ totalTransactionPrice: 120.5 }, { totalTransactionPrice: -20 }]
  world.answer(counting, { body: { code: 0, content } })
  await user.click(form.getByRole('button', { name: '重新计算' }))
  await form.findByText('此合同商品退货，应加收金额：')
  form.getByText('100.50')
  form.getByText('197.50')
  await user.click(form.getByRole('button', { name: '明细' }))
  await form.findByText('退款总额详情')
})

test('staff return the goods of a customer; his phone is hidden from another seller, but sent', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const [order] = ordersOf(app.world, { userId: 100, identityType: 0 }).filter(
    ({ status, groups }) => status === 'FINISHED' && groups,
  )
  const content = {
    bookingStoreName: '锦江店',
    receiver: '陈先生',
    receiverPhone: '13812345678',
    deliveryCity: '成都市',
    ascriptionSeller: false,
  }
  app.world.answer('/app/returnOrder/delivery/address', { body: { code: 0, content } })
  const extrasobj = { orderNo: order!.orderNumber, cusId: 4003, deliveryType: '送货上门' }
  const form = await app.open({ view: 'page/personal/myOrderReturns', extrasobj })
  await form.findByText(/138\*{4}5678/)
  // The address is asked for with the customer's number and the member role, not with those of the
  // seller who is signed in.
  expect(app.sent('/app/returnOrder/delivery/address')).toMatchObject([{ userId: '4003', identityType: '6' }])
  const field = form.getByLabelText<HTMLTextAreaElement>('问题描述')
  field.value = '坏'.repeat(256)
  // Setting the value from a script fires no event, so the form learns of the text only through
  // this one.
  field.dispatchEvent(new Event('input'))
  await app.user.click(document.querySelector('.van-stepper__plus')!)
  const submit = () => app.user.click(form.getByRole('button', { name: '提交' }))
  await submit()
  expect(await readAlert()).toContain('您已超出1个')
  // 255 characters are the most that is accepted; 256 were refused as one too many.
  field.value = '坏'.repeat(255)
  field.dispatchEvent(new Event('input'))
  await submit()
  expect(await readAlert()).toBe('申请退货成功')
  // The seller stays the sender and cusId names the customer. The phone number is masked on the
  // screen only.
  expect(app.sent(create)).toMatchObject([
    { userId: '100', identityType: 0, cusId: 4003, returnDeliveryInfo: { rejecterPhone: '13812345678' } },
  ])
})

const [seller, firm, member] = [0, 2, 6]
const both = ['HOUSE_PICK', 'DELIVERY_STORE']

// The way of delivery is looked at first: goods picked up at the store go back there, even for a
// firm. After that the city and the role decide, so in city 2 a seller gets only the store and a
// firm only collection.
test.each([
  ['送货上门', member, 1, both],
  ['送货上门', seller, 2, ['DELIVERY_STORE']],
  ['送货上门', firm, 2, ['HOUSE_PICK']],
  ['门店自提', firm, 1, ['DELIVERY_STORE']],
  ['STOREHOUSE_LOGISTICS', seller, 1, ['DELIVERY_STORE']],
  ['购买产品券', member, 1, ['DELIVERY_STORE']],
  ['仓库自提', member, 1, both],
])('goods that came by %s to role %i in city %i come back by %j', (delivery, identityType, cityId, ways) => {
  store.set('$identityType', { identityType })
  store.set('userInfo', { userId: 7, cityId })
  expect(offeredReturnWays(delivery)).toEqual(ways)
})

test('goods are found by their name, then by their code, also when it came as a number', () => {
  const line = (id: number, sku: unknown, skuName?: string) => ({
    id,
    sku: sku as string,
    skuName,
    quantity: 0,
  })
  const lines = [line(1, 20415), line(2, 'A1', '墙漆204'), line(3, undefined, '底漆')]
  const found = searchReturnableGoods([{ isPromotion: false, lines }], '204')
  // The match in the name comes first although its line is second. The numeric code 20415 is found
  // as text, and a line without a code does no harm.
  expect(found.flatMap(group => group.lines.map(({ id }) => id))).toEqual([2, 1])
})

const due = (totalTransactionPrice: number) => [{ totalTransactionPrice }]

// A negative amount is paid back, a positive one is charged, and a missing one reads as two
// dashes. Zero reads as a charge for a group, but as a refund for the total. Decimals are cut, not
// rounded: 1234.567 becomes 1,234.56.
test.each([
  [contractGoodsAmount([], true), '此组商品应退金额：¥--'],
  [contractGoodsAmount(due(0), true), '此组商品应加收金额：¥0.00'],
  [contractGoodsAmount(due(-1234.567), true), '此组商品应退金额：¥1,234.56'],
  [contractGoodsAmount(due(-50), false), '此合同商品退货，应退金额：50.00'],
  [expectedReturnTotal(0, true), '此订单退货，合计应退金额¥0.00'],
  [expectedReturnTotal(12.5, true), '此订单退货，合计应加收金额¥12.50'],
  [expectedReturnTotal(12.5, false), '此订单退货，合计补收金额-12.50'],
  [expectedReturnTotal(-12.5, false), '此订单退货，合计应退金额12.50'],
  [expectedReturnTotal(undefined, false), '此订单退货，合计应退金额--'],
])('%j reads %s', ({ label, text }, expected) => expect(label + text).toBe(expected))
