import type { Address } from '@/address/address'
import { getToken, postAllowingRefusal } from '@/core/server/request'
import { keepsStoreBooks } from '@/core/rules'
import { isVisitor } from '@/core/user/sign-in'
import { withIdsOfServedFirm, servedCustomer, servedFirmBuyer } from '@/core/user/staff'
import { is, isStoreStaff, me, type Hotline } from '@/core/user'
import { alert, pickOptionIndex, toast } from '@/platform/dialogs'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { closeView, askBeforeLosingEntries, findView, type ExtrasOf } from '@/platform/views'
import { forgetGoodsMissingInCart } from './passed-audits'

// The way from the chosen goods to their order. `checkOut` saves the goods in the phone's `store`. The next screens
// read them there: the choice of a customer, the choice of gifts, the worker's material list and the order
// confirmation.

export interface Checkout {
  /**
   * Where the user chose the goods. Missing for "buy now". In `couponCart` and `deposit` the user buys product coupons.
   */
  from?: 'materialList' | 'couponCart' | 'deposit'
  /** All lines that the user has ticked, in the order of the screen. */
  lines: ChosenLine[]
  couponOwner?: { cusId: number | string; cusType?: string }
  /** The address and the remarks that the material list proposes for the order. */
  proposal?: OrderProposal
}

export interface StoredOrderLine {
  /** The id of the goods. */
  id: number | string
  qty: number | string
  /**
   * Lines from the material list always have this field: it is empty if the line has no coupon. Other lines leave it
   * out.
   */
  couponId?: number | string
  goodsLineType: 'GOODS' | 'PRODUCT_COUPON'
  materialListType?: string
}

export interface ChosenLine extends StoredOrderLine {
  /** The id of the line in the material list. */
  lineId?: number | string
  /** Delisted lines are not ordered. */
  isDelisted?: boolean
  /** The number of the audited material list that the line comes from. */
  auditNo?: string
  /** "A" means special supply: only its members may buy these goods. */
  priceType?: string
}

/** What the order confirmation fills in for the user. */
export interface OrderProposal {
  /** The back office's remark for the order. */
  remark2?: string
  /** The remark for the order from an audited list. It only counts together with an `auditNo`. */
  remark?: string
  deliveryId?: string
  /** The delivery address from an audited list. */
  audnoAddrObj?: Partial<Omit<Address, 'id' | 'province1'>>
}

/** What the checkout saves in the phone's `store`, each field under its own key. */
export interface StoredCheckout extends OrderProposal {
  materialList: StoredOrderLine[]
  /** The lines of `materialList` without product coupons. */
  justGoods: Pick<StoredOrderLine, 'id' | 'qty' | 'goodsLineType'>[]
  /** The same lines as `justGoods`, with fewer fields. */
  goodlists: Pick<StoredOrderLine, 'id' | 'qty'>[]
  productCouponList: Pick<StoredOrderLine, 'id' | 'qty' | 'couponId' | 'materialListType'>[]
  /** The number of the audited material list whose lines are ordered. */
  auditNo?: string
  /** The ids of lines to delete from the served decoration company's material list after the order is placed. */
  doneOrderDeleteGoodsList?: (number | string)[]
  /**
   * The ids of the ordered lines, and the account whose material list has them. Missing if the goods don't come from a
   * list.
   */
  listedLines?: { account: ReturnType<typeof me>; ids: (number | string)[] }
  /** Set if the store hands out the goods itself: the order is booked, and nothing is delivered. */
  jmsKeepAccounts?: '1'
}

declare module '@/platform/store' {
  interface Stored extends Required<StoredCheckout> {}
}

export const linesToDelete = () => store.list('doneOrderDeleteGoodsList')

const buyTypeOf = ({ from }: Checkout) => (from === 'couponCart' || from === 'deposit' ? 'COUPON' : undefined)

export type CheckoutView = Pick<ReturnType<typeof useView>, 'open' | 'ended'>

/**
 * Stores the chosen goods and opens the next screen for this user, or shows why the user can't order. Call it through
 * `useAction`, so that one tap starts one checkout.
 */
export async function checkOut(view: CheckoutView, checkout: Checkout) {
  // The user has left the screen while a request was running. The phone's `store` may already hold another order.
  if (view.ended) return
  if (isVisitor()) {
    store.set('yaoqiudl', 'yaoqiudl')
    view.open({ view: 'identify' })
    return toast('请登录')
  }
  const chosen = checkout.lines.filter(({ qty }) => Number(qty) > 0)
  const ordered = chosen.filter(line => !line.isDelisted)
  if (!ordered.length) {
    const isDelisted = chosen.length > 0 && checkout.lines.every(line => line.isDelisted)
    return toast(
      isDelisted ? '下料清单中的商品都已下市，不能下单哦，请选择其他商品！' : '您还未选择要购买的商品哦！',
    )
  }
  if (!(await forgetEarlierCheckout())) return
  storeCheckout(checkout, chosen, ordered)
  if (!getToken()) {
    view.open({ view: 'login' })
    return toast('请登录')
  }
  const buyType = buyTypeOf(checkout)
  if (is('worker') && !buyType) return continueForWorker(view, checkout)
  const asksStore = !isStoreStaff() || (checkout.from === 'couponCart' && !is('seller'))
  if (asksStore && !(await checkStoreTakesOrders(view, checkout))) return
  if (isStoreStaff()) return continueForStaff(view, checkout, ordered)
  openGifts(view, { buyType })
}

