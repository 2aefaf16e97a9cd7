/*
 * Plays orders from the material list through the cart and checks three sides of it: what the page
 * shows, what the backend's list holds, and what is left in `store` for the next page. `start`
 * fills one user's list with seven lines and returns the means to open the cart and tap in it.
 * Many tests change `list.lines` directly, as if someone else had used the list; the cart learns
 * of this at its next load. `world.answer` replaces the answer to a coming request to simulate
 * refusals, failures and slow servers.
 */
import { fireEvent, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { setQuantity } from '@/buying/material-list'
import { goToTab } from '@/core/app/navigation'
import { me } from '@/core/user'
import { refreshGoodsInViews, serveCustomer, type ServedCustomer } from '@/core/user/staff'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, findView, sendEvent, goBack, openView } from '@/platform/views'
import {
  addCartLine,
  fillMaterialList,
  removeCartLines,
  type UserKey,
} from '../../backend/cart/material-list'
import { findGoods } from '../../backend/company/catalogue'
import { ordersOf } from '../../backend/orders/orders'
import { inView, screen, waitUntilSettled, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { launchAs } from '../../test/launched'
import { comeBackAt } from '../../test/phone'
import { signInAs } from '../../test/sign-in'
import { isStored } from '../../test/store'

/**
 * Owners of the product coupons, in the shape of `couponListRes`. `couponOwner` turns "COMPANY"
 * into identity type "2" with the id as `storeId`, and another type into "6".
 */
const ofMember = { customer: '李业主', mobile: '13800000006', cusId: 600, cusType: 'MEMBER' }
const ofFirm = { customer: '晨光装饰', mobile: '13900000102', cusId: 30001, cusType: 'COMPANY' }

/**
 * Whose list is filled in the backend. This need not be the user who signs in: a seller who serves
 * `servedFirm` works on the list of the foreman, user 102, but one who serves `servedMember` works
 * on the seller's own.
 */
const members: UserKey = { userId: 600, identityType: 6 }
const sellers: UserKey = { userId: 100, identityType: 0 }
const foremans: UserKey = { userId: 102, identityType: 2 }
const workers: UserKey = { userId: 103, identityType: 3 }

const servedMember: ServedCustomer = {
  cusId: 600,
  cusName: '李业主',
  cusPhone: '',
  identityType: '6',
  customerType: 'MEMBER',
}
const servedFirm: ServedCustomer = {
  cusId: 102,
  cusName: '周工长',
  cusPhone: '',
  identityType: '2',
  customerType: 'COMPANY',
  storeName: '晨光装饰',
}

/** Signs in with a material list that has lines of every kind. Their ids are 1 to 7. */
async function start(account: string, listed: UserKey, couponOwner: object = ofMember) {
  const app = await startTestApp()
  await signInAs(account)
  // Later fields win, so `{ ascriptionSeller: false }` changes that one flag and leaves the member
  // as owner, while `ofFirm` replaces the owner's name, phone, id and type.
  const list = fillMaterialList(app.world, listed, { ...ofMember, ascriptionSeller: true, ...couponOwner })

  // Waits for at least one line, so awaiting it fails while the list is empty or can't be loaded.
  // Such tests keep the promise and await it after the list has arrived.
  async function open(path = 'cart') {
    const cart = await app.open({ view: path, extrasobj: { page: '1' } })
    await cart.findAllByRole('article')
    // Finds the first line that contains the name. If the same goods are listed twice, the upper
    // line is meant.
    const row = (name: string) =>
      cart.getAllByRole('article').find(article => article.textContent.includes(name))!
    return {
      ...cart,
      row,
      step: (name: string, sign: 'plus' | 'minus') =>
        app.user.click(row(name).querySelector(`.van-stepper__${sign}`)!),
      quantity: (name: string) => row(name).querySelector<HTMLInputElement>('input')?.value,
    }
  }
  // Searches the whole screen and not just the cart, so it also reaches the buttons of dialogs and
  // keypads.
  const tap = async (name: string | RegExp, role = 'button') =>
    app.user.click(await screen.findByRole(role, { name }))
  return { ...app, list, open, tap }
}

// Account, owner of the list, served customer and expected total. The same choice of goods costs
// 2671.70 in the first two cases and 2538.13 with the list of a foreman or worker.
test.each<[string, UserKey, ServedCustomer | undefined, string]>([
  ['member', members, undefined, '2671.70'],
  ['seller', sellers, servedMember, '2671.70'],
  ['seller', foremans, servedFirm, '2538.13'],
  ['foreman', foremans, undefined, '2538.13'],
  ['worker', workers, undefined, '2538.13'],
])('%s orders from the list of %o exactly what it shows', async (account, listed, customer, total) => {
  const { open, tap, sent } = await start(account, listed)
  serveCustomer(customer)
  const cart = await open()
  await tap('选择Harlund 抗碱封闭底漆', 'checkbox')
  // One more piece adds 3.20 for the member: the same choice without it comes to 2668.50 in the
  // test about coming back.
  await cart.step('阴阳角护角条', 'plus')
  await cart.findByText(total)
  // Of seven lines one was left out. The remaining six include one that is off the market; "不替换"
  // orders without it, which leaves the coupon and four goods.
  await tap('下一步(6)')
  await tap('不替换')

  await vi.waitFor(() => expect(store.list('materialList')).not.toEqual([]))
  const coupon = { id: '1001', qty: '2', couponId: '71', materialListType: 'COUPON_TRANSFORM' }
  const goods = [
    { id: '2008', qty: '12' },
    { id: '2015', qty: '3' },
    { id: '1014', qty: '4' },
    { id: '2022', qty: '31' },
  ]
  // Coupon and goods stand together here, with ids and quantities as texts. The two lists below
  // hold the same lines separately and without `goodsLineType`.
  expect(store.list('materialList')).toEqual([
    { ...coupon, goodsLineType: 'PRODUCT_COUPON' },
    ...goods.map(line => ({ ...line, couponId: '', goodsLineType: 'GOODS' })),
  ])
  expect(store.list('productCouponList')).toEqual([coupon])
  expect(store.list('goodlists')).toEqual(goods)
  expect(store.get('auditNo')).toBe('LD20260105001')
  expect(store.get('remark')).toBe('请在上午送到，电梯可用')
  expect(store.record('audnoAddrObj')).toMatchObject({ person: '吴师傅', country: '武侯区', province: '' })
  expect(store.list('doneOrderDeleteGoodsList')).toEqual(
    customer === servedFirm ? ['1', '2', '3', '5', '6', '7'] : [],
  )
  const next = account === 'worker' ? '/app/goodsMoney/worker' : '/app/gift/list'
  await vi.waitFor(() =>
    expect(sent(next).at(-1)).toMatchObject({
      userId: String(listed === foremans && customer ? 100 : listed.userId),
    }),
  )
  if (customer)
    expect(sent(next).at(-1)).toMatchObject({ cusId: String(customer.cusId), type: customer.customerType })
})

test("a company's coupons lead to the choice among its managers, and a turned-back order leaves nothing behind", async () => {
  const { open, tap, list } = await start('seller', sellers, ofFirm)
  await open()
  await tap('下一步(7)')
  await tap('不替换')
  await vi.waitFor(() =>
    expect(findView('chooseCustom')?.extras).toMatchObject({ cusId: 30001, cusType: 'COMPANY' }),
  )
  closeView('chooseCustom')
  list.lines = list.lines.filter(({ id }) => id === 4)
  sendEvent('cart', 'refresh')
  await tap('下一步(1)')
  await vi.waitFor(() => expect(findView('chooseCustom')?.extras).toMatchObject({ cusId: '', cusType: '' }))
  expect(store.list('materialList')).toHaveLength(1)
  // The first attempt stored these for the approved list. They must be gone, or the second order
  // would carry the audit number, remark and address of the first.
  const abandoned = ['auditNo', 'remark', 'audnoAddrObj', 'doneOrderDeleteGoodsList'] as const
  expect(abandoned.filter(isStored)).toEqual([])
})

test('a line keeps its last saved quantity when a change is refused or taken back, and goes alone', async () => {
  const { open, tap, user, sent, world, list } = await start('member', members)
  addCartLine(world, members, { goodsId: 2015, qty: 2 })
  const cart = await open()
  await cart.step('羊毛刷', 'plus')
  await vi.waitFor(() => expect(list.lines[2]!.qty).toBe(4))
  expect(sent('/app/materialList/edit/number')).toMatchObject([{ materialListId: '3', qty: '4' }])

  world.answer('/app/materialList/edit/number', { body: { code: -1, message: '库存不足' } })
  // The refused step from 4 to 3 must be undone on the page, back to the last quantity that the
  // server accepted.
  await cart.step('羊毛刷', 'minus')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('库存不足'))
  expect(cart.quantity('羊毛刷')).toBe('4')

  // Clearing the quantity on the keypad asks whether to delete the line. The last tap answers that
  // question.
  const empty = async (answer: string) => {
    await user.click(cart.row('羊毛刷').querySelector('input')!)
    for (const key of ['清空', '完成', answer]) await tap(key)
  }
  await empty('取消')
  expect(cart.quantity('羊毛刷')).toBe('4')
  await empty('确定')
  await vi.waitFor(() => expect(cart.quantity('羊毛刷')).toBe('2'))
  expect(list.lines.map(({ id }) => id)).toEqual([1, 2, 4, 5, 6, 7, 8])
})

