import { computed, watch } from 'vue'
import { sum } from '@/core/texts/format'
import { userHas } from '@/core/rules'
import { is, me, userId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { alert, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { askCode, findKeptCode, needsCode } from './coupon-codes'
import { freightProblem, isFreightCoupon, recount, suiting } from './coupons'
import { freightPlace } from './delivery/freight'
import {
  buysCoupons,
  chosenCoupons,
  dropCoupons,
  emptyAmounts,
  promotionIds,
  type CashCoupon,
  type OrderDraft,
} from './order-draft'
import { freightOf, totalsOf } from './totals'
import { tellEmptied } from './typed-anew'
import { withNewPrices } from './use-order'

export type Coupons = ReturnType<typeof useCoupons>

/** Which of the customer's cash coupons the order uses. A choice holds once the server has counted it. */
export function useCoupons(draft: OrderDraft) {
  const view = useView()
  const { coupons } = draft
  const freight = computed(() => totalsOf(draft).freight)
  const offered = computed(() => draft.order.cashCouponList ?? [])
  const wanted = computed(() => chosenCoupons(draft, coupons.asked))

  const counted = useLoad(() => recount(recountFields(draft)), { later: true })

  /** Where the goods go, and for how much; empty while that is being settled. The discount depends on it. */
  const place = computed(() =>
    draft.delivery.problem ? '' : `${freightPlace(draft).county} ${freight.value}`,
  )
  /** The place for which the chosen coupons were counted, and the one for which the server is counting now. */
  let countedFor = ''
  let countingFor = ''
  const isOutdated = () => countedFor !== place.value && chosenCoupons(draft).some(isFreightCoupon)
  watch(place, now => {
    if (now && now !== countingFor && (coupons.asked || isOutdated()))
      void choose(suiting(freight.value, wanted.value))
  })

  /** The newest wish counts, unless all coupons have been dropped meanwhile. */
  async function choose(wish: CashCoupon[], keepsAmounts = false) {
    const wishedFor = place.value
    countingFor = wishedFor
    coupons.asked = wish.map(({ id }) => id)
    await counted.load()
    if (counted.loading.value) return
    countingFor = ''
    // Where the goods go elsewhere by now, the wish is counted again once the new freight is known.
    if (!coupons.asked || wishedFor !== place.value) return
    if (!counted.failure.value) accept(wish, keepsAmounts)
    else if (isOutdated()) dropCoupons(draft)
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
    if (!keepsAmounts) void tellEmptied({ amounts: emptyAmounts(draft) })
  }

  /** The order has other prices: what the user has chosen and typed stays, as far as it is still offered. */
  async function renew() {
    if (!(coupons.asked ?? coupons.chosen).length) return
    const left = wanted.value.filter(({ enable }) => enable)
    await choose(suiting(freight.value, left), true)
    if (counted.failure.value) void tellEmptied({ hadCoupons: dropCoupons(draft) })
  }

  /** The user taps a coupon: it is chosen, or no longer. */
  function toggle(coupon: CashCoupon) {
    if (!coupon.enable) return toast('该优惠券还没到使用时间，暂不可用哦！')
    if (needsCode(coupon, draft) && !coupons.warrantCode) return verify(coupon)
    if (!draft.kind.takesCouponsAtZero && !Number(draft.order.totalOrderAmount))
      return toast('应付金额为0元，不需要使用优惠券哦！')
    const others = wanted.value.filter(({ id }) => id !== coupon.id)
    const isChosen = others.length < wanted.value.length
    const problem =
      campaignProblem(coupon, draft) || (!isChosen && freightProblem(coupon, others, freight.value))
    return problem ? alert(problem) : choose(isChosen ? others : [...others, coupon])
  }

  /** Once the customer's code is there, the coupon for which it was asked is chosen. */
  async function verify(coupon: CashCoupon) {
    const hasCode = await askCode(view, draft)
    if (hasCode && !wanted.value.includes(coupon)) await toggle(coupon)
  }

  const needsCodes = computed(() => offered.value.some(coupon => needsCode(coupon, draft)))
  watch(
    () => draft.order,
    async () => {
      if (coupons.warrantCode || !needsCodes.value) return
      const kept = await findKeptCode(draft)
      coupons.warrantCode ||= kept
    },
    { immediate: true },
  )

  return { offered, wanted, needsCodes, toggle, verify, renew }
}

/** Gifts of this campaign are for members who order by themselves and don't burden a store. */
function campaignProblem({ optReson }: CashCoupon, draft: OrderDraft) {
  const { way } = draft.delivery
  if (!optReson?.includes('Harlund粉节活动赠送')) return ''
  if (buysCoupons(draft)) return '购买产品券不能使用此优惠券哦！'
  if (is('seller')) return '代客户下单不能使用此优惠券哦，请告之会员自行下单！'
  if (!is('member')) return ''
  if (way === 'DELIVERY_STORE') return '配送到店不能使用此优惠券哦！'
  return way === 'SELF_TAKE' && userHas('storeType', 'JM') ? '门店自提不能使用此优惠券哦！' : ''
}

/** The order as the server needs it to count what its coupons take off. */
function recountFields(draft: OrderDraft) {
  const { order, goods, coupons, delivery, extras } = draft
  const { customerId = '' } = extras
  const { quantity, rebate = 0 } = order.quenCoin ?? {}
  // Coupons don't pay for remote places.
  const near = delivery.freight.filter(({ changeType }) => changeType !== 'REMOTE_FREIGHT')
  return {
    ...me(),
    customerId,
    totalOrderAmount: order.totalOrderAmount ?? 0,
    quenCoin: { id: userId(), cusId: customerId, quantity, rebate },
    freight: delivery.freight.length ? freightOf(near) : String(totalsOf(draft).freight),
    couponsList: (coupons.asked ?? []).map(id => ({ id, qty: 1 })),
    goodsList: withNewPrices(goods.goodlists, draft),
    couponGoodsList: goods.productCouponList.flatMap(({ id, qty }) => (id && qty ? { id, qty } : [])),
    countyName: freightPlace(draft).county,
    [draft.kind.promotionField]: promotionIds(draft).join(),
    surcharges: 0,
  }
}
