import { checkOut, type CheckoutView } from '@/buying/hand-off'
import { couponDepositSku } from '@/core/trade/constants'
import { failureText, post } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { mayChoosePriceList, servedFirmBuyer } from '@/core/user/staff'
import { is, isStoreStaff } from '@/core/user'
import { isVisibleGoods, type ListedGoods } from '@/goods/goods'
import { withPriceContext } from '@/goods/requests'
import { alert } from '@/platform/dialogs'

// With a product coupon, the customer pays for goods at once and collects them later.

/** Large decoration companies can't buy product coupons. */
export function canBuyCoupons() {
  const isFirms = is('projectManager', 'worker')
  const isLargeFirms = isFirms && userHas('fitCompayType', 'MONTHLY')
  return userHas('buyingCoupons', true) && !isLargeFirms && !mayChoosePriceList()
}

export function openCouponCart(view: CheckoutView) {
  const firm = servedFirmBuyer()
  if (firm && !firm.buyingCoupons && is('seller'))
    return void alert(
      `您选择的【${firm.storeName || '--'}-${firm.cusName}】没有开通买券权限，请联系客服人员开通或选择其他顾客买券！`,
    )
  view.open({ view: 'couponCart' })
}

export const canSellCouponsForDeposit = () =>
  isStoreStaff() && userHas('storeType', 'ZY', 'JM') && !mayChoosePriceList()

/** Starts the checkout of a deposit for product coupons. The deposit is ordered like goods. */
export async function checkOutCouponDeposit(view: CheckoutView) {
  const missing = '未找到涂料定金价目表信息哦'
  let found: ListedGoods[] | undefined
  try {
    found = await post('/app/goods/search', withPriceContext({ keywords: couponDepositSku }))
  } catch (failure) {
    return alert(failureText(failure, `${missing}！`))
  }
  if (!found?.length) return alert(`${missing}！`)
  const deposit = found.findLast(isVisibleGoods)
  if (!deposit) return alert(missing)
  const { id, priceType } = deposit
  await checkOut(view, {
    from: 'deposit',
    lines: [{ id, qty: '1', couponId: '', goodsLineType: 'GOODS', priceType }],
  })
}

/**
 * Lets customer managers buy product coupons for themselves, with the goods that were last sent to the
 * checkout. No screen offers this.
 */
export const buyOwnCoupons = (view: CheckoutView) =>
  view.open({
    view: 'page/order/chooseGift',
    extrasobj: { cusId: '', buyType: 'COUPON', isSellerBuyCoupon: 'SELLER_PRODUCT_COUPON' },
  })