test('edited, lines of every kind can be deleted together; those off the market also by themselves', async () => {
  const { open, tap, list } = await start('member', members)
  const cart = await open()
  await tap('删除已下市物料')
  await tap('确定')
  await vi.waitFor(() => expect(cart.queryByText('在市物料')).toBeNull())
  expect(list.lines.map(({ id }) => id)).toEqual([1, 2, 3, 4, 5, 6])

  await tap('编辑')
  // Editing starts with nothing selected, although all lines are selected for the order.
  await tap('删除')
  expect(toasts[0]?.text).toBe('您还未选择要删除的商品哦！')
  await tap('吴师傅', 'checkbox')
  await tap('选择Harlund 净味五合一内墙漆', 'checkbox')
  await tap('删除')
  await screen.findByText('确认删除这3件商品吗？')
  await tap('确定')
  await screen.findByRole('button', { name: '下一步(3)' })
  expect(list.lines.map(({ id }) => id)).toEqual([4, 5, 6])
})

test('goods that were left out of the order stay so, however often the list is loaded or edited', async () => {
  const { open, tap, sent } = await start('member', members)
  const cart = await open()
  await tap('选择Harlund 抗碱封闭底漆', 'checkbox')
  await tap('编辑')
  sendEvent('cart', 'refresh')
  await vi.waitFor(() => expect(sent('/app/materialList/list')).toHaveLength(2))
  // Reloading the list ends the editing, so the user can order.
  expect(cart.getByRole('button', { name: '下一步(6)' })).toBeTruthy()
  // The selection for deleting is separate from the one for ordering: selecting all here must not
  // bring back the line that was left out, so the button still says 6.
  await tap('编辑')
  await tap('全选', 'checkbox')
  await tap('完成')
  expect(cart.getByRole('button', { name: '下一步(6)' })).toBeTruthy()
})

