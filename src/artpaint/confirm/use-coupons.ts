import { computed } from 'vue'
import { freightProblem, recount } from '@/checkout/coupons'
import type { CashCoupon } from '@/checkout/order-draft'
import { sentMoney, sum } from '@/core/texts/format'
import { me, userId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { alert } from '@/platform/dialogs'
import { chosenCoupons, coinsOf, couponBase } from './amounts'
import { goodsToSettle } from './goods'
import { customerIdOf, type Step } from './step'

/** Which cash coupons a later payment uses. A choice holds once the server has counted it. */
export function useCoupons(step: Step) {
  const { coupons } = step
  const wanted = computed(() => chosenCoupons(step, coupons.asked))
  // A coupon that pays for small areas takes nothing off.
  const counting = useLoad(() => recount(recountFields(step), 0), { later: true })

  async function toggle(coupon: CashCoupon) {
    const others = wanted.value.filter(({ id }) => id !== coupon.id)
    const isChosen = others.length < wanted.value.length
    const freight = sum([step.settlement.orderBillingDetails?.freight])
    const problem = !isChosen && freightProblem(coupon, others, freight)
    if (problem) return alert(problem)
    coupons.asked = (isChosen ? others : [...others, coupon]).map(({ id }) => id)
    const { asked } = coupons
    const isCounted = await counting.load()
    // A newer wish counts in its place.
    if (coupons.asked !== asked) return
    if (isCounted) accept()
    coupons.asked = undefined
  }

  /** Something else is due now: what the user has typed of it, he types anew. */
  function accept() {
    Object.assign(coupons, { chosen: coupons.asked, counted: counting.data.value })
    const hadRebate = Boolean(step.cashRebate)
    step.cashRebate = step.payment = ''
    if (hadRebate) void alert('请重新填写：现金返利 金额吧！')
  }

  return { wanted, toggle }
}

function recountFields(step: Step) {
  const { extras, settlement, coupons } = step
  const { orderBillingDetails: bill = {}, orderGoodsInfos = [] } = settlement
  const customerId = customerIdOf(extras)
  const ordered = orderGoodsInfos.map(({ gid, decimalsQty }) => ({ id: gid, qty: decimalsQty }))
  return {
    ...me(),
    customerId,
    totalOrderAmount: sentMoney(couponBase(step)),
    quenCoin: {
      id: userId(),
      cusId: customerId,
      quantity: String(coinsOf(step)?.quantity ?? ''),
      rebate: '',
    },
    freight: String(sum([bill.freight])),
    couponsList: (coupons.asked ?? []).map(id => ({ id, qty: 1 })),
    goodsList: ordered.length ? ordered : goodsToSettle(step).map(({ id, qty }) => ({ id, qty })),
    ordNo: extras.depositOrderNo ?? '',
    countyName: '',
    promitionIds: '',
    surcharges: bill.surcharge || 0,
  }
}
