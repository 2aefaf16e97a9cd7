/*
 * Runs the form for a sample board request in the test app, from the entries a user makes to the
 * fields posted to `/app/fwProofing/create`. Two short tests call the pure functions for customers
 * and fees; the others go through `start`, which signs in as the seller and opens the form.
 * Screens that the form opens, such as the customer list, are not operated by hand: `answer`
 * resolves them with a chosen value. `created` then decodes what was posted, so that a test can
 * count and compare the requests. `world.answer` prepares failing server answers and has to come
 * before the tap that causes the call.
 */
import { expect, test, vi } from 'vitest'
import { artOrders } from '../../backend/artpaint/orders'
import { proofings } from '../../backend/proofing/records'
import { inView, pressBack, readAlert, startTestApp } from '../../test/app'
import { userActions } from '../../test/art-order'
import { signInAs } from '../../test/sign-in'
import { tellChangeByOthers } from '@/core/server/changes'
import { artRights } from '@/core/server/feeds'
import type { ChosenCustomer } from '@/customers/serving/served'
import { questions } from '@/platform/dialogs'
import { closeView, findView, sendEvent } from '@/platform/views'
import { toRequestCustomer, estimatedBoardFees } from './new-request'
import type { BoardLine } from './boards'

const woman: ChosenCustomer = {
  cusId: 4001,
  cusName: '王女士',
  cusPhone: '13800004001',
  identityType: '6',
  customerType: 'MEMBER',
}
/**
 * `fitCompayType` makes this customer a company: `toRequestCustomer` then derives the type from
 * it, ignores `customerType`, and adds the store.
 */
const foreman: ChosenCustomer = {
  cusId: 102,
  cusName: '周工长',
  cusPhone: '13900000102',
  identityType: '2',
  customerType: 'COMPANY',
  storeId: 30001,
  storeName: '晨光装饰',
  fitCompayType: 'CASH',
}
const site = {
  id: 1,
  person: '赵先生',
  phone: '13800007777',
  ownerName: '赵先生',
  ownerPhone: '13800007777',
  province1: '四川省',
  province: '四川省',
  city: '成都市',
  country: '武侯区',
  street: '城区',
  address: '桐梓林路8号',
}

/** Lets another screen answer, as if the user had chosen something there. */
async function answer(id: string, chosen: unknown) {
  // The view opens some time after the tap. A missing view rejects, which makes `waitFor` try
  // again until it appears or the time is up.
  const asked = await vi.waitFor(() => findView(id) ?? Promise.reject(new Error(`No view ${id}`)))
  asked.resolveAnswer!(chosen as never)
  closeView(asked)
  // Waits until the view is gone, so that a later `answer` with the same id can't find the old
  // one.
  await vi.waitFor(() => expect(findView(id)).toBeUndefined())
}

async function start() {
  const app = await startTestApp()
  await signInAs('seller')
  // The rights must be known before the page opens, because the list of requests takes its first
  // tab from them.
  await artRights.load()
  const view = await app.open({ view: 'page/proofing/proofing' })
  const hands = userActions(view, app.user)
  await hands.tap('申请打样')

  /** Chooses more effects in the shop. */
  async function addGoods(button: string, ...names: string[]) {
    await hands.tap(button)
    const shop = await inView('artPaintStore')
    for (const name of names) await app.user.click(await shop.findByRole('checkbox', { name }))
    await app.user.click(shop.getByText('确定'))
    await vi.waitFor(() => expect(findView('artPaintStore')).toBeUndefined())
  }
  // A function, not a value, so that each call reads the requests sent so far. Both fields travel
  // as JSON strings within the form fields and are parsed here.
  const created = () =>
    app.sent('/app/fwProofing/create').map(({ baseInfo, goodsInfo }) => ({
      base: JSON.parse(baseInfo!) as Record<string, unknown>,
      goods: JSON.parse(goodsInfo!) as Record<string, unknown>[],
    }))
  // Two lines are needed: one test deletes the first and still has a board to request.
  const order = artOrders(app.world).find(one => one.creator.userId === 100 && one.lines.length === 2)!
  return { ...app, ...hands, view, addGoods, created, order }
}

// The same firm becomes "XZ" with `CASH` and "DZ" with `MONTHLY`. Without `fitCompayType`, the
// customer's own type is kept.
test.each([
  [woman, { customerType: 'MEMBER' }],
  [foreman, { customerType: 'XZ', customerStoreId: 30001 }],
  [
    { ...foreman, fitCompayType: 'MONTHLY' as const },
    { customerType: 'DZ', customerStoreName: '晨光装饰' },
  ],
])('the kind of customer that %o is', (chosen, kind) => {
  expect(toRequestCustomer(chosen)).toMatchObject(kind)
})