test('who comes back sees what others have ordered, and the prices of the day; what was left out stays so', async () => {
  // Set before the app starts, so that the later times of `comeBackAt` lie after it.
  setNow('2027-03-10 10:00')
  const { open, tap, world, sent } = await start('member', members)
  const cart = await open()
  await tap('选择Harlund 抗碱封闭底漆', 'checkbox')
  await cart.findByText('2668.50')
  // Somebody else orders the three pieces at 9.50: 2668.50 - 28.50 = 2640.00.
  removeCartLines(world, members, ({ goodsId }) => goodsId === 2015)
  comeBackAt('2027-03-10 10:05')
  await cart.findByText('2640.00')
  // Twelve pieces of these goods are selected, so a price that rises by 1 adds 12.00 to the total,
  // both here and further below.
  findGoods(world, 2008).price += 1
  comeBackAt('2027-03-11 08:00')
  await cart.findByText('2652.00')

  // While another page is open, coming back to the app sends no request.
  const asked = sent('/app/materialList/list').length
  openView({ view: 'page/about' })
  await inView('about')
  findGoods(world, 2008).price += 1
  comeBackAt('2027-03-11 08:05')
  // Gives an unwanted request time to go out; otherwise the count could be checked too early and
  // pass by chance.
  await waitUntilSettled()
  expect(sent('/app/materialList/list')).toHaveLength(asked)
  goBack()
  await cart.findByText('2664.00')
})

