import { markRaw, reactive, ref } from 'vue'
import { Refusal, postAllowingRefusal } from '@/core/server/request'
import { endServiceForOneOrder } from '@/core/user/staff'
import { is, me } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { closeView } from '@/platform/views'
import { parseCheckoutOrder } from './entered-order'
import {
  isProductCouponOrder,
  dropCashCoupons,
  type CheckoutOrder,
  type CheckoutDraft,
  type OrderExtras,
} from './order-draft'
import { ordinaryOrder } from './order-kind'
import { fixedReferringMember, hasFixedReferringMember } from './people'
import { proposedRemark } from './remark'
import { effectivePriceChanges } from './subsidy'
import { tellRemovedEntries } from './typed-anew'

type HandedOn = Pick<CheckoutDraft, 'kind' | 'contract' | 'goods' | 'gifts' | 'depositPromotion' | 'remark'>

function storedHandOff(extras: OrderExtras): HandedOn {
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

/**
 * Returns the draft of a new order. Contains what earlier screens have stored, and nothing that the user enters on the
 * order confirmation.
 */
export function newCheckoutDraft(extras: OrderExtras, handed = storedHandOff(extras)): CheckoutDraft {
  const order = markRaw<CheckoutOrder>({})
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
  } as CheckoutDraft)
}

interface Goods {
  id: number | string
}

/** Returns a function that finds the changed price of goods, if staff have changed it. */
export function changedPriceFinder(draft: CheckoutDraft) {
  const prices = effectivePriceChanges(draft).filter(({ purchasePrice }) => purchasePrice)
  return (goods: Goods) => prices.find(({ id }) => String(id) === String(goods.id))?.purchasePrice
}

export function withNewPrices<Line extends Goods>(lines: Line[], draft: CheckoutDraft) {
  const newPriceOf = changedPriceFinder(draft)
  return lines.map(line => {
    const purchasePrice = newPriceOf(line)
    return purchasePrice ? { ...line, purchasePrice } : line
  })
}

export function buyerFields({
  extras: { customerId = '', customerType = '' },
}: Pick<CheckoutDraft, 'extras'>) {
  const isManager = is('seller')
  return {
    customerId,
    type: is('member') ? 'MEMBER' : isManager ? customerType : undefined,
    empId: isManager && customerType === 'COMPANY' ? customerId : undefined,
  }
}

function entryFields(draft: CheckoutDraft) {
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
      isProductCouponOrder(draft) && is('seller')
        ? (isSellerBuyCoupon ?? 'CUSTOMER_PRODUCT_COUPON')
        : undefined,
    isGuobu: subsidy === '参加',
  }
}

type OrderView = Pick<ReturnType<typeof useView>, 'close' | 'still'>

/**
 * Creates the draft of an order. `enter` lets the server price the order: when the screen opens, and after
 * prices were changed.
 * `isPriced` is false until the server has sent prices, and after a failed request. Nothing can be ordered
 * then.
 */
export function useCheckoutOrder(
  view: OrderView,
  extras: OrderExtras,
  entered: (draft: CheckoutDraft) => void,
) {
  const draft = newCheckoutDraft(extras)
  const ask = async (priced = draft) => {
    const { envelope } = await postAllowingRefusal<CheckoutOrder>('/app/order/enter', entryFields(priced), {
      as: 'json',
    })
    return parseCheckoutOrder(envelope)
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
    // Copies the order: a new object makes Vue calculate everything again, even if the server has sent the same values.
    draft.order = markRaw({ ...content })
    if (!draft.firstOrder.totalGoodsInfo) draft.firstOrder = draft.order
    if (hasFixedReferringMember(draft)) draft.designer = fixedReferringMember(content)
    draft.coins = { ...content.quenCoin, isUsed: draft.coins.isUsed }
    void tellRemovedEntries({ hadCoupons: dropCashCoupons(draft) })
    isPriced.value = true
    entered(draft)
  }

  async function giveUp(message?: string) {
    await view.still(alert(message || '确认订单信息失败！'))
    endCheckoutWithoutOrder()
    view.close()
  }

  /**
   * Returns the order with its current prices. Also renews `firstOrder`, because the limits for price changes
   * may be new.
   */
  async function price() {
    const isChanged = effectivePriceChanges(draft).length > 0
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

/** Closes the earlier screens of the checkout, and stops serving a customer who was chosen for this order only. */
export function endCheckoutWithoutOrder() {
  endServiceForOneOrder()
  closeView('chooseCustom')
  closeView('chooseGift')
}
