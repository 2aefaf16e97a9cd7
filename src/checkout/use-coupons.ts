import { computed, watch } from 'vue'
import { sum } from '@/core/texts/format'
import { userHas } from '@/core/rules'
import { is, me, userId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { askForCustomerCode, findStoredCustomerCode, needsCustomerCode } from './coupon-codes'
import { freightCouponProblem, isFreightCoupon, loadCouponDiscount, stillUsableCoupons } from './coupons'
import { freightDestination } from './delivery/freight'
import {
  isProductCouponOrder,
  chosenCashCoupons,
  dropCashCoupons,
  clearTypedAmounts,
  promotionIds,
  type CashCoupon,
  type CheckoutDraft,
} from './order-draft'
import { freightTotal, checkoutTotals } from './totals'
import { tellRemovedEntries } from './typed-anew'
import { withNewPrices } from './use-order'

export type CashCouponChoice = ReturnType<typeof useCashCoupons>

/** Lets the user choose cash coupons for the order. A choice counts once the server has calculated the discount. */
export function useCashCoupons(draft: CheckoutDraft) {
  const view = useView()
  const { coupons } = draft
  const freight = computed(() => checkoutTotals(draft).freight)
  const offered = computed(() => draft.order.cashCouponList ?? [])
  const wanted = computed(() => chosenCashCoupons(draft, coupons.asked))

  const counted = useLoad(() => loadCouponDiscount(recountFields(draft)), { later: true })

  /**
   * The destination and the freight, because the discount depends on them. Empty while the delivery is being
   * settled.
   */
  const place = computed(() =>
    draft.delivery.problem ? '' : `${freightDestination(draft).county} ${freight.value}`,
  )
  /** The `place` for which the last discount was calculated. */
  let countedFor = ''
  // The `place` for which the server is calculating a discount. Empty if it isn't calculating.
  let countingFor = ''
  const isOutdated = () => countedFor !== place.value && chosenCashCoupons(draft).some(isFreightCoupon)
  watch(place, now => {
    if (now && now !== countingFor && (coupons.asked || isOutdated()))
      void choose(stillUsableCoupons(freight.value, wanted.value))
  })

  /**
   * Asks the server for the discount of the wanted coupons. The answer is ignored if the user has chosen again, or if
   * all coupons have been removed in the meantime.
   */
  async function choose(wish: CashCoupon[], keepsAmounts = false) {
    const wishedFor = place.value
    countingFor = wishedFor
    coupons.asked = wish.map(({ id }) => id)
    await counted.load()
    if (counted.loading.value) return
    countingFor = ''
    // If the destination has changed, the discount is calculated again once the new freight is known.
    if (!coupons.asked || wishedFor !== place.value) return
    if (!counted.failure.value) accept(wish, keepsAmounts)
    else if (isOutdated()) dropCashCoupons(draft)
    else coupons.asked = undefined
  }

  function accept(wish: CashCoupon[], keepsAmounts: boolean) {
    const { couponDiscount, quencoin } = counted.data.value!
    countedFor = place.value
    Object.assign(coupons, {
      chosen: coupons.asked,
      asked: undefined,
      discount: couponDiscount,
      deposit: sum(wish.map(({ price }) => price)),
    })
    if (quencoin) draft.coins.rebate = quencoin.rebate
    if (!keepsAmounts) void tellRemovedEntries({ amounts: clearTypedAmounts(draft) })
  }

  /**
   * Calculates the discount again after the prices have changed. Keeps the chosen coupons that can still be
   * used, and the typed amounts.
   */
  async function renew() {
    if (!(coupons.asked ?? coupons.chosen).length) return
    const left = wanted.value.filter(({ enable }) => enable)
    await choose(stillUsableCoupons(freight.value, left), true)
    if (counted.failure.value) void tellRemovedEntries({ hadCoupons: dropCashCoupons(draft) })
  }

  function toggle(coupon: CashCoupon) {
    if (!coupon.enable) return toast('该优惠券还没到使用时间，暂不可用哦！')
    if (needsCustomerCode(coupon, draft) && !coupons.warrantCode) return verify(coupon)
    if (!draft.kind.takesCouponsAtZero && !Number(draft.order.totalOrderAmount))
      return toast('应付金额为0元，不需要使用优惠券哦！')
    const others = wanted.value.filter(({ id }) => id !== coupon.id)
    const isChosen = others.length < wanted.value.length
    const problem =
      campaignProblem(coupon, draft) || (!isChosen && freightCouponProblem(coupon, others, freight.value))
    return problem ? alert(problem) : choose(isChosen ? others : [...others, coupon])
  }

  /** Asks for the customer's code, and then adds the coupon to the order. */
  async function verify(coupon: CashCoupon) {
    const hasCode = await askForCustomerCode(view, draft)
    if (hasCode && !wanted.value.includes(coupon)) await toggle(coupon)
  }

  const needsCodes = computed(() => offered.value.some(coupon => needsCustomerCode(coupon, draft)))
  watch(
    () => draft.order,
    async () => {
      if (coupons.warrantCode || !needsCodes.value) return
      const kept = await findStoredCustomerCode(draft)
      coupons.warrantCode ||= kept
    },
    { immediate: true },
  )

  return { offered, wanted, needsCodes, toggle, verify, renew }
}

/**
 * Returns why a coupon from the campaign "Harlund粉节" can't be used for this order. These coupons are only for members
 * who order goods by themselves, without delivery to a store or collection at a franchise store.
 */
function campaignProblem({ optReson }: CashCoupon, draft: CheckoutDraft) {
  const { way } = draft.delivery
  if (!optReson?.includes('Harlund粉节活动赠送')) return ''
  if (isProductCouponOrder(draft)) return '购买产品券不能使用此优惠券哦！'
  if (is('seller')) return '代客户下单不能使用此优惠券哦，请告之会员自行下单！'
  if (!is('member')) return ''
  if (way === 'DELIVERY_STORE') return '配送到店不能使用此优惠券哦！'
  return way === 'SELF_TAKE' && userHas('storeType', 'JM') ? '门店自提不能使用此优惠券哦！' : ''
}

/** Returns the fields with which the server calculates the discount of the coupons. */
function recountFields(draft: CheckoutDraft) {
  const { order, goods, coupons, delivery, extras } = draft
  const { customerId = '' } = extras
  const { quantity, rebate = 0 } = order.quenCoin ?? {}
  // Coupons don't pay the extra freight to remote places.
  const near = delivery.freight.filter(({ changeType }) => changeType !== 'REMOTE_FREIGHT')
  return {
    ...me(),
    customerId,
    totalOrderAmount: order.totalOrderAmount ?? 0,
    quenCoin: { id: userId(), cusId: customerId, quantity, rebate },
    freight: delivery.freight.length ? freightTotal(near) : String(checkoutTotals(draft).freight),
    couponsList: (coupons.asked ?? []).map(id => ({ id, qty: 1 })),
    goodsList: withNewPrices(goods.goodlists, draft),
    couponGoodsList: goods.productCouponList.flatMap(({ id, qty }) => (id && qty ? { id, qty } : [])),
    countyName: freightDestination(draft).county,
    [draft.kind.promotionField]: promotionIds(draft).join(),
    surcharges: 0,
  }
}
