import { computed } from 'vue'
import { freightCouponProblem, loadCouponDiscount } from '@/checkout/coupons'
import type { CashCoupon } from '@/checkout/order-draft'
import { amountWithoutCommas, sum } from '@/core/texts/format'
import { me, userId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { alert } from '@/platform/dialogs'
import { couponsWithIds, usableCoins, couponBaseAmount } from './amounts'
import { goodsForPriceRequest } from './goods'
import { customerIdOf, type PaymentStep } from './step'

/**
 * Lets the user choose cash coupons for a payment. A choice takes effect after the server has calculated its
 * discount.
 */
export function useStepCoupons(step: PaymentStep) {
  const { coupons } = step
  const wanted = computed(() => couponsWithIds(step, coupons.asked))
  // Coupons for top-ups take nothing off. The server may then leave out the discount, which counts as 0.
  const counting = useLoad(() => loadCouponDiscount(recountFields(step), 0), { later: true })

  async function toggle(coupon: CashCoupon) {
    const others = wanted.value.filter(({ id }) => id !== coupon.id)
    const isChosen = others.length < wanted.value.length
    const freight = sum([step.settlement.orderBillingDetails?.freight])
    const problem = !isChosen && freightCouponProblem(coupon, others, freight)
    if (problem) return alert(problem)
    coupons.asked = (isChosen ? others : [...others, coupon]).map(({ id }) => id)
    const { asked } = coupons
    const isCounted = await counting.load()
    // The user has changed the choice meanwhile: only the newest one counts.
    if (coupons.asked !== asked) return
    if (isCounted) applyChoice()
    coupons.asked = undefined
  }

  /** Clears the amounts that the user has typed, as another amount is due. */
  function applyChoice() {
    Object.assign(coupons, { chosen: coupons.asked, counted: counting.data.value })
    const hadRebate = Boolean(step.cashRebate)
    step.cashRebate = step.payment = ''
    if (hadRebate) void alert('请重新填写：现金返利 金额吧！')
  }

  return { wanted, toggle }
}

function recountFields(step: PaymentStep) {
  const { extras, settlement, coupons } = step
  const { orderBillingDetails: bill = {}, orderGoodsInfos = [] } = settlement
  const customerId = customerIdOf(extras)
  const ordered = orderGoodsInfos.map(({ gid, decimalsQty }) => ({ id: gid, qty: decimalsQty }))
  return {
    ...me(),
    customerId,
    totalOrderAmount: amountWithoutCommas(couponBaseAmount(step)),
    quenCoin: {
      id: userId(),
      cusId: customerId,
      quantity: String(usableCoins(step)?.quantity ?? ''),
      rebate: '',
    },
    freight: String(sum([bill.freight])),
    couponsList: (coupons.asked ?? []).map(id => ({ id, qty: 1 })),
    goodsList: ordered.length ? ordered : goodsForPriceRequest(step).map(({ id, qty }) => ({ id, qty })),
    ordNo: extras.depositOrderNo ?? '',
    countyName: '',
    promitionIds: '',
    surcharges: bill.surcharge || 0,
  }
}