test('nobody orders what was deleted, left out or refused, however slow the server is', async () => {
  const { open, tap, world } = await start('member', members)
  const cart = await open()
  await tap('选择Harlund 抗碱封闭底漆', 'checkbox')
  // The list that is loaded after the deletion doesn't arrive during the test. The button must say
  // 5 all the same: seven lines less the one left out and the one deleted.
  const answer = world.answer('/app/materialList/list', { delay: Infinity })
  await tap('删除已下市物料')
  await tap('确定')
  const next = await screen.findByRole('button', { name: '下一步(5)' })

  world.answer('/app/materialList/edit/number', { body: { code: -1, message: '库存不足' } })
  // `fireEvent` clicks without waiting, so "next" is tapped while the new quantity is still on its
  // way. The order has to wait for that answer, and as it is a refusal, nothing may be stored.
  fireEvent.click(cart.row('羊毛刷').querySelector('.van-stepper__plus')!)
  fireEvent.click(next)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('库存不足'))
  expect(store.list('materialList')).toEqual([])
  await tap('下一步(5)')
  await vi.waitFor(() => expect(store.list('goodlists')).toContainEqual({ id: '2015', qty: '3' }))
  // Five lines are ordered, but the coupon isn't among the goods. The brush has its old quantity,
  // 3, as the change was refused.
  expect(store.list('goodlists')).toHaveLength(4)
  answer()
})

test('lines whose deletion got no answer are ordered no more', async () => {
  const { open, tap, world, list } = await start('member', members)
  const cart = await open()
  // A 502 leaves open whether the lines were deleted, so the cart can't rely on the list that it
  // shows.
  world.answer('/app/materialList/delete', { status: 502 })
  // The first request for the new list fails, too.
  world.answer('/app/materialList/list', { status: 502 })
  await tap('删除已下市物料')
  await tap('确定')
  await screen.findByText(/操作可能已经成功/)
  list.lines.splice(0, 3)
  await tap('知道了')
  await tap(/^下一步/)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('下料清单已更新，请核对后再下单！'))
  expect(cart.getAllByRole('article')).toHaveLength(4)
  expect(store.list('materialList')).toEqual([])
})

test('badge and goods follow the list, also without an open cart, after a refused load and after an order', async () => {
  const { user, open, tap, world, list } = await start('member', members)
  const goods = await inView(openView({ view: 'page/hotGoods' })!.id)
  await user.click((await goods.findAllByRole('button', { name: '加入下料清单' }))[0]!)
  await vi.waitFor(() => expect(store.get('cartNums')).toBe('8'))
  world.answer('/app/materialList/list', { body: { code: -1, message: '系统繁忙' } })
  // Not awaited, because the lines appear only after the retry. Until then the badge must keep its
  // 8, seven lines and the one just added.
  const opened = open()
  await screen.findByText('系统繁忙')
  await tap('重试')
  expect(store.get('cartNums')).toBe('8')
  expect((await opened).getAllByRole('article')).toHaveLength(8)

  // The goods page lies beneath the cart, so its elements are found by role only with `hidden`.
  // Its stepper shows that the goods are in the list and must vanish once the list is empty.
  expect(goods.getByRole('spinbutton', { hidden: true })).toBeTruthy()
  list.lines = []
  refreshGoodsInViews()
  await vi.waitFor(() => expect(goods.queryByRole('spinbutton', { hidden: true })).toBeNull())
  expect(store.get('cartNums')).toBe('0')
})

test('a list that was empty is not called so when what has been added to it can’t be loaded', async () => {
  const { open, tap, world, list } = await start('member', members)
  list.lines = []
  const opened = open()
  await screen.findByText('你的下料清单还是空的哦')
  // The delay leaves a moment in which the page knows of the new line but has no list yet. The
  // text for an empty list must not come back, not even after the refusal.
  world.answer('/app/materialList/list', { delay: 20, body: { code: -1, message: '系统繁忙' } })
  await setQuantity(2015, 1)
  await screen.findByText('系统繁忙')
  expect(screen.queryByText('你的下料清单还是空的哦')).toBeNull()
  await tap('重试')
  expect((await opened).getAllByRole('article')).toHaveLength(1)
})

test("staff see the list of whom they serve, and another manager's customer only in part", async () => {
  const { open, list } = await start('seller', sellers, { ascriptionSeller: false })
  // A second coupon line of the same owner, after which the name and the masked number must be
  // found twice.
  list.lines.push({ ...list.lines[0]!, id: 9, goodsId: 2012 })
  const cart = await open()
  expect(cart.getAllByText('顾客：李业主 138****0006')).toHaveLength(2)
  expect(store.record('cartCouponInfo')).toMatchObject({
    identityType: '6',
    cusId: 600,
    mobile1: '138****0006',
  })
  // The foreman's own list was not filled, so changing the customer must empty the cart, set the
  // badge to 0 and remove the stored coupon owner.
  serveCustomer(servedFirm)
  await cart.findByText('为【周工长】下单')
  await cart.findByText('你的下料清单还是空的哦')
  expect(cart.queryByRole('button', { name: /下一步/ })).toBeNull()
  expect(store.get('cartNums')).toBe('0')
  expect(store.record('cartCouponInfo')).toBeUndefined()
})

