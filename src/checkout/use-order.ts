import { markRaw, reactive, ref } from 'vue'
import { Refusal, send } from '@/core/server/request'
import { endServiceForOneOrder } from '@/core/user/staff'
import { is, me } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { readEntered } from './entered-order'
import { buysCoupons, dropCoupons, type EnteredOrder, type OrderDraft, type OrderExtras } from './order-draft'
import { ordinaryOrder } from './order-kind'
import { fixedDesigner, hasFixedDesigner } from './people'
import { proposedRemark } from './remark'
import { newPrices } from './subsidy'
import { tellEmptied } from './typed-anew'

type HandedOn = Pick<OrderDraft, 'kind' | 'contract' | 'goods' | 'gifts' | 'depositPromotion' | 'remark'>

/** What the checkout has put down for its last screen. */
function handedOn(extras: OrderExtras): HandedOn {
  return {
    kind: ordinaryOrder,
    goods: {
      goodlists: store.list('goodlists'),
      justGoods: store.list('justGoods'),
      productCouponList: store.list('productCouponList'),
      orderGoodsList: store.list('orderGoodsList'),
    },
    gifts: store.list('giftList'),
    depositPromotion: extras.isUseProMoney && store.list('cusPreDepositPromotionList')[0]?.promotionId,
    remark: proposedRemark(extras),
  }
}

/** An order that nothing is settled of yet. */
export function newDraft(extras: OrderExtras, handed = handedOn(extras)): OrderDraft {
  const order = markRaw<EnteredOrder>({})
  return reactive({
    ...handed,
    extras,
    goods: markRaw(handed.goods),
    gifts: markRaw(handed.gifts),
    order,
    firstOrder: order,
    prices: [],
    invoice: [],
    delivery: {
      ways: [],
      recipient: { name: '', phone: '', address: '' },
      days: [],
      time: '',
      freight: [],
      problem: '',
      discount: 0,
      proposed: {},
    },
    coupons: { chosen: [], discount: 0, deposit: 0, warrantCode: '' },
    coins: { isUsed: false },
    amounts: {
      creditFund: '',
      rebate: '',
      creditLimit: '',
      preDeposit: '',
      collection: '',
      otherFee: '',
      taxRate: '',
    },
    subsidy: '',
    subsidyReceipts: [],
    vouchers: [],
    process: '',
    salesNumber: '',
  } as OrderDraft)
}

interface Goods {
  id: number | string
}

/** Finds the price that staff have given to goods, if any. */
export function newPriceFinder(draft: OrderDraft) {
  const prices = newPrices(draft).filter(({ purchasePrice }) => purchasePrice)
  return (goods: Goods) => prices.find(({ id }) => String(id) === String(goods.id))?.purchasePrice
}

/** Goods with the prices that staff have changed. */
export function withNewPrices<Line extends Goods>(lines: Line[], draft: OrderDraft) {
  const newPriceOf = newPriceFinder(draft)
  return lines.map(line => {
    const purchasePrice = newPriceOf(line)
    return purchasePrice ? { ...line, purchasePrice } : line
  })
}

/** For whom the order is, as its requests name him. */
export function buyerFields({ extras: { customerId = '', customerType = '' } }: Pick<OrderDraft, 'extras'>) {
  const isManager = is('seller')
  return {
    customerId,
    type: is('member') ? 'MEMBER' : isManager ? customerType : undefined,
    empId: isManager && customerType === 'COMPANY' ? customerId : undefined,
  }
}

function entryFields(draft: OrderDraft) {
  const { extras, goods, gifts, order, depositPromotion, subsidy } = draft
  const { sysDeliveryType, orderType = '', isUseProMoney, isSellerBuyCoupon } = extras
  return {
    ...me(),
    ...buyerFields(draft),
    goodsList: withNewPrices(goods.goodlists, draft),
    giftList: order.totalGoodsInfo ? (order.promotionInfo ?? null) : gifts,
    productCouponList: goods.productCouponList,
    sysDeliveryType,
    orderType,
    useUnCashBalance: isUseProMoney ? true : undefined,
    promotionId: depositPromotion || undefined,
    productCouponSubjectType:
      buysCoupons(draft) && is('seller') ? (isSellerBuyCoupon ?? 'CUSTOMER_PRODUCT_COUPON') : undefined,
    isGuobu: subsidy === '参加',
  }
}

type OrderView = Pick<ReturnType<typeof useView>, 'close' | 'still'>

/**
 * The draft of an order, priced by the server whenever `enter` is called: when the screen opens, and for other prices.
 * `isPriced` is false before the first prices and when the newest are missing; then nothing can be ordered.
 */
export function useOrder(view: OrderView, extras: OrderExtras, entered: (draft: OrderDraft) => void) {
  const draft = newDraft(extras)
  const ask = async (priced = draft) => {
    const { envelope } = await send<EnteredOrder>('/app/order/enter', entryFields(priced), { as: 'json' })
    return readEntered(envelope)
  }
  const entry = useLoad(() => ask(), { later: true, waiting: true })
  const isPriced = ref(false)

  async function enter() {
    await entry.load()
    if (entry.loading.value) return
    isPriced.value = false
    if (entry.failure.value || !entry.data.value) return
    const { code, message, content } = entry.data.value
    if (code !== 0 || !content) return giveUp(message)
    // A record of its own, even if the server says the same: what follows from it is counted anew.
    draft.order = markRaw({ ...content })
    if (!draft.firstOrder.totalGoodsInfo) draft.firstOrder = draft.order
    if (hasFixedDesigner(draft)) draft.designer = fixedDesigner(content)
    draft.coins = { ...content.quenCoin, isUsed: draft.coins.isUsed }
    void tellEmptied({ hadCoupons: dropCoupons(draft) })
    isPriced.value = true
    entered(draft)
  }

  async function giveUp(message?: string) {
    await view.still(alert(message || '确认订单信息失败！'))
    leaveCheckout()
    view.close()
  }

  /** The order as it is priced by now. Within which limits staff can change its prices may be new, too. */
  async function price() {
    const isChanged = newPrices(draft).length > 0
    const [envelope, first] = await Promise.all([
      ask(),
      isChanged ? ask({ ...draft, prices: [], subsidy: '' }) : undefined,
    ])
    const { content: unchanged } = first ?? envelope
    if (unchanged) draft.firstOrder = markRaw(unchanged)
    if (envelope.code !== 0 || !envelope.content) throw new Refusal(envelope)
    return envelope.content
  }

  return { draft, entry, isPriced, enter, price }
}

/** The user is back where the checkout began, and serves whom he served before. */
export function leaveCheckout() {
  endServiceForOneOrder()
  closeView('chooseCustom')
  closeView('chooseGift')
}
