import type { Address } from '@/address/address'
import { getToken, send } from '@/core/server/request'
import { keepsStoreBooks } from '@/core/rules'
import { isVisitors } from '@/core/user/sign-in'
import { forServedCustomer, servedCustomer, servedFirm } from '@/core/user/staff'
import { is, isStoreStaff, me, type Hotline } from '@/core/user'
import { alert, choose, toast } from '@/platform/dialogs'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { closeView, endByUser, findView, type ExtrasOf } from '@/platform/views'
import { hasArrived } from './passed-audits'

// The way from chosen goods to their order. The material list, the coupon cart and "buy now" hand the goods on in the
// store; the choosers of customer and gifts, the worker's material list and the order confirmation read them there.

export interface Checkout {
  /** Where the goods were chosen, if not by "buy now". The last two buy product coupons with them. */
  from?: 'materialList' | 'couponCart' | 'deposit'
  /** All that the user has ticked, in the order of the screen. */
  lines: ChosenLine[]
  /** The customer whose product coupons are among the lines. */
  couponOwner?: { cusId: number | string; cusType?: string }
  /** What the material list says about the order. */
  proposal?: Proposal
}

/** A line as the order gets it. */
export interface OrderLine {
  /** The goods. */
  id: number | string
  qty: number | string
  /** The material list names the coupon of a line, with an empty text for none; others leave it out. */
  couponId?: number | string
  goodsLineType: 'GOODS' | 'PRODUCT_COUPON'
  materialListType?: string
}

export interface ChosenLine extends OrderLine {
  /** The line's own id in the material list. */
  lineId?: number | string
  /** It is not ordered. */
  isDelisted?: boolean
  /** The audited material list that the line belongs to. */
  auditNo?: string
  /** "A": special supply, which only its members may buy. */
  priceType?: string
}

/** What is filled in for the user when he confirms the order. */
export interface Proposal {
  /** The remark of the back office, and that of an audited list, which counts together with an `auditNo`. */
  remark2?: string
  remark?: string
  /** The id of a delivery address. */
  deliveryId?: string
  /** The address of an audited list. */
  audnoAddrObj?: Partial<Omit<Address, 'id' | 'province1'>>
}

/** What a checkout leaves in the store, each under its name. */
export interface HandOff extends Proposal {
  materialList: OrderLine[]
  /** The goods among them, in two forms, and the product coupons. */
  justGoods: Pick<OrderLine, 'id' | 'qty' | 'goodsLineType'>[]
  goodlists: Pick<OrderLine, 'id' | 'qty'>[]
  productCouponList: Pick<OrderLine, 'id' | 'qty' | 'couponId' | 'materialListType'>[]
  /** The audited material list whose lines are ordered, as plain text. */
  auditNo?: string
  /** Lines to delete from the material list of the decoration company served, once this order exists. */
  doneOrderDeleteGoodsList?: (number | string)[]
  /** The ordered lines, and whose material list they stand in. Not there when the goods come from no list. */
  listedLines?: { account: ReturnType<typeof me>; ids: (number | string)[] }
  /** The order is booked as a shipment of the store, and nothing is delivered. */
  jmsKeepAccounts?: '1'
}

declare module '@/platform/store' {
  interface Stored extends Required<HandOff> {}
}

/** The lines that are deleted once the order exists. */
export const linesToDelete = () => store.list('doneOrderDeleteGoodsList')

const buyTypeOf = ({ from }: Checkout) => (from === 'couponCart' || from === 'deposit' ? 'COUPON' : undefined)

/** The screen that the user leaves for his order. */
export type CheckoutView = Pick<ReturnType<typeof useView>, 'open' | 'ended'>

/**
 * Hands the chosen goods on and opens the screen where this user's checkout goes on, or tells him why it can't. Run it
 * through `useAction`: one tap is one checkout.
 */