test('every board costs the same here, and an urgent one more', () => {
  const line: BoardLine = { id: '1', companyFlag: 'MV', specification: '600mm*800mm*13mm(雪弗板)' }
  const lines = [line, line, line]
  // 3 boards at 50 yuan are 150. If urgent, 3 times 80 = 240 is added, which makes 390.
  expect(estimatedBoardFees({ lines, isUrgent: false })).toEqual({ boards: 150, urgent: 0, total: 150 })
  expect(estimatedBoardFees({ lines, isUrgent: true })).toEqual({ boards: 150, urgent: 240, total: 390 })
})

// The messages come in the order of the checks in `findMissingRequestEntry`: order, or customer
// and site if no order is linked, then goods, then colours. Each step fills one gap to reach the
// next message.
test('boards for a customer without an order: what is missing is asked for, and one request sent', async () => {
  const { view, user, tap, tapAndReadToast, addGoods, created } = await start()
  expect(await tapAndReadToast('提交')).toBe('请选择效果单！')
  await inView('proofingArtPaintOrderList')
  pressBack()
  await tap('不关联')
  expect(await tapAndReadToast('提交')).toBe('请选择顾客！')
  await answer('chooseCustom', foreman)
  expect(await tapAndReadToast('提交')).toBe('请选择打样工地地址！')
  await answer('address', site)
  expect(await tapAndReadToast('提交')).toBe('请选择效果商品！')
  await addGoods('选择效果商品', '流沙绒艺术漆', '罗马洞石艺术漆')
  expect(await tapAndReadToast('提交')).toBe('请输入色号！')
  // The message about colours also moves the focus to the first empty field.
  expect(document.activeElement).toBe(view.getAllByPlaceholderText('输入色号（必填）')[0])
  for (const colour of view.getAllByPlaceholderText('输入色号（必填）')) await user.type(colour, 'MV-7')
  await tap('290mm*420mm(柔性样板)', 1)
  await user.click(await (await inView('qdrCommonView')).findByText(/^600mm/))
  await view.findByText('60元')
  await tap('加急打样')
  await user.type(view.getByPlaceholderText('选填'), '周末 看样')
  // Two urgent boards: 2 × 50 + 2 × 80 = 260.
  await view.findByText('260')
  // A double click must still create one request. `toMatchObject` below also compares the length
  // of the array, so a second request would fail the test.
  await user.dblClick(view.getByText('提交'))

  await inView('proofingDetail')
  expect(created()).toMatchObject([
    {
      base: {
        customerId: 102,
        customerType: 'XZ',
        customerStoreId: 30001,
        receiver: '赵先生',
        deliveryCounty: '武侯区',
        isUrgent: true,
        remark: '周末看样',
      },
      goods: [
        { sku: 'MV1001', colorNumber: 'MV-7', specification: '290mm*420mm(柔性样板)', urgentPrice: '80' },
        { sku: 'MV2001', specification: '600mm*800mm*13mm(雪弗板)', settlementPrice: 300 },
      ],
    },
  ])
  // `fwOrderNo` is undefined without an order, and `JSON.stringify` leaves it out.
  expect(created()[0]!.base).not.toHaveProperty('fwOrderNo')
  // After success the form is empty again, and so is linked to an order by default, although this
  // request was not.
  await view.findByText('选择效果单')
  await view.findByText('选择效果商品')
})

test('boards for an order are its effects, for its customer; nothing goes out before it is known', async () => {
  const { view, user, tap, created, order, world } = await start()
  await tap('不关联')
  await tap('选择顾客')
  await answer('chooseCustom', foreman)
  await tap('关联')
  // The details of the order fail to load, so the form has the number of the order but neither its
  // customer nor its effects.
  world.answer('/app/artLacquer/getAppArtLacquerOrderDetailInfo', { status: 500 })
  await tap('选择效果单')
  await answer('proofingArtPaintOrderList', { fwOrderNo: order.number })
  await view.findByText('重试')
  await tap('提交')
  await view.findByText(order.number)
  // The tap on the submit button while the order was missing sent nothing, not even after the
  // order had appeared.
  expect(created()).toHaveLength(0)

  await user.click((await view.findAllByLabelText(/^删除/))[0]!)
  await tap('提交')
  await inView('proofingDetail')
  // The cast only tells the compiler that there is one request; it checks nothing at run time.
  const [{ base, goods }] = created() as [ReturnType<typeof created>[number]]
  // The customer is the one of the order, although the foreman was chosen before the order was
  // linked.
  expect(base).toMatchObject({ fwOrderNo: order.number, customerId: order.customer.userId })
  expect(goods.map(({ colorNumber }) => colorNumber)).toEqual(
    order.lines.slice(1).map(({ colorNumber }) => colorNumber),
  )
})

