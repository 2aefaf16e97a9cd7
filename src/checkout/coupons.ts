import { amountIn, numberIn } from '@/core/server/answers'
import { minus, sum, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import type { CashCoupon, Coins } from './order-draft'

// Cash coupons: which go together, and what the server takes off for them.

export const isFreightCoupon = ({ type }: CashCoupon) => type === 'FREIGHT'

export function kindOf(coupon: CashCoupon) {
  if (coupon.typeValue === 'GRATIS_FREIGHT') return '免运费券'
  return isFreightCoupon(coupon) || coupon.typeValue === 'OFFSET_FREIGHT' ? '运费券' : '现金券'
}

/** Whether a coupon was chosen or released just now, while the server counts. */
export const isBeingCounted = (id: number, { chosen, asked }: { chosen: number[]; asked?: number[] }) =>
  asked !== undefined && asked.includes(id) !== chosen.includes(id)

/** What the freight coupons among these are worth. */
const freightWorth = (coupons: CashCoupon[]) =>
  sum(coupons.filter(isFreightCoupon).map(({ denomination }) => denomination))

/** What speaks against choosing a coupon besides the others; an empty text when nothing does. */
export function freightProblem(coupon: CashCoupon, others: CashCoupon[], freight: number) {
  if (!isFreightCoupon(coupon)) return ''
  const paid = freightWorth(others)
  const worth = freightWorth([coupon])
  if (freight <= 0) return '运费为0时，不能使用运费券哦！'
  if (freight <= paid) return '运费已抵扣完了，不能再选了哦！'
  return paid > 0 && freight <= worth
    ? `您选择的运费券不是最佳方案哦，建议您取消已选中的运费券后直接选择${worth}元运费券吧！`
    : ''
}

/** Those that still go together now that the freight is another. */
export const suiting = (freight: number, chosen: CashCoupon[]) =>
  chosen.reduce<CashCoupon[]>(
    (kept, coupon) => (freightProblem(coupon, kept, freight) ? kept : [...kept, coupon]),
    [],
  )

export interface Recount {
  couponDiscount?: Amount
  /** What loyalty coins can still take off. */
  quencoin?: Coins
}

/** Has the server count what an order's coupons take off. It may leave that out without any, or where `none` says so. */
export async function recount(
  fields: { couponsList: object[] },
  none = fields.couponsList.length ? undefined : 0,
) {
  const counted = await post<Recount | undefined>('/app/order/reEnter/ccp', fields, { as: 'json' })
  if (!counted) throw new Refusal({ code: 0 })
  return { ...counted, couponDiscount: amountIn(numberIn(counted.couponDiscount) ?? none) }
}

/** What these coupons take off: the server does not mind when freight coupons are worth more than the freight. */
export function discountOf(counted: Amount, chosen: CashCoupon[], freight: number) {
  const unused = Math.max(0, minus(freightWorth(chosen), freight))
  return Math.max(0, minus(counted, unused))
}