export async function checkOut(view: CheckoutView, checkout: Checkout) {
  // An answer came late, and by now the store may hold the goods of another order.
  if (view.ended) return
  if (isVisitors({ quiet: true })) {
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
  if (!(await forgetCheckout())) return
  handOn(checkout, chosen, ordered)
  if (!getToken()) {
    view.open({ view: 'login' })
    return toast('请登录')
  }
  const buyType = buyTypeOf(checkout)
  if (is('worker') && !buyType) return leadWorkerOn(view, checkout)
  const asksStore = !isStoreStaff() || (checkout.from === 'couponCart' && !is('seller'))
  if (asksStore && !(await takesOrders(view, checkout))) return
  if (isStoreStaff()) return leadStaffOn(view, checkout, ordered)
  chooseGifts(view, { buyType })
}

/**
 * What an abandoned checkout has left would change the next order: its audited list, its deletions, its bookkeeping, its
 * remarks and its address. Its screens, if still open under others, would take what is handed on now for their own. False:
 * the user stays with what he has entered there.
 */
async function forgetCheckout() {
  const steps = ['chooseGift', 'workerMaterial', 'order'].flatMap(id => findView(id) ?? [])
  await endByUser(steps, () => steps.forEach(closeView))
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

/** The server wants no key for what a line lacks: in the store it would become `null`. */
const withoutGaps = <Line extends object>(line: Line) =>
  Object.fromEntries(Object.entries(line).filter(([, value]) => value !== undefined)) as Line

function handOn({ proposal = {} }: Checkout, chosen: ChosenLine[], ordered: ChosenLine[]) {
  const goods = ordered.filter(line => line.goodsLineType === 'GOODS')
  const coupons = ordered.filter(line => line.goodsLineType === 'PRODUCT_COUPON')
  store.set(
    'materialList',
    ordered.map(({ id, qty, couponId, goodsLineType, materialListType }) =>
      withoutGaps({ id, qty, couponId, goodsLineType, materialListType }),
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
      withoutGaps({ id, qty, couponId, materialListType }),
    ),
  )
  for (const key of ['remark2', 'remark', 'deliveryId', 'audnoAddrObj'] as const)
    store.set(key, proposal[key] || undefined)

  const auditNo = ordered.findLast(line => line.auditNo)?.auditNo
  if (auditNo) {
    store.set('auditNo', auditNo)
    hasArrived(auditNo)
  }
  const ids = ordered.flatMap(({ lineId }) => lineId ?? [])
  // Whoever is served later on this way may have a list of his own.
  if (ids.length) store.set('listedLines', { account: forServedCustomer(me()), ids })
  const listed = chosen.flatMap(({ lineId }) => lineId ?? [])
  if (listed.length && servedFirm()) store.set('doneOrderDeleteGoodsList', listed)
}

async function leadStaffOn(view: CheckoutView, checkout: Checkout, ordered: ChosenLine[]) {
  const { couponOwner, from } = checkout
  const buyType = buyTypeOf(checkout)
  if (from === 'materialList' && keepsStoreBooks()) {
    const choice = await choose(['门店出货记账', '配送下单'], '请您选择下单方式：')
    if (choice === undefined || view.ended) return
    if (choice === 0) store.set('jmsKeepAccounts', '1')
  }
  const { cusId, customerType } = servedCustomer() ?? {}
  if (customerType) return chooseGifts(view, { cusId, customerType, buyType })
  if (couponOwner && couponOwner.cusType !== 'COMPANY')
    return chooseGifts(view, {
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

async function leadWorkerOn(view: CheckoutView, { couponOwner }: Checkout) {
  const fields = {
    ...me(),
    custoermId: couponOwner?.cusId ?? '',
    goodsList: store.list('goodlists'),
  }
  const { envelope } = await send('/app/goodsMoney/worker', fields, { as: 'json' })
  if (envelope.code === 0) view.open({ view: 'page/order/workerMaterial' })
  else await alert(envelope.message || '下单失败，请重试！', { title: '提示' })
}

/** Whether the user's store still takes orders; if not, he learns why before he chooses anything. */
async function takesOrders(view: CheckoutView, checkout: Checkout) {
  const fields = {
    ...me(),
    goodsArray: writeJson(store.list('materialList')),
    type: checkout.from === 'materialList' ? 'MEMBER' : undefined,
    orderType: buyTypeOf(checkout),
  }
  const { envelope } = await send<{ supportHotlineResponses?: Hotline[] }>('/app/gift/list', fields)
  const { code, message, content } = envelope
  if (code === 0 && content) return true
  await alert(message || '获取赠品异常，请重试！')
  const hotlineList = content?.supportHotlineResponses
  if (code === 10500 && hotlineList) view.open({ view: 'identify', extrasobj: { hotlineList } })
  return false
}

const chooseGifts = (view: CheckoutView, extrasobj: ExtrasOf<'page/order/chooseGift'>) =>
  void view.open({ view: 'page/order/chooseGift', extrasobj })