// A failed answer doesn't tell whether the server has created the request, so sending it again
// could create it twice.
test('a request that may have been created is looked for in the list, and the form stays', async () => {
  const { view, user, tap, created, order, world } = await start()
  // Leaves the list on another tab with a search that finds nothing. The new request would be
  // invisible there, so the checks after the failure show that the tab and the search were reset.
  await tap('打样单')
  await tap('已完成')
  await user.click(view.getByRole('button', { name: '搜索' }))
  await user.type(view.getByRole('searchbox'), '陌生人{Enter}')
  await view.findByText('暂无相关打样单')
  await tap('申请打样')
  await tap('选择效果单')
  await answer('proofingArtPaintOrderList', { fwOrderNo: order.number })
  await view.findByText(order.number)
  world.answer('/app/fwProofing/create', { status: 500 })
  await tap('提交')
  expect(await readAlert()).toMatch('操作可能已经成功')
  await view.findByRole('tab', { name: '待审核', selected: true })
  await vi.waitFor(() => expect(view.queryByText('暂无相关打样单')).toBeNull())
  await tap('申请打样')
  await view.findByText(order.number)
  await tap('提交')
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('可能已经生成'))
  questions[0]!.answer('dismissed')
  // The one request is the failed one: dismissing the question sent no second one.
  expect(created()).toHaveLength(1)
})

test('boards are asked for while the list of requests can not be loaded', async () => {
  const { view, tap, created, order, world, sent } = await start()
  await tap('选择效果单')
  await answer('proofingArtPaintOrderList', { fwOrderNo: order.number })
  await view.findByText(order.number)
  const list = '/app/fwProofing/page/condition'
  const before = sent(list).length
  for (let time = 0; time < 4; time++) world.answer(list, { status: 500 })
  tellChangeByOthers('board')
  // Makes sure that the list has been asked for again, and so has met the prepared failures,
  // before the form is submitted.
  await vi.waitFor(() => expect(sent(list).length).toBeGreaterThan(before))
  await tap('提交')
  await inView('proofingDetail')
  expect(created()).toHaveLength(1)
})

// The former request has 2 boards and its order yields 3, so the number of delete buttons tells
// where the boards come from.
test('a former request for an order keeps its own boards, until the order is chosen anew', async () => {
  const { view, user, tap, world } = await start()
  const { base, boards } = proofings(world).find(one => one.base.fwOrderNo)!
  sendEvent('proofing', 'updateData', { againOrder: { baseInfo: base, goodsInfoList: boards } })
  await view.findByText(base.fwOrderNo!)
  expect(view.getAllByLabelText(/^删除/)).toHaveLength(2)
  await user.click(view.getByLabelText('重新选择效果单'))
  expect(view.getAllByLabelText(/^删除/)).toHaveLength(2)
  await tap('选择效果单')
  await answer('proofingArtPaintOrderList', { fwOrderNo: base.fwOrderNo })
  await vi.waitFor(() => expect(view.getAllByLabelText(/^删除/)).toHaveLength(3))
})

test('a former request for another customer keeps its boards and nothing of the old customer', async () => {
  const { view, user, tap, tapAndReadToast, addGoods, created, world } = await start()
  // An entry in the form is needed for the warning below that data will be lost.
  await user.type(view.getByPlaceholderText('选填'), '给刘总看样')
  await tap('打样单')
  const former = proofings(world).find(({ base }) => base.status === 'AUDIT_NO_PASSED')!
  const againOrder = { baseInfo: former.base, goodsInfoList: former.boards }
  sendEvent('proofing', 'updateData', { againOrder })
  expect(await readAlert()).toContain('数据将会丢失')
  await view.findByText(former.base.customerName!)
  await tap(former.base.customerName!)
  await answer('chooseCustom', woman)
  // The site was copied from the former request, so `formFieldsForChosenCustomer` cleared it when
  // a customer with another id was chosen.
  expect(await tapAndReadToast('提交')).toBe('请选择打样工地地址！')
  await answer('address', site)
  await addGoods('选择商品', '清水混凝土艺术漆')
  // Added goods come after the copied boards, which already have their colours, so the last field
  // is the new one.
  await user.type(view.getAllByPlaceholderText('输入色号（必填）').at(-1)!, 'MV-9')
  await tap('提交')
  await inView('proofingDetail')
  const [{ base, goods }] = created() as [ReturnType<typeof created>[number]]
  // The remark is empty because `formFromRequest` copies neither the former remark nor the one
  // typed before.
  expect(base).toMatchObject({ customerId: 4001, receiver: '赵先生', ownerName: '赵先生', remark: '' })
  expect(base).not.toHaveProperty('fwOrderNo')
  expect(goods.map(({ sku, colorNumber, retailPrice }) => [sku, colorNumber, retailPrice])).toEqual([
    ['MV1001', 'MV-12', 198],
    ['MV2001', 'MV-35', 328],
    ['MV2002', 'MV-9', 298],
  ])
})
