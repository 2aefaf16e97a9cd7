/*
 * Plays through how an order gets its delivery address: proposed from stored values, picked from a
 * list or the map, taken from an earlier order, or set by the way of delivery. Most tests open the
 * order screen on a simulated server, act as the user, and then check the screen, the dialogs and
 * the requests in `sent`. What a test stores or answers differently in `prepare` has to be there
 * before the order opens, because the first proposal depends on it.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen } from '../../test/app'
import { fillStore } from '../../test/store'
import { openOrder } from '../../test/order'
import { addressesOf } from '../../backend/address/addresses'
import { toAddress } from '@/address/address'
import { isShown } from '@/core/app/hidden'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { loadCreditProblem } from './project-credit'
import { newCheckoutDraft } from './use-order'

const warehouses = '/app/settlement/warehouse/list'
const freight = '/app/order/deliveryFee'
const credit = '/app/order/verificationCvItemManageCreditLimit'

const coupons = [{ id: 1001, qty: 1, materialListType: 'COUPON_TRANSFORM' }]
const audited = { person: '吴师傅', phone: '13900000103', province: '', city: '成都市', country: '武侯区' }

// `audnoAddrObj` is handed on in all three rows, so the other two keys decide. `deliveryId` wins
// even over a complete audited list, and without `auditNo` the audited address is ignored.
test.each([
  ['a saved one before all others', { deliveryId: '1', auditNo: 'A1', audnoAddrObj: audited }, /天府花园/],
  ['that of an audited list', { auditNo: 'A1', audnoAddrObj: audited }, /吴师傅/],
  ['that of the product coupons, without such a list', { audnoAddrObj: audited }, /李建国/],
])('the order proposes an address: %s', async (_, handedOn, shown) => {
  const { order } = await openOrder({
    coupons,
    prepare() {
      fillStore(handedOn)
    },
  })
  await order.findByText(shown)
})

test('a proposed address that is gone leaves the choice to the user', async () => {
  const { order, user } = await openOrder({ prepare: () => store.set('deliveryId', '99') })
  // The toast comes from a request that nobody clicked for, so the test has to wait for it before
  // it looks at the prompt.
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('地址不存在'))
  await user.click(await order.findByText(/^请选择收货地址/))
  await user.click(await screen.findByText('李建国'))
  await order.findByText('四川省成都市锦江区东大街12号附3号')
})

test('an order that adds to an earlier one goes to the same address, for less freight', async () => {
  const { order, user, sent } = await openOrder()
  const add = () => order.findByRole('checkbox', { name: '补货' })
  await user.click(await add())
  await user.click(await screen.findByText('原单：XS2026010500012'))
  await order.findByText('(原单：XS2026010500012)')

  await user.click(order.getByText(/锦城花园/))
  expect(await readAlert()).toMatch('只能选择“原单”地址')
  // The exact count matters: waiting for the first freight request before the box is cleared keeps
  // the two requests apart. The second must no longer carry the number of the earlier order, or
  // the lower freight would stay.
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(1))
  await user.click(await add())
  expect(order.queryByText(/原单/)).toBeNull()
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(2))
  expect(sent(freight).map(({ priRepmentOrdNo }) => priRepmentOrdNo)).toEqual(['XS2026010500012', undefined])

  await user.click(order.getByText(/锦城花园/))
  await user.click(await screen.findByText('李建国'))
  await order.findByText(/东大街/)
})

test('the phone of another seller’s customer is masked', async () => {
  const { order, user } = await openOrder({
    as: 'seller',
    // This answer replaces the usual order, so that `ascriptionSeller` can be false. The goods
    // have no price, and `parseCheckoutOrder` demands a total only for goods with one.
    prepare: world =>
      world.answer('/app/order/enter', {
        body: {
          code: 0,
          content: {
            totalGoodsInfo: [{ id: 1001, goodsLineType: 'GOODS', goodsQty: 1 }],
            deliveryTypeList: ['HOUSE_DELIVERY'],
            ascriptionSeller: false,
          },
        },
      }),
  })
  await user.click(await order.findByText(/^请选择收货地址/))
  await user.click(await screen.findByText('刘先生'))
  // The number appears in two places, and both must be masked. The next check makes sure that the
  // full number isn't left anywhere else in the order.
  expect(await order.findAllByText(/138\*\*\*\*0036/)).toHaveLength(2)
  expect(order.queryByText(/13800000036/)).toBeNull()
})

test('the partner firm orders for a building project, within its credit, for a receiver whom it names', async () => {
  const { order, user, sent } = await openOrder({ as: 'foreman', user: { storeId: 581 } })
  const choose = async (project: string) => {
    // Matches the prompt of an empty address as well as the contract number of a chosen project,
    // so `choose` also works for switching from one project to the next.
    await user.click(await order.findByText(/^(请选择收货地址|合同编号)/))
    const list = await inView('address')
    await user.type(await list.findByPlaceholderText('请输入项目名称'), project)
    await user.click(list.getByText('搜索'))
    await user.click(await list.findByText(new RegExp(`^${project}`)))
  }
  // The three projects cover the three outcomes: a credit of 35.5 that is below the total, no
  // credit set up at all, and a credit of 200000 that is enough. The first two raise an alert, yet
  // the project stays chosen and its credit is shown.
  await choose('东大街')
  expect(await readAlert()).toMatch(/^此项目可用金额：35.5元，小于应付金额：\d+\.\d\d元/)
  await order.findByText('（配置额度：¥20000）')
  order.getByText('¥35.5')
  await choose('东郊记忆')
  expect(await readAlert()).toBe('此工地未配置使用金额，请联系Corvale项目负责人处理！')
  await order.findByText('（未配置额度）')
  await choose('天府花园')
  await order.findByText('（配置额度：¥200000）')
  // Three projects were chosen, so only the last request belongs to the current one.
  expect(sent(credit).at(-1)).toEqual({
    userId: '102',
    identityType: '2',
    itemNo: 'CV2026001',
  })

  await user.click(order.getByText('修改收货人'))
  const editor = await inView('qdrCustomInputAlertView')
  const rename = async (name: string) => {
    const field = await editor.findByPlaceholderText('输入收货人姓名')
    await user.clear(field)
    if (name) await user.type(field, name)
    await user.click(editor.getByText('确认'))
  }
  await rename('')
  expect(toasts[0]?.text).toBe('收货人不能为空!')
  await rename('工地现场材料签收负责人')
  // The refused name has eleven characters and the accepted one below has ten, which pins down the
  // limit.
  expect(toasts[0]?.text).toBe('收货人最多输入5个汉字或者10个字母')
  await rename('现场材料签收负责人甲')
  await order.findByText('现场材料签收负责人甲')
  expect(questions).toEqual([])
})

test('a credit that is not known is asked for again before the order is placed', async () => {
  const { world } = await openOrder({ as: 'foreman', user: { storeId: 581 } })
  // The draft is built by hand and isn't the one on the screen. `openOrder` is needed here for the
  // signed-in user and the simulated server.
  const draft = newCheckoutDraft({})
  draft.order = { totalPrice: 35.6 }
  draft.delivery.address = { ...toAddress(addressesOf(world, 102)[0]!), contractNo: 'CV2026002' }
  world.answer(credit, { status: 500 })
  // The failure must reject instead of counting as "no problem", and it must not be remembered:
  // the same call then gets the credit. A total of 35.6 is refused, while 35.5 gives the empty
  // text that lets the order pass.
  await expect(loadCreditProblem(draft)).rejects.toThrow()
  expect(await loadCreditProblem(draft)).toMatch('小于应付金额：35.60元')
  draft.order = { totalPrice: 35.5 }
  expect(await loadCreditProblem(draft)).toBe('')
})

test('a forwarder brings the goods to somebody from the phone’s contacts', async () => {
  const { order, user } = await openOrder({ prepare: () => store.set('permissionContacts', '1') })
  await user.click(await order.findByText('物流发货'))
  await user.click(await order.findByText('通讯录'))
  await user.click(await screen.findByText('读取示例通讯录'))
  await user.click(await screen.findByText('+86 139-0000-1002'))
  await user.click(await screen.findByText('确定'))
  // Looks for the value of an input, because the contact's name is filled into a field and not
  // just shown as text.
  await order.findByDisplayValue('重庆李工')
})

test('what is delivered to a store has the store’s address, also when it adds to an earlier order', async () => {
  // Only a seller is offered delivery to a store, see `visibleWays`. The address comes with the
  // answer to the stock check, so neither the user nor the earlier order may replace it.
  const { order, user } = await openOrder({ as: 'seller' })
  await user.click(await order.findByText('配送到店'))
  await user.click(await order.findByRole('checkbox', { name: '补货' }))
  await user.click(await screen.findByText('原单：XS2026010500012'))
  await user.click(await order.findByText(/天府大道中段88号/))
  expect(await readAlert()).toBe('配送到店收货地址由系统配置，暂不支持自定义！')
})

test('with product coupons the chosen address outlasts a delivery to the store', async () => {
  const { order, user } = await openOrder({ as: 'seller', coupons })
  await user.click(await order.findByText(/益州名邸/))
  // The name can be found more than once, and the last match is the one to click.
  await user.click((await screen.findAllByText('张女士')).at(-1)!)
  await order.findByText('张女士')
  await user.click(order.getByText('配送到店'))
  await order.findByText(/天府大道中段88号/)
  // Delivery to the store overwrites `delivery.address`, so the user's own choice has to be kept
  // apart from it to come back here.
  await user.click(order.getByText('送货上门'))
  await order.findByText('张女士')
})

test('the address of a coupon purchase needs no warehouse', async () => {
  const { order, user, sent } = await openOrder({ as: 'seller', extras: { orderType: 'COUPON' } })
  await user.click(await order.findByText('请选择收货地址（选填）'))
  await user.click(await screen.findByText('刘先生'))
  // Waits until the address is shown. Checked earlier, the empty list of warehouse requests would
  // prove nothing.
  await order.findAllByText(/刘先生/)
  expect(order.queryByText('补货')).toBeNull()
  expect(sent(warehouses)).toEqual([])
})

test('switched on: the order leads to the map, and staff who sell coupons take the address back', async () => {
  isShown.orderMap = true
  const { order, user } = await openOrder()
  // The customer is stored after the order has opened, and the saved map address still gets this
  // customer's name as its receiver.
  store.set('customerInfo', { cusId: 600, cusName: '陈晓明', cusPhone: '13800001001' })
  await user.click(await order.findByLabelText('地图选址'))
  // Declines the question that the map button brings up, so the place has to be found by keyword.
  await user.click(await screen.findByText('禁止'))
  const map = await inView('addressMap')
  await user.type(await map.findByPlaceholderText('输入地址关键字'), '益州家园')
  await user.click(map.getByText('搜索'))
  await user.click(await map.findByText('益州家园'))
  const form = await inView('add-address')
  await form.findByDisplayValue('益州家园')
  await user.click(form.getByText('保存并使用'))
  await order.findByText(/益州大道益州家园/)
  order.getByText('陈晓明')

  // A second order with its own `user` and `order`, opened while the switch is still on. Clearing
  // its address must bring back the prompt.
  const sale = await openOrder({ as: 'seller', extras: { orderType: 'COUPON' } })
  await sale.user.click(await sale.order.findByText(/^请选择收货地址/))
  await sale.user.click(await screen.findByText('张女士'))
  await sale.user.click(await sale.order.findByLabelText('清除地址'))
  await sale.order.findByText(/^请选择收货地址/)
})