// In the coupon cart the customer comes from the served customer, if there is one, and otherwise
// from the owner of the coupons. The worker's row expects no particular customer.
test.each<[string, UserKey, ServedCustomer | undefined, string, object]>([
  ['seller', sellers, undefined, 'chooseGift', { cusId: 600 }],
  ['head', { userId: 104, identityType: 4 }, undefined, 'chooseGift', { cusId: 600 }],
  ['seller', foremans, servedFirm, 'chooseGift', { cusId: 102, customerType: 'COMPANY' }],
  ['worker', workers, undefined, 'chooseGift', {}],
])('%s buys product coupons with the list of %o', async (account, listed, customer, next, extras) => {
  const { open, tap, sent } = await start(account, listed)
  serveCustomer(customer)
  store.set('jmsKeepAccounts', '1')
  const cart = await open('couponCart')
  expect(cart.queryByText('顾客产品券')).toBeNull()
  await tap('下一步(7)')
  // `materialListLines` sets `goodsStatus` to 1 in this cart, so whether a line is off the market
  // depends on `isDelist` alone. One such line remains.
  await screen.findByText('下料清单中包含【1】件已下市商品，要替换吗?')
  await tap('不替换')
  await vi.waitFor(() => expect(findView(next)?.extras).toMatchObject({ ...extras, buyType: 'COUPON' }))
  // The first line has lost `couponId` and `materialListType`, but it is still marked as a product
  // coupon, since its section is unchanged.
  expect(store.list('materialList')?.slice(0, 2)).toEqual([
    { id: '1001', qty: '2', goodsLineType: 'PRODUCT_COUPON' },
    { id: '2008', qty: '12', goodsLineType: 'GOODS' },
  ])
  expect(store.get('jmsKeepAccounts')).toBeUndefined()
  await vi.waitFor(() => expect(sent('/app/gift/list')[0]?.orderType).toBe('COUPON'))
})

test('a deposit for coupons is an order of its own, whatever the list holds', async () => {
  const { open, tap } = await start('seller', sellers)
  await open()
  await tap('定金 买券')
  await vi.waitFor(() => expect(findView('chooseCustom')?.extras).toMatchObject({ buyType: 'COUPON' }))
  // The stored line doesn't come from the list: its id is the number 1, not a text, and the audit
  // number of the approved list is not stored either.
  expect(store.list('materialList')).toEqual([{ id: 1, qty: '1', couponId: '', goodsLineType: 'GOODS' }])
  expect(store.get('auditNo')).toBeUndefined()
})

test('goods of a category are added beside the list, which then holds them', async () => {
  const { open, tap, user } = await start('member', members)
  const cart = await open()
  await tap('涂料调色')
  await user.click((await cart.findAllByRole('button', { name: '加入下料清单' }))[0]!)
  await vi.waitFor(() => expect(store.get('cartNums')).toBe('8'))
  // Adding goods must not close the category. A second tap on it leads back to the list, which
  // then has eight lines.
  expect(cart.getByRole('button', { name: '涂料调色', pressed: true })).toBeTruthy()
  await tap('涂料调色')
  await screen.findByRole('button', { name: '下一步(8)' })
})

test('goods of an earlier order are in sight when the list opens, though they stand below older ones', async () => {
  const { world, tap } = await launchAs('member')
  const { lines } = fillMaterialList(world, members, ofMember)
  const isListed = (id: unknown) => lines.some(({ goodsId }) => goodsId === Number(id))
  // Picks an order that shares no goods with the list. Goods that are already listed might not get
  // a line of their own to scroll to.
  const again = ordersOf(world, me()).find(order => !order.lines.some(({ id }) => isListed(id)))!
  goToTab('下料清单')
  // The cart is loaded before the goods are ordered again, so it has to follow a change made while
  // another page is open.
  await (await inView('cart.html')).findAllByRole('article')

  // Nothing really scrolls in a test, so the calls are recorded. `mock.contexts` holds the element
  // on which a call was made, and the last one must show the first goods of the repeated order.
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView')
  openView({ view: 'page/personal/myOrderList' })
  const orderList = await inView('myOrderList')
  await tap(within((await orderList.findByText(again.orderNumber)).closest('article')!), '再来一单')
  const { name } = findGoods(world, again.lines[0]!.id)
  await vi.waitFor(() => expect((scrolled.mock.contexts.at(-1) as Element).textContent).toContain(name))
})
