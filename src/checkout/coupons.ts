import { requiredAmount, parseNumber } from '@/core/server/answers'
import { minus, sum, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import type { CashCoupon, Coins } from './order-draft'

// Cash coupons: which of them go together, and how much they take off.

export const isFreightCoupon = ({ type }: CashCoupon) => type === 'FREIGHT'

export function couponKindText(coupon: CashCoupon) {
  if (coupon.typeValue === 'GRATIS_FREIGHT') return '免运费券'
  return isFreightCoupon(coupon) || coupon.typeValue === 'OFFSET_FREIGHT' ? '运费券' : '现金券'
}

/**
 * Returns whether the user has just chosen or removed this coupon, and the server is still calculating the
 * discount.
 */
export const isCouponPending = (id: number, { chosen, asked }: { chosen: number[]; asked?: number[] }) =>
  asked !== undefined && asked.includes(id) !== chosen.includes(id)

const freightCouponTotal = (coupons: CashCoupon[]) =>
  sum(coupons.filter(isFreightCoupon).map(({ denomination }) => denomination))

/** Returns why a freight coupon can't be added to the other chosen coupons, or an empty text. */
export function freightCouponProblem(coupon: CashCoupon, others: CashCoupon[], freight: number) {
  if (!isFreightCoupon(coupon)) return ''
  const paid = freightCouponTotal(others)
  const worth = freightCouponTotal([coupon])
  if (freight <= 0) return '运费为0时，不能使用运费券哦！'
  if (freight <= paid) return '运费已抵扣完了，不能再选了哦！'
  return paid > 0 && freight <= worth
    ? `您选择的运费券不是最佳方案哦，建议您取消已选中的运费券后直接选择${worth}元运费券吧！`
    : ''
}

/** Returns the chosen coupons that still go together after the freight has changed. */
export const stillUsableCoupons = (freight: number, chosen: CashCoupon[]) =>
  chosen.reduce<CashCoupon[]>(
    (kept, coupon) => (freightCouponProblem(coupon, kept, freight) ? kept : [...kept, coupon]),
    [],
  )

export interface CouponDiscountAnswer {
  couponDiscount?: Amount
  /** What the loyalty coins can take off an order with these coupons. */
  quencoin?: Coins
}

/**
 * Asks the server how much the coupons take off. Returns `none` if the answer names no discount: by default, this is 0
 * if no coupons are chosen, and otherwise an error.
 */
export async function loadCouponDiscount(
  fields: { couponsList: object[] },
  none = fields.couponsList.length ? undefined : 0,
) {
  const counted = await post<CouponDiscountAnswer | undefined>('/app/order/reEnter/ccp', fields, {
    as: 'json',
  })
  if (!counted) throw new Refusal({ code: 0 })
  return { ...counted, couponDiscount: requiredAmount(parseNumber(counted.couponDiscount) ?? none) }
}

/**
 * Returns what the coupons really take off. The server also counts the part of the freight coupons that
 * exceeds the freight.
 */
export function actualCouponDiscount(counted: Amount, chosen: CashCoupon[], freight: number) {
  const unused = Math.max(0, minus(freightCouponTotal(chosen), freight))
  return Math.max(0, minus(counted, unused))
}