/**
 * Removes what an earlier, abandoned checkout has stored, because it would change the new order. Also closes the
 * earlier checkout's screens, because they would show the new goods. Returns false if the user wants to keep an entry
 * on these screens.
 */
async function forgetEarlierCheckout() {
  const steps = ['chooseGift', 'workerMaterial', 'order'].flatMap(id => findView(id) ?? [])
  await askBeforeLosingEntries(steps, () => steps.forEach(closeView))
  if (steps.some(({ ended }) => !ended)) return false
  store.remove(
    'auditNo',
    'doneOrderDeleteGoodsList',
    'listedLines',
    'jmsKeepAccounts',
    'remark',
    'remark2',
    'deliveryId',
    'audnoAddrObj',
  )
  return true
}

/** Leaves out fields without a value: `store` would turn them into `null`, but the server expects no field at all. */
const withoutMissingFields = <Line extends object>(line: Line) =>
  Object.fromEntries(Object.entries(line).filter(([, value]) => value !== undefined)) as Line

function storeCheckout({ proposal = {} }: Checkout, chosen: ChosenLine[], ordered: ChosenLine[]) {
  const goods = ordered.filter(line => line.goodsLineType === 'GOODS')
  const coupons = ordered.filter(line => line.goodsLineType === 'PRODUCT_COUPON')
  store.set(
    'materialList',
    ordered.map(({ id, qty, couponId, goodsLineType, materialListType }) =>
      withoutMissingFields({ id, qty, couponId, goodsLineType, materialListType }),
    ),
  )
  store.set(
    'justGoods',
    goods.map(({ id, qty, goodsLineType }) => ({ id, qty, goodsLineType })),
  )
  store.set(
    'goodlists',
    goods.map(({ id, qty }) => ({ id, qty })),
  )
  store.set(
    'productCouponList',
    coupons.map(({ id, qty, couponId, materialListType }) =>
      withoutMissingFields({ id, qty, couponId, materialListType }),
    ),
  )
  for (const key of ['remark2', 'remark', 'deliveryId', 'audnoAddrObj'] as const)
    store.set(key, proposal[key] || undefined)

  const auditNo = ordered.findLast(line => line.auditNo)?.auditNo
  if (auditNo) {
    store.set('auditNo', auditNo)
    forgetGoodsMissingInCart(auditNo)
  }
  const ids = ordered.flatMap(({ lineId }) => lineId ?? [])
  // The user may still switch to another customer before the order is placed, so store whose list this is.
  if (ids.length) store.set('listedLines', { account: withIdsOfServedFirm(me()), ids })
  const listed = chosen.flatMap(({ lineId }) => lineId ?? [])
  if (listed.length && servedFirmBuyer()) store.set('doneOrderDeleteGoodsList', listed)
}

async function continueForStaff(view: CheckoutView, checkout: Checkout, ordered: ChosenLine[]) {
  const { couponOwner, from } = checkout
  const buyType = buyTypeOf(checkout)
  if (from === 'materialList' && keepsStoreBooks()) {
    const choice = await pickOptionIndex(['门店出货记账', '配送下单'], '请您选择下单方式：')
    if (choice === undefined || view.ended) return
    if (choice === 0) store.set('jmsKeepAccounts', '1')
  }
  const { cusId, customerType } = servedCustomer() ?? {}
  if (customerType) return openGifts(view, { cusId, customerType, buyType })
  if (couponOwner && couponOwner.cusType !== 'COMPANY')
    return openGifts(view, {
      cusId: couponOwner.cusId,
      customerType: buyType ? undefined : 'MEMBER',
      buyType,
    })
  const { cusId: ownerId = '', cusType = '' } = couponOwner ?? {}
  const hasZGGoods = ordered.some(line => line.priceType === 'A')
  view.open({
    view: 'page/order/chooseCustom',
    extrasobj: { cusId: ownerId, cusType, buyType, hasZGGoods },
    reOpen: true,
  })
}

async function continueForWorker(view: CheckoutView, { couponOwner }: Checkout) {
  const fields = {
    ...me(),
    custoermId: couponOwner?.cusId ?? '',
    goodsList: store.list('goodlists'),
  }
  const { envelope } = await postAllowingRefusal('/app/goodsMoney/worker', fields, { as: 'json' })
  if (envelope.code === 0) view.open({ view: 'page/order/workerMaterial' })
  else await alert(envelope.message || '下单失败，请重试！', { title: '提示' })
}

/** Asks the server whether the user's store takes orders. If not, the user sees the reason before choosing gifts. */
async function checkStoreTakesOrders(view: CheckoutView, checkout: Checkout) {
  const fields = {
    ...me(),
    goodsArray: writeJson(store.list('materialList')),
    type: checkout.from === 'materialList' ? 'MEMBER' : undefined,
    orderType: buyTypeOf(checkout),
  }
  const { envelope } = await postAllowingRefusal<{ supportHotlineResponses?: Hotline[] }>(
    '/app/gift/list',
    fields,
  )
  const { code, message, content } = envelope
  if (code === 0 && content) return true
  await alert(message || '获取赠品异常，请重试！')
  const hotlineList = content?.supportHotlineResponses
  if (code === 10500 && hotlineList) view.open({ view: 'identify', extrasobj: { hotlineList } })
  return false
}

const openGifts = (view: CheckoutView, extrasobj: ExtrasOf<'page/order/chooseGift'>) =>
  void view.open({ view: 'page/order/chooseGift', extrasobj })
